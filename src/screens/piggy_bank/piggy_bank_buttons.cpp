#include "screens/piggy_bank/piggy_bank_buttons.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/ui_shine_effect.h"
#include "ui_framework/widgets/widget_tweens.h"
#include "world/tutorial/ftue_arrow.h"

REGISTER_COMPONENT(OpenPiggyBankButton);
REGISTER_COMPONENT(PiggyBankButton);

namespace {

using enum UIButton::FeedbackType;

constexpr const char* kTutorialTag = "PiggyBank";

PiggyBankManager& Bank() {
    return *Shortcuts::Get<PiggyBankManager>();
}

int UnlockLevelIndex() {
    return Shortcuts::GameParameters().PiggyBankUnlockLevel;
}

bool IsUnlocked() {
    return Shortcuts::LevelManager().CurrentLevelIndex() >= UnlockLevelIndex();
}

bool HasBeenPointedOut() {
    return std::ranges::count(Shortcuts::SaveData().FTUETags, kTutorialTag) > 0;
}

} // namespace

void OpenPiggyBankButton::Describe(Fields& fields) {
    fields.Required("m_piggyAnimationPlayer", m_piggyAnimationPlayer);
    fields.Required("m_starsFX", m_starsFX);
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_disabledColor", m_disabledColor);
    fields.Required("m_icon", m_icon);
    fields.Required("m_lockText", m_lockText);
    fields.Required("m_lockPanel", m_lockPanel);
    fields.Operation("OnClick", this, &OpenPiggyBankButton::OnClick);
}

void OpenPiggyBankButton::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &OpenPiggyBankButton::CheckUnlock});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &OpenPiggyBankButton::HideContent});
}

void OpenPiggyBankButton::OnStart() {
    Bank().OnLevelUp.Add(this, &OpenPiggyBankButton::OnLevelUp);
    CheckUnlock();
}

void OpenPiggyBankButton::CheckUnlock() {
    IsUnlocked() ? EnablePiggyBank() : DisablePiggyBank();
}

void OpenPiggyBankButton::EnablePiggyBank() {
    m_uiVisibilityHelper->Show();
    m_icon->SetColor(Color::White());
    m_lockPanel->SetActive(false);
    CheckForFTUE();
    // The view may have been shown while the content was still away.
    RefreshDance();
}

void OpenPiggyBankButton::DisablePiggyBank() {
    HideContent();
    m_lockText->SetTextFast("ui_level", UnlockLevelIndex() + 1LL);
    m_icon->SetColor(m_disabledColor);
}

void OpenPiggyBankButton::HideContent() {
    m_uiVisibilityHelper->Hide();
    if (ftueArrow)
        ftueArrow->Owner().SetActive(false);
}

void OpenPiggyBankButton::CheckForFTUE() {
    if (!HasBeenPointedOut())
        ftueArrow = FTUEArrow::SpawnArrow("piggy_bank_button");
}

void OpenPiggyBankButton::RefreshDance() {
    if (m_piggyAnimationPlayer->Owner().IsActive())
        SetDancing(GetUIView()->IsVisible() && Bank().IsPiggyBankFull());
}

void OpenPiggyBankButton::SetDancing(bool dancing) {
    if (dancing) {
        m_piggyAnimationPlayer->Play();
        m_starsFX->Play();
    } else {
        m_piggyAnimationPlayer->Stop(true);
        m_starsFX->Stop();
    }
}

UIButton::FeedbackType OpenPiggyBankButton::GetFeedback() {
    return UIButton::FeedbackFor(IsUnlocked());
}

void OpenPiggyBankButton::OnClick() {
    if (GetFeedback() == FAILURE)
        return;
    if (ftueArrow && ftueArrow->Owner().IsActive()) {
        ftueArrow->Owner().SetActive(false);
        if (!HasBeenPointedOut())
            Shortcuts::SaveData().FTUETags.emplace_back(kTutorialTag);
    }
    UIViewManager::ShowView(PiggyBankManager::kViewName);
}

void PiggyBankButton::Describe(Fields& fields) {
    fields.Required("m_currencyFxui", m_currencyFxui);
    fields.Optional("m_cycleAmount", m_cycleAmount);
    fields.Required("m_buttonImage", m_buttonImage);
    fields.Required("m_disabledButtonSprite", m_disabledButtonSprite);
    fields.Required("m_buttonShineImage", m_buttonShineImage);
    fields.Required("m_fullText", m_fullText);
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_disabledPriceColor", m_disabledPriceColor);
    fields.Required("m_uiShineEffect", m_uiShineEffect);
    fields.Required("m_smash", m_smash);
    fields.Operation("ClaimReward", this, &PiggyBankButton::ClaimReward);
}

void PiggyBankButton::OnCreate() {
    m_baseButtonSprite = m_buttonImage->GetSprite();
    m_buttonAnimationPlayer = GetComponent<UIAnimationPlayer>();
}

void PiggyBankButton::OnStart() {
    Bank().OnLevelUp.Add(this, &PiggyBankButton::RefreshButton);
}

void PiggyBankButton::OnShow() {
    UIViewManager::DisableCoinPanelInteraction(true);
    RefreshButton();
}

void PiggyBankButton::OnHidden() {
    UIViewManager::DisableCoinPanelInteraction(false);
}

UIButton::FeedbackType PiggyBankButton::GetFeedback() {
    return UIButton::FeedbackFor(Bank().GetStoredGems() > 0);
}

void PiggyBankButton::RefreshButton() {
    const bool isFull = Bank().IsPiggyBankFull();
    const bool isEmpty = !isFull && GetFeedback() == FAILURE;
    m_buttonImage->SetSprite(isEmpty ? m_disabledButtonSprite : m_baseButtonSprite);
    m_buttonShineImage->Owner().SetActive(isFull);
    m_fullText->SetActive(isFull);
    m_priceText->SetColor(isEmpty ? m_disabledPriceColor : Color::White());
    m_uiShineEffect->SetEnabled(!isEmpty);
    if (isFull)
        m_buttonAnimationPlayer->Play();
    else if (isEmpty)
        m_buttonAnimationPlayer->Stop();
}

void PiggyBankButton::ClaimReward() {
    if (GetFeedback() == FAILURE)
        return;
    const int gems = Bank().GetStoredGems();
    m_smash->Play();
    // First, so that no save holds the gems both in the wallet and in the bank.
    Bank().LevelUp();
    ShopPayments::SaveAhead(0, gems);
    ShopPayments::FlyIn(*m_currencyFxui, gems, {}, m_cycleAmount);
    ShopPayments::ReportGemsGained(gems, "piggyBank");
}
