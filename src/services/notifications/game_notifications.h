#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/component.h"

enum class NotificationRequirement { NONE, DRONE };

/// One kind of reminder.
struct NotificationInfo {
    std::string_view Key; ///< Of its text.
    int Weight = 1;
    NotificationRequirement Requirement = NotificationRequirement::NONE;
};

/// Calls the player back. Losing focus schedules reminders at set hours of the coming days, and one for the next
/// mission; regaining it cancels them all.
class GameNotifications : public Component {
public:
    /// When the reminder numbered `reminder`, from 0, is sent. `times` are hours of the day, and not empty.
    static DateTime GetSendDate(int reminder, const std::vector<float>& times, DateTime now);

private:
    using enum NotificationRequirement;

    static constexpr NotificationInfo NOTIFICATIONS[] = {{"notif_zombie_attack", 1, NONE},
                                                         {"notif_drone_sos", 1, DRONE},
                                                         {"notif_boss_incoming", 1, NONE},
                                                         {"notif_repair_house", 1, NONE}};
    static constexpr NotificationInfo m_dailyMissionNotif{"notif_new_mission", 100, NONE};

    void OnCreate() override;
    void OnApplicationFocus(bool focused) override;

    static std::vector<const NotificationInfo*> DrawTextOrder();
    static void ScheduleAll();
};
