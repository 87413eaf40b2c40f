#include "screens/lobby/reward_marker.h"

#include "core/shortcuts.h"
#include "economy/daily_rewards/daily_reward_manager.h"
#include "economy/missions/achievement_manager.h"
#include "economy/missions/mission_manager.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(RewardMarker);
REGISTER_COMPONENT(MissionNotifMarker);
REGISTER_COMPONENT(AchievementNotifMarker);
REGISTER_COMPONENT(MenuNotifMarker);

namespace {

bool IsMissionWaiting() {
    return Shortcuts::Get<MissionManager>()->HasFinishedQuestWaiting();
}

bool IsAchievementWaiting() {
    return Shortcuts::Get<AchievementManager>()->HasFinishedAchievementsWaiting();
}

} // namespace

void WaitingMarker::Describe(Fields& fields) {
    fields.Required("m_notificationMarker", m_notificationMarker);
}

bool RewardMarker::IsWaiting() const {
    return DailyRewardManager::IsRewardWaiting();
}

bool MissionNotifMarker::IsWaiting() const {
    return IsMissionWaiting();
}

bool AchievementNotifMarker::IsWaiting() const {
    return IsAchievementWaiting();
}

bool MenuNotifMarker::IsWaiting() const {
    return DailyRewardManager::IsRewardWaiting() || IsMissionWaiting() || IsAchievementWaiting();
}
