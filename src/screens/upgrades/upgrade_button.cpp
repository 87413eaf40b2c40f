#include "screens/upgrades/upgrade_button.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/ui_shine_effect.h"

namespace {

using enum EUpgradePurchaseResponse;

constexpr float kNoOfferChance = 0.6f;
constexpr float kFadeSeconds = 0.2f;
constexpr std::string_view kBottomControls = "LobbyBottomControls";

} // namespace

void UpgradeButton::Describe(Fields& fields) {
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_levelText", m_levelText);
    fields.Required("m_pricePanel", m_pricePanel);
    fields.Required("m_maxLevelPanel", m_maxLevelPanel);
    fields.Required("m_rvPanel", m_rvPanel);
    fields.Required("m_blockedPanel", m_blockedPanel);
    fields.Optional("m_tooDearVeil", m_tooDearVeil);
    fields.Optional("m_upgradePossibleColor", m_upgradePossibleColor);
    fields.Optional("m_upgradeImpossibleColor", m_upgradeImpossibleColor);
    fields.Required("m_buttonBackground", m_buttonBackground);
    fields.Optional("m_baseButtonColor", m_baseButtonColor);
    fields.Optional("m_maxLevelButtonColor", m_maxLevelButtonColor);
    fields.Optional("m_freeUpgradeButtonColor", m_freeUpgradeButtonColor);
    fields.Optional("m_blockedUpgradeButtonColor", m_blockedUpgradeButtonColor);
    fields.Optional("m_enableFreeUpgrade", m_enableFreeUpgrade);
    fields.Operation("OnClick", this, &UpgradeButton::OnClick);
}

void UpgradeButton::OnCreate() {
    m_rewardedAdButton = GetComponent<RewardedAdButton>();
    m_shineEffect = GetComponent<UIShineEffect>();
}

void UpgradeButton::OnStart() {
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::MainCurrency(), {this, &UpgradeButton::Refresh});
    GameParametersManager::OnEdited.Add(this, &UpgradeButton::Refresh);
    if (CanUpgrade() == MAX_LEVEL)
        m_buttonBackground->SetColor(m_maxLevelButtonColor);

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &UpgradeButton::HideOwnView});
    if (m_enableFreeUpgrade) {
        states.RegisterOnEnterState(EGameState::LOBBY, {this, &UpgradeButton::UpdateFreeUpgradeProbability});
        UpdateFreeUpgradeProbability();
    }
    Refresh();
}

void UpgradeButton::UpdateFreeUpgradeProbability() {
    const int levelNumber = Shortcuts::LevelManager().CurrentLevelIndex() + 1;
    m_canGetFreeUpgrade = CanUpgrade() != MAX_LEVEL &&
                          Shortcuts::GameParameters().FirstRVMinimumLevel.Value() < levelNumber &&
                          Random::Value() > kNoOfferChance;
}

void UpgradeButton::HideOwnView() const {
    GetUIView()->Hide();
}

void UpgradeButton::SetBottomControlsVisible(bool visible) {
    if (!visible)
        return UIViewManager::HideView(kBottomControls);
    // The start of a level closes the panel too, and the lobby's controls must not come back over the fight.
    const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>();
    if (states && states->State() == EGameState::LOBBY && UIViewManager::GetGetAliveView(kBottomControls))
        UIViewManager::ShowView(kBottomControls);
}

void UpgradeButton::OnShow() {
    SetBottomControlsVisible(false);
    Refresh();
}

void UpgradeButton::OnHidden() {
    SetBottomControlsVisible(true);
}

void UpgradeButton::Refresh() {
    if (!GetUIView()->IsVisible())
        return;
    if (m_isUpgradeLockable && Shortcuts::Get<UpgradeSystem>()->isUpgradeLocked)
        return ShowPanel(m_blockedPanel);

    const EUpgradePurchaseResponse response = CanUpgrade();
    if (response == MAX_LEVEL) {
        ShowPanel(m_maxLevelPanel);
        FadeBackground(m_maxLevelButtonColor);
    } else if (response == NOT_ENOUGH_MONEY && m_canGetFreeUpgrade) {
        ShowPanel(m_rvPanel);
        FadeBackground(m_freeUpgradeButtonColor);
    } else {
        ShowPrice(response == VALID);
    }
    m_levelText->SetTextFast("ui_level", GetUpgradeLevel() + 1);
}

void UpgradeButton::ShowPanel(const Ref<Object>& panel) {
    for (const Ref<Object>& each : {m_pricePanel, m_maxLevelPanel, m_rvPanel, m_blockedPanel})
        each->SetActive(each == panel);
    if (m_shineEffect)
        m_shineEffect->SetEnabled(panel == m_rvPanel);
}

void UpgradeButton::ShowPrice(bool affordable) {
    ShowPanel(m_pricePanel);
    m_priceText->SetText(std::to_string(GetUpgradePrice()));
    m_priceText->SetColor(affordable ? m_upgradePossibleColor : m_upgradeImpossibleColor);
    if (m_tooDearVeil)
        m_tooDearVeil->SetActive(!affordable);
    m_backgroundTween.Kill();
    m_buttonBackground->SetColor(m_baseButtonColor);
}

void UpgradeButton::FadeBackground(Color color) {
    m_backgroundTween.Kill();
    m_backgroundTween = Tween::Property(m_buttonBackground, &Image::GetColor, &Image::SetColor, color, kFadeSeconds);
}

UIButton::FeedbackType UpgradeButton::GetFeedback() {
    const EUpgradePurchaseResponse response = CanUpgrade();
    return UIButton::FeedbackFor(response == VALID || (response == NOT_ENOUGH_MONEY && m_canGetFreeUpgrade));
}

void UpgradeButton::OnClick() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    if (m_rewardedAdButton && m_canGetFreeUpgrade && CanUpgrade() == NOT_ENOUGH_MONEY)
        m_rewardedAdButton->OnClick();
    else
        OnClickAction();
}
