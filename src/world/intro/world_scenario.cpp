#include "world/intro/world_scenario.h"

#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "core/camera/h_camera_follower.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/overlay_mask.h"
#include "engine/render/camera.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/worlds/base_dressing.h"
#include "world/worlds/world_level.h"

REGISTER_COMPONENT(ScenarioWaypoint);
REGISTER_COMPONENT(WorldScenario);

namespace {

constexpr std::uint32_t kInterfaceLayerBit = 1U << 5;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

void CutTo(Vec3 position) {
    Player().Teleport(position);
    Shortcuts::Get<HCameraFollower>()->SetForceUpdate(true);
}

void ShowInterface(bool shown) {
    for (LayerMask* mask : {&Camera::Main()->cullingMask, &Canvases::overlayMask})
        mask->bits = shown ? mask->bits | kInterfaceLayerBit : mask->bits & ~kInterfaceLayerBit;
}

void LightenScenery() {
    if (const Ref<MainOutsideDecoration> scenery = Shortcuts::Get<MainOutsideDecoration>())
        scenery->GetComponent<DecoMapSwapper>()->TransitionToLowPoly();
}

} // namespace

void ScenarioWaypoint::Describe(Fields& fields) {
    fields.Optional("m_waitDelay", m_waitDelay);
    fields.Optional("m_tolerance", m_tolerance);
    fields.Optional("NextWaypoint", NextWaypoint);
    fields.Optional("m_onWaypointReached", m_onWaypointReached);
}

void WorldScenario::ResetData() {
    s_isPlayingScenario = false;
    Canvases::overlayMask = LayerMask::All();
}

void WorldScenario::Describe(Fields& fields) {
    fields.Required("m_startPoint", m_startPoint);
    fields.Required("m_firstWaypoint", m_firstWaypoint);
    fields.Optional("m_onScenarioStart", m_onScenarioStart);
    fields.Optional("m_onScenarioSkip", m_onScenarioSkip);
}

void WorldScenario::OnStart() {
    if (Shortcuts::LevelManager().CurrentLevelIndex() != 0 || Shortcuts::GameParameters().CutIntroCinematic)
        SkipScenario();
    else
        StartScenario();
}

void WorldScenario::StartScenario() {
    s_isPlayingScenario = true;
    m_onScenarioStart();
    CutTo(m_startPoint->Position());
    ShowInterface(false);
    m_currentWaypoint = m_firstWaypoint;
    Player().MoveTo(m_currentWaypoint->Position());
}

void WorldScenario::OnUpdate() {
    if (m_isWaiting)
        m_waitTimer += Time::Delta();
    if (!m_currentWaypoint ||
        glm::length(Math::Flat(m_currentWaypoint->Position() - Player().Position())) > m_currentWaypoint->Tolerance())
        return;

    if (!std::exchange(m_isWaiting, true)) {
        m_waitTimer = 0;
        m_currentWaypoint->OnWaypointReached();
    }
    if (m_waitTimer >= m_currentWaypoint->WaitDelay()) {
        m_isWaiting = false;
        GoToNextWaypoint();
    }
}

void WorldScenario::GoToNextWaypoint() {
    m_currentWaypoint = m_currentWaypoint->NextWaypoint;
    if (!m_currentWaypoint)
        return OnScenarioEnd();
    if (!m_currentWaypoint->NextWaypoint)
        LightenScenery();
    Player().MoveTo(m_currentWaypoint->Position());
}

void WorldScenario::OnScenarioEnd() {
    s_isPlayingScenario = false;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    ShowInterface(true);
}

void WorldScenario::CutShort() {
    if (!m_currentWaypoint)
        return;
    m_currentWaypoint = nullptr;
    m_isWaiting = false;
    Player().PlayerMovement()->CancelMoveTo();
    CutTo(GetComponentInParent<WorldLevel>()->SpawnTransform()->Position());
    LightenScenery();
    SkipScenario();
    OnScenarioEnd();
}
