#include "screens/lobby/reward_marker.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(RewardMarker);

void RewardMarker::Describe(Fields& fields) {
    fields.Required("m_notificationMarker", m_notificationMarker);
}

bool RewardMarker::IsRewardWaiting() {
    const auto& days = Shortcuts::SaveData().DailyRewardData;
    const int today = Shortcuts::SaveData().DailyRewardDay;
    if (today < 0 || today >= std::ssize(days) || !days[today])
        return false;
    return !days[today]->ClaimedStandard || std::any_of(days.begin() + 1, days.begin() + today + 1,
                                                        [](const auto& day) { return day && !day->ClaimedVIP; });
}
