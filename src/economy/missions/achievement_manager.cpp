/*
 * Gives each authored achievement a live handler bound to its saved record, creating the record
 * when the save has none. OnCreate builds the handlers, and OnStart lets them catch up with the
 * lifetime counters and starts the unfinished ones.
 */
#include "economy/missions/achievement_manager.h"

#include "combat/player/player_controller.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(AchievementManager);

void AchievementManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    for (const auto& definition : Shortcuts::Get<AchievementList>()->AchievementsDefinitions) {
        // A reference into the save, so a record made below is stored there too.
        std::shared_ptr<MissionData>& data = Shortcuts::SaveData().AchievementsData[definition.UniqueId];
        if (!data)
            data = MissionHandler::NewRecord(definition);
        const MissionHandlerPtr handler = definition.Type->Clone();
        handler->Setup(definition, data);
        m_missionDataToHandler.Add(handler);
    }
}

void AchievementManager::OnStart() {
    // Only achievements read this counter, so it is kept here.
    Shortcuts::Get<PlayerController>()->OnPowerupUsed.Add(this, [] { ++Shortcuts::SaveData().PowerupUsedCount; });
    for (const MissionHandlerPtr& handler : m_missionDataToHandler.Handlers()) {
        // Must come before the check, since the lifetime counter may already meet the goal.
        handler->LoadFromGlobalData();
        if (!handler->IsFinished())
            handler->Start();
    }
}

void AchievementManager::FinishQuest(const MissionHandlerPtr& handler) {
    handler->MissionData().Claimed = true;
    handler->OnDestroy();
}
