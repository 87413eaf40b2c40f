/*
 * Leads the player from the lobby into a zombie hunt and pays out at its end: a button opens the
 * announcement, and three screens on a shared base announce the hunt, start it and settle its
 * prize. Progress lives in the saved record, which the screens change in place, while the manager
 * supplies configuration, texts and events. Starting sets the started flag, raises the start
 * event, which hides the button, and then sets up the race. Claiming waits for the coin and gem
 * effects before it marks the reward as claimed and raises the end event.
 */
#include "screens/zombie_hunt/zombie_hunt_screens.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "screens/shop/shop_payments.h"
#include "screens/zombie_hunt/zombie_hunt_race.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/widget_tweens.h"

REGISTER_COMPONENT(ZombieHuntButton);
REGISTER_COMPONENT(ZombieHuntAnnounceScreen);
REGISTER_COMPONENT(ZombieHuntStartScreen);
REGISTER_COMPONENT(ZombieHuntEndScreen);

namespace {

// Compared with the level index, so at 0 or 1 the button stays hidden even inside the announce
// window.
constexpr int kFirstLevelWithButton = 2;

ZombieHuntManager& Manager() {
    return *Shortcuts::Get<ZombieHuntManager>();
}

ZombieHuntData& Record() {
    return Shortcuts::SaveData().ZombieHuntSaveData;
}

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

/// Fills in the slot of one currency, and returns what it pays.
int ShowEarnings(int weight, Object& slot, TranslateTMP& text, std::string_view key) {
    // The slot is left as it stands, and the 0 makes the end screen count this currency as
    // collected from the outset.
    if (weight <= 0)
        return 0;
    // Level index 12 with weight 5 pays 60. The product is taken in double, so that large values
    // cannot overflow an int during the multiplication.
    const int earned = Math::TruncateToInt(static_cast<double>(LevelIndex()) * weight);
    slot.SetActive(true);
    text.SetTextFast(key, earned);
    return earned;
}

} // namespace

void ZombieHuntButton::Describe(Fields& fields) {
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Operation("OnZombieHuntButtonClicked", this, &ZombieHuntButton::OnZombieHuntButtonClicked);
}

void ZombieHuntButton::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &ZombieHuntButton::OnLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &ZombieHuntButton::OnEnterIngame});
    ZombieHuntManager::OnHuntStarted.Add(this, &ZombieHuntButton::OnHuntStarted);
    m_canvasGroup = GetComponent<CanvasGroup>();
    // Keeps the button invisible until OnStart runs the lobby check, which decides whether it
    // belongs on screen.
    m_canvasGroup->SetAlpha(0);
}

void ZombieHuntButton::OnLobby() {
    SetShown(LevelIndex() >= kFirstLevelWithButton && Manager().IsInAnnounceWindow());
}

// Alpha changes only the look, so interaction is switched along with it; otherwise an unseen
// button could still react.
void ZombieHuntButton::SetShown(bool shown) {
    m_canvasGroup->SetAlpha(shown ? 1 : 0);
    m_canvasGroup->SetInteractable(shown);
    shown ? m_uiVisibilityHelper->Show() : m_uiVisibilityHelper->Hide();
}

void ZombieHuntButton::OnZombieHuntButtonClicked() {
    UIViewManager::ShowView(Manager().AnnounceScreenName());
}

void ZombieHuntScreen::Describe(Fields& fields) {
    fields.Required("m_titleText", m_titleText);
    fields.Optional("m_descriptionText", m_descriptionText);
}

// Screens that override this call it first, to get the title and the coin panel lock. OnHiding
// releases that lock, so the two must stay paired.
void ZombieHuntScreen::OnShow() {
    UIViewManager::DisableCoinPanelInteraction(true);
    m_titleText->SetKey(Manager().GetTranslationKey(ZombieHuntTranslationKey::EVENT_TITLE_KEY));
    if (m_descriptionText)
        m_descriptionText->SetKey(Manager().GetTranslationKey(ZombieHuntTranslationKey::EVENT_DESCRIPTION_KEY));
}

void ZombieHuntScreen::OnHiding() {
    UIViewManager::DisableCoinPanelInteraction(false);
}

void ZombieHuntScreen::Close() {
    GetUIView()->Hide();
}

void ZombieHuntScreen::StartHunt() {
    const int goal = Manager().Configuration().levelGoal;
    // The goal is tested first, so a goal of 0 never sets the started flag. The exchange sets the
    // flag and yields its old value in one step, so a second call skips the start and only closes
    // the screen. Listeners of OnHuntStarted already find the flag set.
    if (goal > 0 && !std::exchange(Record().IsZombieHuntStarted, true)) {
        ZombieHuntManager::OnHuntStarted();
        Shortcuts::Get<ZombieHuntController>()->Initialize(Record().CurrentZombieHuntLevel, goal);
        UIViewManager::ShowView("CoinScreen");
        Manager().Report("Started");
    }
    Close();
}

void ZombieHuntAnnounceScreen::Describe(Fields& fields) {
    ZombieHuntScreen::Describe(fields);
    fields.Required("m_startLaterText", m_startLaterText);
    fields.Required("m_rvButton", m_rvButton);
    fields.Required("m_gemButton", m_gemButton);
    fields.Required("m_gemCostText", m_gemCostText);
    fields.Operation("OnGemButtonClicked", this, &ZombieHuntAnnounceScreen::OnGemButtonClicked);
    // The using-declaration makes StartHunt public here, but its member pointer still has the base
    // class's type, so the object pointer is cast to match.
    fields.Operation("StartHunt", static_cast<ZombieHuntScreen*>(this), &ZombieHuntAnnounceScreen::StartHunt);
    fields.Operation("OnContinueClicked", this, &ZombieHuntAnnounceScreen::OnContinueClicked);
}

void ZombieHuntAnnounceScreen::OnShow() {
    ZombieHuntScreen::OnShow();
    const int remaining = ZombieHuntManager::LevelsUntilStart();
    m_startLaterText->SetTextFast(remaining == 1 ? "ui_zombiehunt_start_x_level" : "ui_zombiehunt_start_x_levels",
                                  remaining);
    // A cost of 0 per level selects the video button, any other cost the gem button. With 3 levels
    // left at 20 gems each, the price is 60.
    const int costPerLevel = Manager().Configuration().zombieHuntRelaunchCost;
    m_gemButton->SetActive(costPerLevel != 0);
    m_rvButton->SetActive(costPerLevel == 0);
    m_gemCost = Math::TruncateToInt(static_cast<double>(remaining) * costPerLevel);
    m_gemCostText->SetText(std::to_string(m_gemCost));
}

// Uses the cost stored by OnShow, so the button's feedback, the charge and the displayed price all
// agree.
UIButton::FeedbackType ZombieHuntAnnounceScreen::GetFeedback() {
    return UIButton::FeedbackFor(ShopPayments::CanAffordGems(m_gemCost));
}

// A running hunt is ruled out before any gems are taken, because StartHunt would then only close
// the screen and the player would have paid for nothing.
void ZombieHuntAnnounceScreen::OnGemButtonClicked() {
    if (Record().IsZombieHuntStarted || GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    ShopPayments::TakeGems(m_gemCost);
    StartHunt();
}

void ZombieHuntStartScreen::Describe(Fields& fields) {
    ZombieHuntScreen::Describe(fields);
    fields.Required("m_buttonText", m_buttonText);
    fields.Required("m_startButton", m_startButton);
    fields.Required("m_off", m_off);
    fields.Required("m_underWay", m_underWay);
    fields.Required("m_levelsLeftText", m_levelsLeftText);
}

void ZombieHuntStartScreen::OnShow() {
    ZombieHuntScreen::OnShow();
    const bool isRunning = Record().IsZombieHuntStarted;
    m_buttonText->SetKey(isRunning ? "ui_continue" : "ui_start");
    m_off->SetActive(!isRunning);
    m_underWay->SetActive(isRunning);
    m_levelsLeftText->SetTextFast("ui_zombiehunt_x_left",
                                  Manager().Configuration().levelGoal - Record().CurrentZombieHuntLevel);
    // The screen can be shown more than once, so the old handler is removed first; otherwise one
    // click would run several. Clear drops handlers added elsewhere too.
    m_startButton->OnClick.Clear();
    m_startButton->OnClick.Add(this, isRunning ? &ZombieHuntStartScreen::OnContinueClicked
                                               : &ZombieHuntStartScreen::OnStartClicked);
}

void ZombieHuntStartScreen::OnStartClicked() {
    StartHunt();
    Shortcuts::Get<DynamicPopupManager>()->ShowEndOfLevelScreen();
}

void ZombieHuntEndScreen::Describe(Fields& fields) {
    ZombieHuntScreen::Describe(fields);
    fields.Required("m_rvButtonText", m_rvButtonText);
    fields.Required("m_coinFX", m_coinFX);
    fields.Required("m_gemFX", m_gemFX);
    fields.Required("m_coinRewardSlot", m_coinRewardSlot);
    fields.Required("m_gemRewardSlot", m_gemRewardSlot);
    fields.Required("m_coinRewardText", m_coinRewardText);
    fields.Required("m_gemRewardText", m_gemRewardText);
    fields.Operation("OnClaimPressed", this, &ZombieHuntEndScreen::OnClaimPressed);
    fields.Operation("OnRewardedSuccessfully", this, &ZombieHuntEndScreen::OnRewardedSuccessfully);
}

void ZombieHuntEndScreen::OnShow() {
    ZombieHuntScreen::OnShow();
    const ZombieHuntConfiguration& hunt = Manager().Configuration();
    m_coinsEarned = ShowEarnings(hunt.coinRewardWeight, *m_coinRewardSlot, *m_coinRewardText, "ui_x_coins");
    m_gemsEarned = ShowEarnings(hunt.gemRewardWeight, *m_gemRewardSlot, *m_gemRewardText, "ui_x_gems");
    // A currency that pays nothing starts out as collected, since no effect will run to set its
    // flag and AfterClaimClose would wait for it forever.
    m_coinsCollected = m_coinsEarned <= 0;
    m_gemsCollected = m_gemsEarned <= 0;
    m_isClaimed = false;
    // A video must never cost the prize.
    m_rvMultiplier = std::max(hunt.rvMultiplier, 1);
    m_rvButtonText->SetTextFast("ui_x_claim", m_rvMultiplier);
}

// The plain claim and the video claim both end here, and the first one wins until OnShow resets
// the flag. Input is blocked before the branch because AfterClaimClose lifts the block on either
// path. With 60 coins earned and a multiplier of 3, the coin effect gets 180.
void ZombieHuntEndScreen::ClaimReward(int multiplier) {
    if (std::exchange(m_isClaimed, true))
        return;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    if (m_coinsCollected && m_gemsCollected)
        return AfterClaimClose();
    FlyIn(*m_coinFX, static_cast<double>(multiplier) * m_coinsEarned, &ZombieHuntEndScreen::m_coinsCollected);
    FlyIn(*m_gemFX, static_cast<double>(multiplier) * m_gemsEarned, &ZombieHuntEndScreen::m_gemsCollected);
}

// The member pointer names the flag to set when the effect lands, so one method serves both
// currencies. The callback runs later and checks that the screen still exists.
void ZombieHuntEndScreen::FlyIn(CurrencyFXUI& effect, double amount, bool ZombieHuntEndScreen::* collected) {
    if (this->*collected)
        return;
    effect.Play(Math::TruncateToInt(amount), true, [self = Ref(this), collected] {
        if (!self)
            return;
        (*self).*collected = true;
        self->AfterClaimClose();
    });
}

// Each landing effect calls this, and only the one that completes the pair gets past the test. The
// claimed flag is set before OnHuntEnded, so its listeners see the finished state.
void ZombieHuntEndScreen::AfterClaimClose() {
    if (!m_coinsCollected || !m_gemsCollected)
        return;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    Record().IsRewardClaimed = true;
    Manager().Report("Ended");
    ZombieHuntManager::OnHuntEnded();
    Close();
}
