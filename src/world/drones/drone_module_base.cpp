/*
 * Drives a drone's module: it refreshes the stats when a level starts, the module gains a level or
 * parameters are edited, and runs the behaviour and the cooled-down action in OnUpdate. Derived
 * classes supply the stats, the behaviour, the action and its interval.
 */
#include "world/drones/drone_module_base.h"

#include "combat/player/player_controller.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/render/texture.h"
#include "ui_framework/preview/ui_3d_image.h"
#include "world/drones/drone.h"
#include "world/drones/drone_manager.h"

namespace {

/// After the level has worked out its zombies' health.
constexpr int kLevelStartPriority = -1;

} // namespace

void DroneModuleBase::Describe(Fields& fields) {
    fields.Required("m_droneModuleType", m_droneModuleType);
    fields.Optional("m_hideInInventory", m_hideInInventory);
    fields.Optional("m_hideKillCount", m_hideKillCount);
    fields.Required("m_uiNameKey", m_uiNameKey);
    fields.Required("m_uiDescriptionKey", m_uiDescriptionKey);
}

Ref<Texture> DroneModuleBase::Picture() const {
    return UI3DImage::BakedTexture(Owner(), kPreviewKey);
}

int DroneModuleBase::Level() const {
    return DroneManager::ModuleData(m_droneModuleType).Level;
}

void DroneModuleBase::OnCreate() {
    // Only the direct parent is searched, so a module must be instantiated right under the drone.
    if (const Ref<Object> parent = Owner().Parent())
        Drone = parent->GetComponent<::Drone>();
}

void DroneModuleBase::OnStart() {
    Shortcuts::Get<DroneManager>()->OnModuleLevelChange.Add(this, &DroneModuleBase::OnLevelChanged);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &DroneModuleBase::OnLevelStart},
                                                       kLevelStartPriority);
    GameParametersManager::OnEdited.Add(this, &DroneModuleBase::RefreshStats);
    RefreshStats();
}

void DroneModuleBase::OnLevelChanged(EDroneModuleType type, int /*level*/) {
    // The event is raised for every module type, so the others are ignored.
    if (type == m_droneModuleType)
        RefreshStats();
}

void DroneModuleBase::OnUpdate() {
    if (!Drone || Shortcuts::Get<PauseManager>()->IsPaused())
        return;
    DoBehaviour();
    if (m_actionCooldown.IsReady()) {
        // A failed action leaves the cooldown ready, so nothing is ticked until one succeeds.
        if (DoAction())
            ResetCooldown();
    } else if (Shortcuts::GameStateManager().State() != EGameState::GAMEOVER &&
               !Shortcuts::Get<PlayerController>()->IsDead()) {
        // Waiting time stands still after a game over or while the player is dead, but a cooldown
        // that is already ready can still act.
        m_actionCooldown.Tick();
    }
}
