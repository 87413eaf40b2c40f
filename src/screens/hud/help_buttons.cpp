#include "screens/hud/help_buttons.h"

#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/stored_moment.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/canvas/image.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/widgets/widget_tweens.h"
#include "world/game_logic.h"

REGISTER_COMPONENT(EquipTankButton);
REGISTER_COMPONENT(SpawnBotButton);

namespace {

constexpr Vec3 kBotOffset{0, 0, 2};
constexpr float kFloorProbeHeight = 10;
constexpr float kBotRadius = 0.4f;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

double SecondsSinceTank() {
    return (DateTime::Now() - StoredMoment(Shortcuts::SaveData().LastTankUseTime)).TotalSeconds();
}

double TankRechargeSeconds() {
    return Shortcuts::GameParameters().TankCooldown + Shortcuts::GameParameters().TankEquippedDuration;
}

bool AreBotsUnlocked() {
    return Shortcuts::LevelManager().CurrentLevelIndex() >= Shortcuts::GameParameters().BotUnlockLevel;
}

bool IsNextBotFree() {
    const GameSaveData& save = Shortcuts::SaveData();
    return save.BotUseCount <= 0 || save.IsBotFree || Shortcuts::GameParameters().BotIsFree ||
           Shortcuts::Get<ProductHoldings>()->HoldsNoAds();
}

bool IsResult(EGameState state) {
    return state == EGameState::VICTORY || state == EGameState::GAMEOVER;
}

/// One that appears inside a stall or a wall is pushed out on any side, also out of the base.
bool IsFreeForBot(Vec3 place) {
    static const LayerMask solids = LayerMask::Named({"Obstacle", "Window", "Barricade", "PlayerObstacle"});
    std::array<Ref<Collider>, 1> blocker;
    return Physics::OverlapSphere(place + Math::kUp, kBotRadius, blocker, solids, Triggers::Ignore) == 0;
}

} // namespace

void EquipTankButton::Describe(Fields& fields) {
    fields.Required("m_fillMask", m_fillMask);
    fields.Required("m_watchIcon", m_watchIcon);
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_tankReadyAnim", m_tankReadyAnim);
    fields.Required("m_tankReadyFx", m_tankReadyFx);
    fields.Optional("m_tankReadySound", m_tankReadySound);
    fields.Operation("EquipTank", this, &EquipTankButton::EquipTank);
}

void EquipTankButton::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, [this] { m_uiVisibilityHelper->Hide(); }});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &EquipTankButton::ShowIfHeld});
}

void EquipTankButton::OnStart() {
    Player().OnTankDisabled.Add(this, &EquipTankButton::ShowIfHeld);
    Shortcuts::Get<ProductHoldings>()->RegisterCallback(Products::kVipSubscription,
                                                        {this, &EquipTankButton::ShowIfHeld});
    m_uiVisibilityHelper->Hide();
}

void EquipTankButton::ShowIfHeld() {
    // It has stayed if the tank came from elsewhere.
    if (Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription))
        m_uiVisibilityHelper->ShowIfAway();
    else
        m_uiVisibilityHelper->Hide();
}

UIButton::FeedbackType EquipTankButton::GetFeedback() {
    const bool isReady = !Player().IsDead() && !Player().IsTankEquipped() && SecondsSinceTank() > TankRechargeSeconds();
    return UIButton::FeedbackFor(isReady);
}

void EquipTankButton::EquipTank() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    Player().EquipTank(true);
    m_uiVisibilityHelper->Hide();
    m_tankReadyAnimNeedsPlay = true;
}

void EquipTankButton::VisibleUpdate() {
    const double charge = TankRechargeSeconds() > 0 ? SecondsSinceTank() / TankRechargeSeconds() : 1;
    m_fillMask->SetFillAmount(static_cast<float>(charge));
    const bool wasRecharging = m_watchIcon->IsActiveSelf();
    m_watchIcon->SetActive(charge < 1);
    if (wasRecharging && charge >= 1 && std::exchange(m_tankReadyAnimNeedsPlay, false)) {
        m_tankReadyFx->Play();
        Audio::Play(m_tankReadySound);
        m_tankReadyAnim->Play();
    }
}

void SpawnBotButton::Describe(Fields& fields) {
    fields.Required("m_rewardedAdButton", m_rewardedAdButton);
    fields.Required("m_botTemplate", m_botTemplate);
    fields.Required("m_roomLayerMask", m_roomLayerMask);
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_rvIndicator", m_rvIndicator);
    fields.Required("m_notifMarker", m_notifMarker);
    fields.Operation("OnClick", this, &SpawnBotButton::OnClick);
    fields.Operation("SpawnBot", this, &SpawnBotButton::SpawnBot);
}

void SpawnBotButton::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &SpawnBotButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &SpawnBotButton::OnEnterLobby});
    states.RegisterOnExitState(EGameState::INGAME, {this, &SpawnBotButton::OnGameEnd});
    AdaptiveIAPPopup::OnBotPurchased.Add(this, &SpawnBotButton::UpdateUI);
    SetOffered(AreBotsUnlocked());
}

void SpawnBotButton::OnEnterLobby() {
    if (AreBotsUnlocked() && Shortcuts::Get<GameLogic>()->ActiveBots.empty())
        SetOffered(true);
}

void SpawnBotButton::OnGameEnd(EGameState newState, EGameState /*oldState*/) {
    if (IsResult(newState))
        SetOffered(false);
    else
        OnEnterLobby();
}

void SpawnBotButton::OnBotDespawn() {
    // Behind the screen of a result it waits for the lobby, or for the revive.
    SetOffered(!IsResult(Shortcuts::GameStateManager().State()));
}

void SpawnBotButton::SetOffered(bool offered) {
    if (offered)
        UpdateUI();
    if (std::exchange(m_isOffered, offered) == offered)
        return;
    if (offered)
        m_uiVisibilityHelper->Show();
    else
        m_uiVisibilityHelper->Hide();
}

void SpawnBotButton::UpdateUI() {
    m_rvIndicator->SetActive(!IsNextBotFree());
    m_notifMarker->SetActive(Shortcuts::SaveData().BotUseCount == 0 || Shortcuts::SaveData().IsBotFree);
}

void SpawnBotButton::OnClick() {
    if (!m_isOffered || Player().IsDead())
        return;
    if (IsNextBotFree())
        return SpawnBot();
    const int watched = ++Shortcuts::SaveData().BotRvWatched;
    Log::Info("Adaptive Bot RV Increment: {}", watched);
    m_rewardedAdButton->OnClick();
}

void SpawnBotButton::SpawnBot() {
    Instantiate(m_botTemplate, SpawnPosition())->OnDespawn.Add(this, &SpawnBotButton::OnBotDespawn);
    ++Shortcuts::SaveData().BotUseCount;
    SetOffered(false);
}

Vec3 SpawnBotButton::SpawnPosition() const {
    const Vec3 player = Player().CurrentPosition();
    const Vec3 ahead = player + kBotOffset;
    const bool hasFloor =
        Physics::Raycast(ahead + Math::kUp * kFloorProbeHeight, -Math::kUp, 2 * kFloorProbeHeight, m_roomLayerMask)
            .has_value();
    if (hasFloor && IsFreeForBot(ahead))
        return ahead;
    return IsFreeForBot(player - kBotOffset) ? player - kBotOffset : player;
}
