#pragma once

#include "economy/missions/mission_handler.h"
#include "engine/scene/component.h"

/// Keeps up to three missions going, taken in turn from a main list and then round a repeatable one. In the daily mode
/// each claimed mission is replaced after a wait; in the list mode three come once all three are claimed.
///
/// It starts after the `WorldManager`, so that setting up the base does not count as repairing it.
class MissionManager : public Component {
public:
    static constexpr int MISSION_COUNT = 3;

    /// Raised with true once the saved missions are running.
    static inline Event<bool> OnMissionsLoaded;

    /// The parameter `MissionList` chooses both the lists and the mode. Any value but these two has no refills.
    static bool IsDailyMode() { return ChosenList() == 0; }
    static bool IsListMode() { return ChosenList() == 1; }

    /// When each free slot fills again, from the save.
    static std::vector<DateTime>& NextMissionTimes();

    Event<const MissionHandlerPtr&> OnNewMission;
    /// The screens are guiding the player to his first finished mission.
    bool IsFtueFlowInProgress = false;

    const MissionHandlerTable& MissionDataToHandler() const { return m_missionDataToHandler; }
    /// From the chosen lists; null when neither has it.
    const MissionList::MissionDefinition* GetMissionDefinition(std::string_view key) const;
    bool HasFinishedQuestWaiting() const { return m_missionDataToHandler.IsAnyWaitingToBeClaimed(); }
    std::vector<MissionHandlerPtr> GetFinishedQuests() const;

    /// Adds the next mission that can start, if there is one.
    void GenerateNewQuest();
    /// Its reward has been paid.
    void FinishQuest(const MissionHandlerPtr& handler);
    /// The card of a claimed mission has gone.
    void OnMissionWidgetHidden() { RefillList(); }

private:
    static int ChosenList();

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    void LoadMissions();
    bool IsRetired(std::string_view key) const;
    void RefillList();
    void ScheduleEmptySlots();
    const MissionList::MissionDefinition* DefinitionAt(std::size_t missionIndex) const;
    Ref<MissionList> RepeatableList() const;
    void Begin(const MissionHandlerPtr& handler, const MissionList::MissionDefinition& definition,
               std::shared_ptr<MissionData> data);

    std::vector<Ref<MissionList>> m_missionList;
    std::vector<Ref<MissionList>> m_repeatableList;

    std::size_t m_missionListIndex = 0;
    MissionHandlerTable m_missionDataToHandler;
};
