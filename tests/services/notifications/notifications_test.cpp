/*
 * Checks when reminders are due, how many are pending once the player leaves, how permission is
 * remembered and how the platform delivers them. Scheduling is triggered by the loss of focus, so
 * the fixture imitates leaving the game and then inspects the platform's pending list. That list
 * depends on the permission, the game parameters and the save data at the moment of leaving. Dates
 * are tested apart from this as a plain function of reminder number, hours and current time.
 */
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "services/notifications/game_notifications.h"
#include "services/notifications/notification_manager.h"
#include "support/game_test.h"

#include <gmock/gmock.h>
#include <set>

namespace {

class Notifications : public GameTest {
protected:
    static NotificationManager& Manager() { return *Shortcuts::Get<NotificationManager>(); }
    static LocalNotifications& Platform() { return LocalNotifications::Get(); }

    // Focus is gained first so that the loss that follows is a real change. Each leave rebuilds
    // the list rather than adding to it, which lets a test call this repeatedly and compare
    // counts.
    static std::size_t PendingAfterLeaving() {
        Engine::Get().NotifyFocus(true);
        Engine::Get().NotifyFocus(false);
        return Platform().Pending().size();
    }

    // Many reminders share a text; a set of the texts tells how many kinds are pending.
    static std::size_t DistinctTexts() {
        std::set<std::string> texts;
        for (const auto& [id, notification] : Platform().Pending())
            texts.insert(notification.Text);
        return texts.size();
    }
};

TEST(NotificationDates, FallOnTheSetHoursFromTwoHoursOn) {
    // A slot must be more than two hours away: at 10:30 the 12:30 slot is exactly two hours off
    // and moves to the next day. Reminder numbers count slots from the first valid one, so at 9:00
    // with hours 10 and 18, number 0 is today at 18:00 and number 1 tomorrow at 10:00. Fractions
    // become minutes rounded to the nearest, halves to even: 0.125 h is 7.5 and gives 08, 0.375 h
    // is 22.5 and gives 22.
    const struct {
        std::vector<float> times;
        double nowHour;
        int reminder;
        const char* date;
    } cases[] = {{{12.5f}, 9, 0, "2026-03-31T12:30:00"},   {{12.5f}, 10.5, 0, "2026-04-01T12:30:00"},
                 {{12.5f}, 11, 2, "2026-04-03T12:30:00"},  {{10, 18}, 9, 0, "2026-03-31T18:00:00"},
                 {{10, 18}, 9, 1, "2026-04-01T10:00:00"},  {{12.99f}, 0, 0, "2026-03-31T12:59:00"},
                 {{12.125f}, 0, 0, "2026-03-31T12:08:00"}, {{12.375f}, 0, 0, "2026-03-31T12:22:00"}};
    for (const auto& each : cases) {
        const DateTime now = DateTime::FromParts(2026, 3, 31).AddHours(each.nowHour);
        EXPECT_EQ(GameNotifications::GetSendDate(each.reminder, each.times, now).ToString(), each.date);
    }
}

TEST_F(Notifications, AreScheduledOnlyWhenAllowedAndSwitchedOn) {
    Spawn(R"({"GameNotifications": {}})");
    GameParameterList& parameters = Shortcuts::GameParameters();
    // Nothing may be scheduled before permission has been requested.
    EXPECT_EQ(PendingAfterLeaving(), 0u);
    Manager().RequestAuthorization();
    EXPECT_EQ(PendingAfterLeaving(), 50u);
    EXPECT_EQ(DistinctTexts(), 3u);

    Shortcuts::SaveData().DroneData.IsUnlocked = true;
    // The later mission is listed first, so taking the first entry instead of the earliest would
    // fail. Together with the drone this adds two texts but just one notification.
    Shortcuts::SaveData().NextMissionTimes = {DateTime::Now().AddHours(2), DateTime::Now().AddMinutes(5)};
    EXPECT_EQ(PendingAfterLeaving(), 51u);
    EXPECT_EQ(DistinctTexts(), 5u);
    // Pending notifications are ordered by id; the one with the highest id is the mission notice,
    // due at the nearer of the two times.
    EXPECT_EQ(Platform().Pending().rbegin()->second.FireTime, DateTime::Now().AddMinutes(5));

    parameters.NotificationsEnabled.SetValueFromABTest(false);
    EXPECT_EQ(PendingAfterLeaving(), 0u);
    parameters.NotificationsEnabled.SetValueFromABTest(true);
    // With no send times there is no slot to fill, so the list stays empty although notifications
    // are switched on.
    parameters.NotificationSendTimes.SetValueFromABTest(std::vector<float>());
    EXPECT_EQ(PendingAfterLeaving(), 0u);
}

TEST_F(Notifications, ASecondRequestIsAnsweredFalseAndLeavesTheChoice) {
    std::vector<bool> answers;
    const auto note = [&](bool allowed) { answers.push_back(allowed); };
    Manager().RequestAuthorization(note);
    // The second request is answered false even though permission was granted; the answer does not
    // report the current setting, which stays on through the restart.
    Manager().RequestAuthorization(note);
    RestartGame();
    EXPECT_TRUE(Manager().NotificationsEnabled());
    Manager().RefuseAuthorization();
    // Asking again after a refusal must not turn notifications back on.
    Manager().RequestAuthorization(note);
    EXPECT_FALSE(Manager().NotificationsEnabled());
    EXPECT_THAT(answers, testing::ElementsAre(true, false, false));
}

TEST_F(Notifications, ThoseThatAreNeitherPastNorCancelledArriveInOrderWithoutAFrame) {
    const auto schedule = [](double minutes, const char* text) {
        return Manager().ScheduleNotification(DateTime::Now().AddMinutes(minutes), {"Title", text});
    };
    // Scheduled out of order, so delivery has to sort by time. The one a minute in the past is
    // dropped: it is neither delivered nor left pending.
    schedule(-1, "past");
    schedule(3, "second");
    schedule(2, "first");
    schedule(9, "later");
    Manager().CancelSingleNotification(schedule(1, "cancelled"));
    // Ids are numbers in text form; one that cannot be parsed is logged and cancels nothing.
    Manager().CancelSingleNotification("one");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Failed to parse notification id one"));

    // Five minutes cover the notices at 2 and 3 minutes and leave the one at 9 pending. DeliverDue
    // is called directly, so no frame is needed.
    Calendar::Advance(TimeSpan::FromMinutes(5));
    Platform().DeliverDue();
    EXPECT_THAT(Platform().Delivered(), testing::ElementsAre(testing::Field(&LocalNotification::Text, "first"),
                                                             testing::Field(&LocalNotification::Text, "second")));
    EXPECT_EQ(Platform().Pending().size(), 1u);
}

} // namespace
