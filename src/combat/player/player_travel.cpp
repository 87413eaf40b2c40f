/*
 * Carries the player from a finished world to the next by helicopter, as a chain in which each
 * step starts the next one. The exit locks the lobby and the touches, the helicopter takes the
 * model aboard, and a first transition leads to the recap. Leaving the recap starts a second
 * transition that swaps the world while the screen is covered and then lands him. The steps share
 * one helicopter, created on departure and kept through the recap until after the landing. The
 * travelling flag stays up from the first step to the last.
 */
#include "combat/player/player_travel.h"

#include "combat/effects/effect_helpers.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "screens/travel/world_recap.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/object_in_ui.h"
#include "world/drones/drone_manager.h"
#include "world/modes/away_mode.h"
#include "world/worlds/world_manager.h"

namespace {

constexpr Vec3 kWalk{0, 0, -2.5f};
constexpr float kWalkSeconds = 0.8f;
constexpr Vec2 kStoppingInput{0, 0.01f}; ///< Takes the place of the walk's direction, so that nothing drifts on.
constexpr float kTurnSeconds = 0.2f;
constexpr float kLandingSeconds = 1;
constexpr float kFlyAwaySeconds = 2.5f;

constexpr std::string_view kRecapView = "WorldRecap";
/// They belong to spots of the base that is being left.
constexpr std::string_view kSpotViews[] = {"UpgradeScreenTurret", "UpgradeScreenNPCShooter"};

void BlockTouches(bool blocked) {
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(blocked);
}

// Update(0) applies the new state's pose at once without letting time pass, so a child can be
// attached to it in the same frame.
void PlayAtOnce(Animator& animator, std::string_view state) {
    animator.Play(state);
    animator.Update(0);
}

} // namespace

void PlayerTravel::Describe(Fields& fields) {
    fields.Optional("m_enterHelicoWorldTransition", m_enterHelicoWorldTransition);
    fields.Optional("m_exitHelicoWorldTransition", m_exitHelicoWorldTransition);
}

void PlayerTravel::StartExitWorldAnimation() {
    // The exchange raises the flag and returns its old value, so a second call during the flight
    // does nothing. Only FinishLanding lowers it again.
    if (std::exchange(m_isTravelling, true))
        return;
    LobbyFloor::Take(&m_player, LobbyFloor::Claim::Absence);
    m_player.DisableTank();
    m_player.DestroyShield();
    m_player.ShowHealthBar(false);
    BlockTouches(true);
    m_player.MoveTo(m_player.Position() + kWalk);
    Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->CloseSpots();
    Shortcuts::Get<DroneManager>()->UnspawnDrone();
    m_player.StartRoutine(CallHelicopter());
}

Routine PlayerTravel::CallHelicopter() {
    // Waits out the walk begun in StartExitWorldAnimation, so the helicopter appears where he has
    // come to a stop.
    co_await Seconds(kWalkSeconds);
    m_player.PlayerMovement()->EndMoveTo();
    m_player.PlayerMovement()->Move(kStoppingInput);
    m_player.SetTargetRotation(Quat());
    m_endWorldHelicopter =
        Instantiate(Shortcuts::Get<MasterPoolReference>()->HelicopterReference, m_player.Position(), Quat());
    Tween::Rotation(m_player.CharacterVisual(), Quat(), kTurnSeconds);
    m_player.Animator()->Play("HelicoJump");
    for (const std::string_view view : kSpotViews)
        UIViewManager::HideView(view);
}

void PlayerTravel::OnHelicopterAttached() {
    // Only the visible model rides along. The player's own object stays behind, and StartLanding
    // later uses its position for the landing spot.
    m_player.CharacterVisual()->SetParent(m_endWorldHelicopter->Child(0));
}

void PlayerTravel::OnHelicopterDeparted() {
    m_enterHelicoWorldTransition.OnFullyAppearedAction = [this] { ShowWorldRecap(); };
    m_player.StartRoutine(ScreenTransitionHandler::ShowInTurn(m_enterHelicoWorldTransition));
}

void PlayerTravel::TakeBackVisual() {
    Object& visual = *m_player.CharacterVisual();
    // The parent has to change first, because the local position, rotation and scale that follow
    // are relative to it.
    visual.SetParent(m_player.Owner());
    visual.SetSiblingIndex(0);
    visual.SetLocalPosition(Vec3(0));
    visual.SetLocalRotation(Quat());
    visual.SetLocalScale(1);
}

void PlayerTravel::ShowWorldRecap() {
    // The model leaves the helicopter before the recap is given the helicopter, so it is not shown
    // along with it.
    TakeBackVisual();
    m_player.ResetAnimator();
    UIViewManager::ShowView(kRecapView)->GetComponent<WorldRecap>()->Setup(m_endWorldHelicopter);
    BlockTouches(false);
}

void PlayerTravel::GoToNextWorldFromWorldRecapScreen() {
    BlockTouches(true);
    // The world is swapped once the transition covers everything, and the landing starts as it
    // disappears, so neither the swap nor the placing of the helicopter is seen.
    m_exitHelicoWorldTransition.OnFullyAppearedAction = [this] { LoadNextWorld(); };
    m_exitHelicoWorldTransition.DisappearAction = [this] { StartLanding(); };
    m_player.StartRoutine(ScreenTransitionHandler::ShowInTurn(m_exitHelicoWorldTransition));
}

void PlayerTravel::LoadNextWorld() {
    // The helicopter is taken out of the recap before that view is hidden, since the landing still
    // needs it.
    m_endWorldHelicopter->SetParent(nullptr);
    m_endWorldHelicopter->GetComponent<ObjectInUI>()->Leave();
    WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    worlds.SwitchToNewWorld(worlds.AboutToJoinWorld());
    UIViewManager::HideView(kRecapView, true);
}

void PlayerTravel::StartLanding() {
    m_endWorldHelicopter->SetPositionAndRotation(m_player.Position(), Quat());
    m_endWorldHelicopter->SetLocalScale(1);
    Animator& helicopter = *m_endWorldHelicopter->GetComponent<::Animator>();
    helicopter.SetUnscaled(false);
    // That state has the seat on the ground, where the model takes hold of it.
    PlayAtOnce(helicopter, "HelicopterAnchor");
    // The model is attached between the two states: after the anchor pose has put the seat in
    // place, and before the deposit clip begins to move it.
    m_player.CharacterVisual()->SetParent(m_endWorldHelicopter->Child(0));
    m_player.Animator()->Play("HelicoExit");
    PlayAtOnce(helicopter, "HelicopterDeposit");
    m_endWorldHelicopter->GetComponent<HelicopterSound>()->Play();
    AwayMode::BringBots(m_player.Position(), true);
}

void PlayerTravel::OnHelicopterDetached() {
    TakeBackVisual();
    // The lobby's buttons come back, but can do nothing until he has landed.
    LobbyFloor::Release(&m_player);
    LobbyFloor::Take(&m_player, LobbyFloor::Claim::Cover);
    if (Shortcuts::SaveData().DroneData.IsUnlocked)
        Shortcuts::Get<DroneManager>()->SpawnDrone();
    // The helicopter flies on for 2.5 seconds, while FinishLanding gives back control after 1, so
    // he can already walk as it leaves.
    m_endWorldHelicopter->DestroyAfter(kFlyAwaySeconds);
    m_player.StartRoutine(FinishLanding());
}

Routine PlayerTravel::FinishLanding() {
    co_await Seconds(kLandingSeconds);
    m_isTravelling = false;
    LobbyFloor::Release(&m_player);
    BlockTouches(false);
    m_player.ShowHealthBar(Shortcuts::GameParameters().DisplayPlayerHealthBar);
}
