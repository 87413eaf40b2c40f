/*
 * Schedules local reminders when the player leaves and clears them when he comes back. Losing
 * focus cancels what is pending, draws a weighted random order of texts, spreads the reminders
 * over the configured hours and adds one for the earliest mission. Each send time follows from the
 * reminder's number, the hours and one shared reading of the clock, so nothing is stored between
 * runs of the schedule.
 */
#include "services/notifications/game_notifications.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/util/weighted_pool.h"
#include "economy/missions/mission_manager.h"
#include "services/notifications/notification_manager.h"
#include "ui_framework/localisation/i18n.h"

REGISTER_COMPONENT(GameNotifications);

namespace {

// With two send times a day this covers 25 days.
constexpr int kReminderCount = 50;
constexpr double kQuietHours = 2; ///< After the player has left.

NotificationManager& Notifications() {
    return *Shortcuts::Get<NotificationManager>();
}

bool AreWanted() {
    return Shortcuts::GameParameters().NotificationsEnabled.Value() && Notifications().NotificationsEnabled();
}

bool IsMet(NotificationRequirement requirement) {
    switch (requirement) {
    case NotificationRequirement::NONE:
        return true;
    case NotificationRequirement::DRONE:
        return Shortcuts::SaveData().DroneData.IsUnlocked;
    }
    // A requirement added to the enum without a case above ends up here as soon as the texts are
    // drawn.
    throw std::out_of_range("requirement");
}

/// To the nearest minute.
DateTime AtHour(DateTime day, float hour) {
    // For 18.5, `whole` is 18 and the remaining 0.5 gives 30 minutes, so 18:30.
    const float whole = std::trunc(hour);
    return day.AddHours(whole).AddMinutes(Math::RoundToInt((hour - whole) * 60));
}

void Schedule(DateTime time, const NotificationInfo& info) {
    Notifications().ScheduleNotification(time, {"Holdfast", I18n::GetString(info.Key)});
}

} // namespace

void GameNotifications::OnCreate() {
    if (AreWanted())
        Notifications().CancelAllNotification();
}

void GameNotifications::OnApplicationFocus(bool focused) {
    if (!focused && !AreWanted())
        return;
    // Gaining focus cancels even when reminders are not wanted, which clears those scheduled
    // before the choice changed. On losing focus it keeps a second loss in a row from doubling the
    // set.
    Notifications().CancelAllNotification();
    if (!focused)
        ScheduleAll();
}

// Numbers the send times in one run from today's first, so that the quotient by `times.size()` is
// the day and the remainder the hour. With hours 12 and 18 at 11:00, 12:00 is not past 13:00, so
// counting starts at slot 1: reminder 0 goes out today at 18:00, reminder 1 (slot 2) tomorrow at
// 12:00. The hours should ascend, as the search stops at the first that is late enough.
DateTime GameNotifications::GetSendDate(int reminder, const std::vector<float>& times, DateTime now) {
    const DateTime today = now.Date();
    const auto first =
        std::ranges::find_if(times, [&](float hour) { return AtHour(today, hour) > now.AddHours(kQuietHours); });
    // If no hour of today is late enough, `first` is the end, and reminder 0 gets tomorrow's first
    // hour.
    const auto slot = static_cast<std::size_t>(first - times.begin() + reminder);
    const std::size_t daysAhead = slot / times.size();
    return AtHour(today.AddDays(static_cast<double>(daysAhead)), times[slot % times.size()]);
}

// Draws without putting back, so each text whose requirement is met comes up once, and its weight
// only affects how early. The pointers stay valid because they point into a static array.
std::vector<const NotificationInfo*> GameNotifications::DrawTextOrder() {
    WeightedPool<const NotificationInfo*> pool;
    for (const NotificationInfo& info : NOTIFICATIONS) {
        if (IsMet(info.Requirement))
            pool.Add(&info, info.Weight);
    }
    std::vector<const NotificationInfo*> order;
    while (pool.Count() > 0) {
        order.push_back(pool.PickRandom());
        pool.Remove(order.back());
    }
    return order;
}

void GameNotifications::ScheduleAll() {
    const std::vector<float>& times = Shortcuts::GameParameters().NotificationSendTimes;
    // `GetSendDate` divides by the number of hours. An empty list leaves out the mission reminder
    // too.
    if (times.empty())
        return;
    // Never empty, which the remainder below relies on: three of the texts have no requirement.
    // With only those three, reminder 3 starts the same order again.
    const std::vector<const NotificationInfo*> order = DrawTextOrder();
    const DateTime now = DateTime::Now();
    for (int reminder = 0; reminder < kReminderCount; ++reminder)
        Schedule(GetSendDate(reminder, times, now), *order[static_cast<std::size_t>(reminder) % order.size()]);
    if (const std::vector<DateTime>& missions = MissionManager::NextMissionTimes(); !missions.empty())
        Schedule(std::ranges::min(missions), m_dailyMissionNotif);
}
