#include "screens/lobby/start_button.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/energy/energy_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/particles/particle_system.h"
#include "screens/lobby/level_map_ui_scrollable.h"
#include "screens/popups/popup_manager.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/level_map/level_map_settings.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/level/level_logic.h"
#include "world/modes/away_mode.h"
#include "world/modes/start_bonus_level_popup.h"

REGISTER_COMPONENT(StartButton);

namespace {

/// Only new players need the button to beckon.
constexpr int kLevelsWithBounce = 5;

bool TryShowPlaneModeReminder() {
    return Shortcuts::GameParameters().PlaneModeReminderPopupEnabled.Value() &&
           Shortcuts::Get<AdManager>()->LastNetworkReachability() == Reachability::NotReachable &&
           !Shortcuts::Get<ProductHoldings>()->HoldsNoAds() &&
           Shortcuts::Get<PopupManager>()->TryShowPlaneModeReminder();
}

} // namespace

void StartButton::StartLevel() {
    if (m_awaitsInterstitial)
        return;
    if (TryShowPlaneModeReminder())
        return;
    if (m_bonusLevelPopup && !m_skipBonusLevel && Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus()) {
        const Ref<UIView> offer = UIViewManager::ShowView(m_bonusLevelPopup->Name());
        offer->GetComponentInChildren<StartBonusLevelPopup>(Inactive::Include)->Setup(this);
        return;
    }
    StartRegularLevel();
}

void StartButton::StartRegularLevel() {
    if (Shortcuts::GameParameters().EnableInterstitialOnGameStart.Value()) {
        m_awaitsInterstitial = true;
        Shortcuts::Get<AdManager>()->ShowInterstitial(
            Delegate<AdManager::EInterstitialAdResult>(this, &StartButton::StartLevelInternal), false, false);
    } else {
        StartLevelInternal();
    }
}

void StartButton::SkipBonusLevel() {
    m_skipBonusLevel = true;
    ApplyLook("");
}

void StartButton::Describe(Fields& fields) {
    fields.Required("m_startOutlines", m_startOutlines);
    fields.Required("m_bouncePlayer", m_bouncePlayer);
    fields.Required("m_icon", m_icon);
    fields.Required("m_background", m_background);
    fields.Optional("m_bonusLevelPopup", m_bonusLevelPopup);
    fields.Optional("m_payToPlay", m_payToPlay);
    fields.Optional("m_enableLifeSystem", m_enableLifeSystem);
    fields.Operation("StartLevel", this, &StartButton::StartLevel);
}

void StartButton::OnCreate() {
    m_defaultIcon = m_icon->GetSprite();
    m_defaultColor = m_background->GetColor();
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &StartButton::OnLevelStart});
}

void StartButton::OnShow() {
    ApplyLook(m_skipBonusLevel ? "" : LevelMapUIScrollable::ShownTag(Shortcuts::LevelManager().CurrentLevelIndex()));
}

void StartButton::OnFullyShown() {
    m_startOutlines->Play();
    if (Shortcuts::LevelManager().CurrentLevelIndex() < kLevelsWithBounce)
        m_bouncePlayer->Play();
}

void StartButton::OnHiding() {
    m_startOutlines->Stop(ParticleStop::StopEmittingAndClear);
}

void StartButton::StartLevelInternal() {
    m_awaitsInterstitial = false;
    if (Shortcuts::GameStateManager().State() == EGameState::INGAME || AwayMode::IsUnderWay() || !TryPayForLevel())
        return;
    // Every return to the lobby flags the arena again, also when it has been declined.
    Shortcuts::Get<LevelLogic>()->ForceSetLevelBonus(false);
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
}

void StartButton::OnLevelStart() {
    // The floor's start zone starts levels too.
    if (!Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        m_skipBonusLevel = false;
}

bool StartButton::TryPayForLevel() const {
    if (!m_payToPlay || Shortcuts::Get<ProductHoldings>()->HoldsNoAds())
        return true;
    const GameSaveData& save = Shortcuts::SaveData();
    if ((m_enableLifeSystem ? save.AvailableLife : save.AvailableEnergy) <= 0) {
        UIViewManager::ShowView(m_enableLifeSystem ? "LifePopupScreen" : "EnergyPopupScreen");
        return false;
    }
    // A life is taken only when the level is lost.
    if (!m_enableLifeSystem)
        EnergyManager::ConsumeEnergy(1);
    return true;
}

void StartButton::ApplyLook(const std::optional<std::string>& tag) {
    const auto& looks = Shortcuts::Get<LevelMapSettings>()->TagDictionnary;
    const auto look = tag ? looks.find(*tag) : looks.end();
    m_icon->SetSprite(look != looks.end() ? look->second.StartButtonIcon : m_defaultIcon);
    m_background->SetColor(look != looks.end() ? look->second.StartButtonColor : m_defaultColor);
}
