#pragma once

#include "economy/missions/mission_handler.h"
#include "engine/scene/component.h"

/// Keeps the permanent goals of the `AchievementList`, each of which pays once. A saved one that has left the list
/// keeps its record, and gets no handler.
class AchievementManager : public Component {
public:
    /// Of all achievements, claimed or not, in the authored order.
    const MissionHandlerTable& MissionDataToHandler() const { return m_missionDataToHandler; }
    bool HasFinishedAchievementsWaiting() const { return m_missionDataToHandler.IsAnyWaitingToBeClaimed(); }
    /// Its reward has been paid.
    void FinishQuest(const MissionHandlerPtr& handler);

private:
    void OnCreate() override;
    void OnStart() override;

    MissionHandlerTable m_missionDataToHandler;
};
