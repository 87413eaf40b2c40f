/*
 * Takes a finished spin from the wedge it stopped on to a paid prize. The wedge hands itself and
 * its reward to WheelOfFortuneScreen, which blocks touches and sets the bulbs blinking; BulbRim
 * then has the card opened. The card's routine calls back into ClaimSlot to pay, and lets itself
 * be closed a little later. RefreshRewards ends the round by redrawing the wedge and setting
 * WheelReady, while hiding the view with WheelReady false makes OnHidden settle the prize instead.
 * The pieces reach the screen through Shortcuts, so its OnCreate must come first.
 */
#include "screens/wheel/wheel_of_fortune_screen.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/strings.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/rewards/claim_screen.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/widget_tweens.h"

REGISTER_COMPONENT(OpenWheelOfFortuneButton);
REGISTER_COMPONENT(WheelOfFortuneRewardSlot);
REGISTER_COMPONENT(WheelOfFortuneRewardScreen);
REGISTER_COMPONENT(WheelOfFortuneScreen);
REGISTER_COMPONENT(BulbRim);

namespace {

constexpr float kClaimDelay = 0.2f; ///< Scaled seconds, like the next.
constexpr float kCloseDelay = 0.6f;
// Pairs the plain name of an upgrade with its translation key. Case is ignored in the comparison,
// so "Fire Rate" finds ui_upgrade_name_fire_rate. An upgrade that is not listed is shown by its
// plain name.
constexpr std::pair<std::string_view, const char*> kUpgradeNameKeys[] = {{"speed", "ui_upgrade_name_player_speed"},
                                                                         {"damage", "ui_upgrade_name_damage"},
                                                                         {"fire rate", "ui_upgrade_name_fire_rate"}};

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

// The unlock level itself counts as unlocked: with WofUnlockLevel at 5, index 4 is locked and
// index 5 is open.
bool IsUnlocked() {
    return LevelIndex() >= Shortcuts::GameParameters().WofUnlockLevel;
}

bool IsButtonDue() {
    return Shortcuts::GameParameters().WofEnabled && IsUnlocked();
}

/// Empty for an upgrade that has no name of its own.
std::string NameKeyOf(const RewardBase& reward) {
    // For the other kinds of reward, what GetName returns with true is used as the translation
    // key. Upgrades go through the table instead.
    if (reward.rewardType != RewardBase::RewardType::PLAYERUPGRADE)
        return reward.GetName({}, true);
    for (const auto& [name, key] : kUpgradeNameKeys) {
        if (Strings::EqualsIgnoringCase(name, reward.GetName({}, false)))
            return key;
    }
    return {};
}

std::string NameOf(const RewardBase& reward) {
    const std::string key = NameKeyOf(reward);
    return key.empty() ? reward.GetName({}, false) : I18n::GetString(key);
}

} // namespace

void OpenWheelOfFortuneButton::Describe(Fields& fields) {
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_icon", m_icon);
    fields.Operation("OnClick", this, &OpenWheelOfFortuneButton::OnClick);
}

void OpenWheelOfFortuneButton::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    // Both handlers are registered even when the button is not due yet, and OnEnterLobby tests it
    // again on each entry, because the level index may have risen since the start.
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &OpenWheelOfFortuneButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &OpenWheelOfFortuneButton::OnEnterIngame});
    Owner().SetActive(IsButtonDue());
}

void OpenWheelOfFortuneButton::OnEnterLobby() {
    if (IsButtonDue())
        m_uiVisibilityHelper->Show();
}

void OpenWheelOfFortuneButton::OnEnterIngame() {
    m_uiVisibilityHelper->Hide();
}

// Uses the same test as OnClick, so the feedback agrees with whether a tap opens the view.
UIButton::FeedbackType OpenWheelOfFortuneButton::GetFeedback() {
    return UIButton::FeedbackFor(IsUnlocked());
}

void OpenWheelOfFortuneButton::OnClick() {
    if (IsUnlocked())
        UIViewManager::ShowView(WheelOfFortuneScreen::kViewName);
}

void WheelOfFortuneRewardSlot::Describe(Fields& fields) {
    fields.Required("m_rewardId", m_rewardId);
    fields.Required("m_icon", m_icon);
    fields.Required("m_rewardName", m_rewardName);
    fields.Required("m_text", m_text);
    fields.Required("m_nameText", m_nameText);
    fields.Optional("m_isPremiumReward", m_isPremiumReward);
}

void WheelOfFortuneRewardSlot::RefreshReward() {
    WheelOfFortuneManager& catalogue = *Shortcuts::Get<WheelOfFortuneManager>();
    // The catalogue is brought up to date before the lookup, since the same id can stand for
    // another reward after a refresh. The result is dereferenced at once, so m_rewardId has to be
    // an id that the catalogue knows.
    catalogue.RefreshRewards();
    m_definition = catalogue.GetRewardForId(m_rewardId);
    RewardDisplay::Show(*m_definition.RewardBase, WheelOfFortuneManager::ClaimContext(), *m_icon, *m_text);
    LocalizeRewardNameIfNeeded();
    // The name stands in for a number: a reward that displays its amount has its name hidden.
    m_nameText->Owner().SetActive(!m_definition.RewardBase->DisplayAmount({}));
}

void WheelOfFortuneRewardSlot::LocalizeRewardNameIfNeeded() {
    const RewardBase& reward = *m_definition.RewardBase;
    const std::string key = NameKeyOf(reward);
    // A translation that it has already is not written again.
    m_nameText->SetText(NameOf(reward));
    // With an empty key there is nothing to translate by, and the plain name written above is what
    // shows.
    if (!key.empty())
        m_rewardName->SetKey(key);
}

// Works from the definition of the last refresh, so the prize handed on is the one that this wedge
// has been showing. The analytics event goes out here, when the wheel stops, and not when the
// prize is paid.
void WheelOfFortuneRewardSlot::OnClick() {
    const int amount = m_definition.RewardBase->GetAmount(WheelOfFortuneManager::ClaimContext());
    DaskoTolva::Bridge().TrackResourceEvent(ResourceFlowType::Source, m_rewardId, static_cast<float>(amount), "reward",
                                            "WheelOfFortune");
    Shortcuts::Get<WheelOfFortuneScreen>()->SetRewardScreen(this, m_definition);
}

void WheelOfFortuneRewardScreen::Describe(Fields& fields) {
    fields.Required("m_panel", m_panel);
    fields.Required("m_rewardCard", m_rewardCard);
    fields.Required("m_icon", m_icon);
    fields.Required("m_quantityText", m_quantityText);
    fields.Required("m_nameText", m_nameText);
    fields.Required("m_closeButton", m_closeButton);
    fields.Required("m_closeTextBar", m_closeTextBar);
    fields.Required("m_premiumRewardSprite", m_premiumRewardSprite);
}

void WheelOfFortuneRewardScreen::OnStart() {
    // The sprite that the card starts with serves as the basic one. It has to be read before
    // SetRewardScreen first puts the premium sprite in its place, or later basic prizes would get
    // the premium card.
    m_basicRewardSprite = m_rewardCard->GetSprite();
}

void WheelOfFortuneRewardScreen::SetRewardScreen(bool isPremiumReward,
                                                 const WheelOfFortuneRewardDefinition& definition) {
    m_rewardCard->SetSprite(isPremiumReward ? m_premiumRewardSprite : m_basicRewardSprite);
    RewardDisplay::Show(*definition.RewardBase, WheelOfFortuneManager::ClaimContext(), *m_icon, *m_quantityText);
    m_nameText->SetText(NameOf(*definition.RewardBase));
    // Closing is locked before the panel appears, so the card cannot be dismissed ahead of its
    // claim.
    SetClosable(false);
    m_panel->SetActive(true);
    StartRoutine(ClaimSequence());
}

void WheelOfFortuneRewardScreen::SetClosable(bool closable) {
    m_closeButton->SetInteractable(closable);
    m_closeTextBar->SetActive(closable);
}

// The claim comes 0.2 s after the card opens and the close button 0.6 s after that, 0.8 s in all.
// The second wait is a fixed time and does not depend on the claim's callback; until that callback
// runs, the input block taken in ClaimSlot still holds.
Routine WheelOfFortuneRewardScreen::ClaimSequence() {
    co_await Seconds(kClaimDelay);
    Shortcuts::Get<WheelOfFortuneScreen>()->ClaimSlot(m_quantityText->Owner());
    co_await Seconds(kCloseDelay);
    EnableClosingScreen();
}

void WheelOfFortuneScreen::Describe(Fields& fields) {
    fields.Required("m_coinFx", m_coinFx);
    fields.Required("m_hcFx", m_hcFx);
    fields.Required("m_wtFx", m_wtFx);
    fields.Required("m_bulbAnimator", m_bulbAnimator);
    fields.Required("m_rewardScreen", m_rewardScreen);
    fields.Optional("m_winSound", m_winSound);
    fields.Operation("RefreshRewards", this, &WheelOfFortuneScreen::RefreshRewards);
}

void WheelOfFortuneScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void WheelOfFortuneScreen::OnShow() {
    // Held for as long as the view is shown; OnHidden gives the interaction back.
    UIViewManager::DisableCoinPanelInteraction(true);
    Shortcuts::SaveData().ShownWheelOfFortune = true;
    DaskoTolva::Bridge().TrackDesignEvent(fmt::format("WoF_Opened:{}", LevelIndex()), 0);
}

void WheelOfFortuneScreen::OnHidden() {
    UIViewManager::DisableCoinPanelInteraction(false);
    DaskoTolva::Bridge().TrackDesignEvent(fmt::format("WoF_Closed:{}", LevelIndex()), 0);
    // A wheel that was ready had no spin under way, so there is nothing to settle. Otherwise the
    // flag is set again here, because RefreshRewards will not run for a round that was cut short.
    if (std::exchange(WheelReady, true))
        return;
    Shortcuts::Get<WheelOfFortuneManager>()->PayOwedPrize();
    m_rewardScreen->HideScreen();
    m_bulbAnimator->Rebind();
    // The round may have been cut off during the blink or during a claim, both of which hold this
    // block. Left in place, it would keep touches blocked after the view is gone.
    m_noTouches.reset();
}

void WheelOfFortuneScreen::SetRewardScreen(const Ref<WheelOfFortuneRewardSlot>& slot,
                                           const WheelOfFortuneRewardDefinition& definition) {
    // Slot and definition are stored before the blink starts, because ShowRewardScreen takes no
    // arguments and reads them from here when the blink is over.
    m_currentRewardSlot = slot;
    m_currentRewardDefinition = definition;
    m_bulbAnimator->SetTrigger(m_bulbBlinkAnimationTrigger);
    Audio::Play(m_winSound);
    // Held through the blink and released by ShowRewardScreen.
    m_noTouches.emplace();
}

void WheelOfFortuneScreen::ShowRewardScreen() {
    m_noTouches.reset();
    m_rewardScreen->SetRewardScreen(m_currentRewardSlot->IsPremiumReward(), m_currentRewardDefinition);
}

void WheelOfFortuneScreen::ClaimSlot(const Object& rewardTransform) {
    // TakeOwedPrize decides whether there is still something to pay. When it returns false,
    // nothing is claimed and no input block is taken, while the card still becomes closable on its
    // own timing.
    if (!WheelOfFortuneManager::TakeOwedPrize())
        return;
    RewardBase::OverrideData context = WheelOfFortuneManager::ClaimContext();
    context.MainCurrencyFX = m_coinFx;
    context.HcCurrencyFX = m_hcFx;
    context.WtCurrencyFX = m_wtFx;
    // All three fly-ins are moved, whichever currency the prize turns out to use.
    for (const Ref<CurrencyFXUI>& flyIn : {m_coinFx, m_hcFx, m_wtFx})
        flyIn->Owner().SetPosition(rewardTransform.Position());
    // The block is taken before Claim, so that a callback arriving during the call still finds it
    // to release. Taken afterwards, it could be left with nothing to end it.
    m_noTouches.emplace();
    // The callback may outlive the screen, so it holds a Ref and tests it. If OnHidden has
    // released the block already, resetting the empty optional does nothing.
    m_currentRewardDefinition.RewardBase->Claim(context, [self = Ref(this)] {
        if (self)
            self->m_noTouches.reset();
    });
}

void WheelOfFortuneScreen::RefreshRewards() {
    m_rewardScreen->HideScreen();
    m_bulbAnimator->SetTrigger(m_bulbSwitchAnimationTrigger);
    // Redraws just the wedge that was won; the others refresh when they are shown. A slot must
    // have been stored by SetRewardScreen before this runs.
    m_currentRewardSlot->RefreshReward();
    WheelReady = true;
    // The card took a tap anywhere, and a second one would pay for the next spin.
    UIButton::RestAll(Owner());
}

void BulbRim::Describe(Fields& fields) {
    fields.Operation("ShowRewardScreen", this, &BulbRim::ShowRewardScreen);
}

void BulbRim::ShowRewardScreen() {
    Shortcuts::Get<WheelOfFortuneScreen>()->ShowRewardScreen();
}
