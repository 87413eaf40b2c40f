// The player's flight from one world to the next. Delays, the events of the model's clips and two screen transitions
// each hand over to the next step.

#include "combat/player/player_controller.h"

#include "combat/bots/bot_controller.h"
#include "combat/effects/effect_helpers.h"
#include "combat/player/player_movement.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "screens/travel/world_recap.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/drones/drone_manager.h"
#include "world/game_logic.h"
#include "world/worlds/world_manager.h"

namespace {

constexpr Vec3 kWalk{0, 0, -2.5f};
constexpr float kWalkSeconds = 0.8f;
constexpr Vec2 kStoppingInput{0, 0.01f}; ///< Takes the place of the walk's direction, so that nothing drifts on.
constexpr float kTurnSeconds = 0.2f;
constexpr Vec3 kBotLandingOffset{-2, 0, 0};
constexpr float kLandingSeconds = 1;
constexpr float kFlyAwaySeconds = 2.5f;

constexpr std::string_view kRecapView = "WorldRecap";
constexpr std::string_view kLobbyViews[] = {"HomeScreen",  "RightPanel",  "OpenShopButtonIAP",
                                            "StartButton", "TitleScreen", "InventoryButton"};
/// They cannot be touched during the flight, and will have run out by its end.
constexpr std::string_view kOfferViews[] = {"RVCoinsOffer", "TryGunPopupButton"};
/// They belong to spots of the base that is being left.
constexpr std::string_view kSpotViews[] = {"UpgradeScreenTurret", "UpgradeScreenNPCShooter"};

void BlockTouches(bool blocked) {
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(blocked);
}

void HideViews(std::span<const std::string_view> names, bool instantly) {
    for (const std::string_view name : names)
        UIViewManager::HideView(name, instantly);
}

void ShowLobbyViews() {
    for (const std::string_view name : kLobbyViews) {
        if (const Ref<UIView> view = UIViewManager::GetView(name))
            view->Show(true);
    }
}

void PlayAtOnce(Animator& animator, std::string_view state) {
    animator.Play(state);
    animator.Update(0);
}

} // namespace

void PlayerController::StartExitWorldAnimation() {
    if (std::exchange(m_isTravelling, true))
        return;
    DisableTank();
    DestroyShield();
    ShowHealthBar(false);
    BlockTouches(true);
    MoveTo(Position() + kWalk);
    HideViews(kLobbyViews, false);
    HideViews(kOfferViews, false);
    Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->CloseSpots();
    Shortcuts::Get<DroneManager>()->UnspawnDrone();
    StartRoutine(CallHelicopter());
}

Routine PlayerController::CallHelicopter() {
    co_await Seconds(kWalkSeconds);
    m_playerMovement->EndMoveTo();
    m_playerMovement->Move(kStoppingInput);
    m_targetRot = Quat();
    m_endWorldHelicopter = Instantiate(Shortcuts::Get<MasterPoolReference>()->HelicopterReference, Position(), Quat());
    Tween::Rotation(m_characterVisual, Quat(), kTurnSeconds);
    m_animator->Play("HelicoJump");
    HideViews(kSpotViews, false);
}

void PlayerController::OnHelicopterAttached() {
    m_characterVisual->SetParent(m_endWorldHelicopter->Child(0));
}

void PlayerController::OnHelicopterDeparted() {
    m_enterHelicoWorldTransition.OnFullyAppearedAction = [this] { ShowWorldRecap(); };
    StartRoutine(PlayTransition(m_enterHelicoWorldTransition));
}

Routine PlayerController::PlayTransition(ScreenTransitionDefinition transition) {
    // The handler refuses a transition while another plays, which would leave the player in the air for good.
    const Ref<ScreenTransitionHandler> handler = Shortcuts::Get<ScreenTransitionHandler>();
    while (handler->IsVisible())
        co_await NextFrame();
    handler->Show(transition);
}

void PlayerController::TakeBackVisual() {
    m_characterVisual->SetParent(Owner());
    m_characterVisual->SetSiblingIndex(0);
    m_characterVisual->SetLocalPosition(Vec3(0));
    m_characterVisual->SetLocalRotation(Quat());
    m_characterVisual->SetLocalScale(1);
}

void PlayerController::ShowWorldRecap() {
    TakeBackVisual();
    ResetAnimator();
    UIViewManager::ShowView(kRecapView)->GetComponent<WorldRecap>()->Setup(m_endWorldHelicopter);
    BlockTouches(false);
}

void PlayerController::GoToNextWorldFromWorldRecapScreen() {
    BlockTouches(true);
    m_exitHelicoWorldTransition.OnFullyAppearedAction = [this] { LoadNextWorld(); };
    m_exitHelicoWorldTransition.DisappearAction = [this] { StartLanding(); };
    StartRoutine(PlayTransition(m_exitHelicoWorldTransition));
}

void PlayerController::LoadNextWorld() {
    m_endWorldHelicopter->SetParent(nullptr);
    WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    worlds.SwitchToNewWorld(worlds.AboutToJoinWorld());
    UIViewManager::HideView(kRecapView, true);
    // A new world brings out the start button, which is too early until the player stands in it.
    HideViews(kLobbyViews, true);
}

void PlayerController::StartLanding() {
    m_endWorldHelicopter->SetPositionAndRotation(Position(), Quat());
    m_endWorldHelicopter->SetLocalScale(1);
    ::Animator& helicopter = *m_endWorldHelicopter->GetComponent<::Animator>();
    helicopter.SetUnscaled(false);
    // That state has the seat on the ground, where the model takes hold of it.
    PlayAtOnce(helicopter, "HelicopterAnchor");
    m_characterVisual->SetParent(m_endWorldHelicopter->Child(0));
    m_animator->Play("HelicoExit");
    PlayAtOnce(helicopter, "HelicopterDeposit");
    m_endWorldHelicopter->GetComponent<HelicopterSound>()->Play();

    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots) {
        bot->Teleport(m_spawnPosition + kBotLandingOffset);
        bot->HealFactor(1);
    }
}

void PlayerController::OnHelicopterDetached() {
    TakeBackVisual();
    ShowLobbyViews();
    if (Shortcuts::SaveData().DroneData.IsUnlocked)
        Shortcuts::Get<DroneManager>()->SpawnDrone();
    m_endWorldHelicopter->DestroyAfter(kFlyAwaySeconds);
    StartRoutine(FinishLanding());
}

Routine PlayerController::FinishLanding() {
    co_await Seconds(kLandingSeconds);
    m_isTravelling = false;
    BlockTouches(false);
    ShowHealthBar(Shortcuts::GameParameters().DisplayPlayerHealthBar);
}
