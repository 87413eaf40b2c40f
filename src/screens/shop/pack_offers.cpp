/*
 * Grants the packs of the shop and counts down the time for which they are offered. `TimedPack`
 * refreshes on showing and about once a second while visible, and leaves the length of the offer
 * and the reaction to its end to subclasses. A claim that pays currency calls `SaveAhead` before
 * the fly-in starts, and then gives the weapon and reports to analytics. The popup and the hero
 * screens close from the callbacks of those flights, so they have to live until then.
 */
#include "screens/shop/pack_offers.h"

#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "core/time/stored_moment.h"
#include "economy/products/product_holdings.h"
#include "economy/skins/player_skin.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "screens/shop/shop_payments.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/countdown.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(StarterPackPopup);
REGISTER_COMPONENT(StarterPackShop);
REGISTER_COMPONENT(PremiumPackScreen);
REGISTER_COMPONENT(ProPackScreen);
REGISTER_COMPONENT(PremiumPackShop);
REGISTER_COMPONENT(ProPackShop);
REGISTER_COMPONENT(BananaPack);
REGISTER_COMPONENT(UnlockVipButton);

namespace {

constexpr float kRefreshSeconds = 1;

const GameParameterList& Parameters() {
    return Shortcuts::GameParameters();
}

void GiveWeapon(WeaponType weapon) {
    // The unlock comes first, so that the switch asks for a weapon that the player already has.
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(weapon);
    Shortcuts::Get<PlayerController>()->RequestSwitch(weapon);
}

/// Wearing a skin unlocks it.
void GiveSkin(EPlayerSkinType skin) {
    Shortcuts::Get<PlayerSkin>()->ApplySkin(skin);
}

void ReportOrigin(std::string_view offer, EFullscreenOrigin origin) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(fmt::format("IAPOrigin:{0}:{1}", offer, EnumName(origin)));
}

} // namespace

void TimedPack::Describe(Fields& fields) {
    fields.Required("m_timerText", m_timerText);
}

void TimedPack::VisibleUpdate() {
    // Unscaled time keeps the countdown going while the game's time is slowed or stopped. After a
    // refresh at 12.0 the next one comes in the first frame past 13.0.
    if (Time::UnscaledNow() <= m_lastRefreshTime + kRefreshSeconds)
        return;
    m_lastRefreshTime = Time::UnscaledNow();
    RefreshTimer();
}

void TimedPack::RefreshTimer() {
    // A held pack returns here, so `OnExpired` is not called for it and the starter pack's tile is
    // not hidden.
    if (Shortcuts::Get<ProductHoldings>()->Holds(m_productId))
        return m_timerText->Owner().SetActive(false);
    // The time runs from the first start of the game, not from the first showing. With 48 hours
    // and a start 47.5 hours ago, 30 minutes are left. At exactly zero the offer has expired.
    const TimeSpan left =
        StoredMoment(Shortcuts::SaveData().FirstGameStartDateTime).AddHours(DurationHours()) - DateTime::Now();
    const bool isRunning = left > TimeSpan();
    m_timerText->Owner().SetActive(isRunning);
    if (isRunning)
        ShowCountdown(*m_timerText, left);
    else
        OnExpired();
}

StarterPack::StarterPack() : TimedPack(Products::kStarterPack) {}

void StarterPack::Describe(Fields& fields) {
    TimedPack::Describe(fields);
    fields.Required("m_coinText", m_coinText);
    fields.Required("m_gemText", m_gemText);
}

void StarterPack::OnStart() {
    m_coinText->SetTextFast("ui_x_coins", Parameters().StarterPackCoinAmount.Value());
    m_gemText->SetTextFast("ui_x_gems", Parameters().StarterPackGemAmount.Value());
}

float StarterPack::DurationHours() const {
    return Parameters().StarterPackDurationHours;
}

void StarterPackPopup::Describe(Fields& fields) {
    StarterPack::Describe(fields);
    fields.Required("m_coinFX", m_coinFX);
    fields.Required("m_gemFX", m_gemFX);
}

void StarterPackPopup::OnExpired() {
    // Not from inside the showing: the scheduler may have yet to arm the popup.
    BehaviourExt::InvokeEndOfFrame(this, [this] {
        // `OnExpired` comes again with each refresh after the end, so a popup that is already
        // hidden or hiding is left alone.
        if (GetUIView()->IsVisible() && !GetUIView()->IsHiding())
            GetComponent<FullScreenPopup>()->Hide();
    });
}

void StarterPackPopup::ClaimRewards() {
    const int coins = Parameters().StarterPackCoinAmount;
    const int gems = Parameters().StarterPackGemAmount;
    // The flag in the save is set as it is read, so a second claim gives the weapon but no coins
    // or gems.
    const bool pays = !std::exchange(Shortcuts::SaveData().FixedStarterPack, true);
    if (pays) {
        ShopPayments::SaveAhead(coins, gems);
        // Both must be false before either flight starts. They begin as true, so the first to land
        // would otherwise close the popup while the other is still in the air.
        m_finishedCoins = m_finishedGems = false;
        Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
        FlyIn(*m_coinFX, coins, &StarterPackPopup::m_finishedCoins);
        FlyIn(*m_gemFX, gems, &StarterPackPopup::m_finishedGems);
    }
    GiveWeapon(WeaponType::LASERGUN);
    ReportOrigin("StarterPack", FullscreenOrigin);
    // With no flight under way both flags are true, and this closes the popup at once.
    if (!pays)
        return AfterClaimClose();
    ShopPayments::ReportGemsGained(gems, "starterPack");
    ShopPayments::ReportCoinsGained(coins, "starterPack");
}

void StarterPackPopup::FlyIn(CurrencyFXUI& effect, int amount, bool StarterPackPopup::* finished) {
    effect.Play(amount, true, [this, finished] {
        this->*finished = true;
        AfterClaimClose();
    });
}

void StarterPackPopup::AfterClaimClose() {
    const Ref<InputBlocker> blocker = Shortcuts::Get<InputBlocker>();
    // Each flight calls this as it lands, and only the second gets past the test. If the coins
    // land first, `m_finishedGems` is still false and input stays blocked until the gems are in.
    if (!m_finishedCoins || !m_finishedGems || !blocker)
        return;
    blocker->SetInputBlocked(false);
    GetComponent<FullScreenPopup>()->Hide();
}

void StarterPackShop::Describe(Fields& fields) {
    StarterPack::Describe(fields);
    fields.Operation("ShowPopup", this, &StarterPackShop::ShowPopup);
}

void StarterPackShop::ShowPopup() {
    UIViewManager::ShowView(StarterPackPopup::kViewName);
}

void HeroPackScreen::Describe(Fields& fields) {
    TimedPack::Describe(fields);
    fields.Required("m_coinText", m_coinText);
    fields.Required("m_gemFX", m_gemFX);
}

void HeroPackScreen::OnStart() {
    m_coinText->SetTextFast("ui_x_gems", GemAmount());
}

void HeroPackScreen::Grant(WeaponType weapon, EPlayerSkinType skin) {
    // Each call pays in full, as no flag is kept here. The amount comes from the subclass, and the
    // screen hides in the fly-in's callback rather than at once.
    ShopPayments::SaveAhead(0, GemAmount());
    ShopPayments::FlyIn(*m_gemFX, GemAmount(), [this] { GetUIView()->Hide(); });
    GiveWeapon(weapon);
    GiveSkin(skin);
}

PremiumPackScreen::PremiumPackScreen() : HeroPackScreen(Products::kPremiumPack) {}

float PremiumPackScreen::DurationHours() const {
    return Parameters().PremiumPackDurationHours;
}

int PremiumPackScreen::GemAmount() const {
    return Parameters().PremiumPackGemAmount;
}

void PremiumPackScreen::ClaimRewards() {
    Grant(WeaponType::LASERGUN, EPlayerSkinType::CYBORG);
    ReportOrigin("PremiumPack", FullscreenOrigin);
    ShopPayments::ReportGemsGained(GemAmount(), "premiumPack");
}

ProPackScreen::ProPackScreen() : HeroPackScreen(Products::kProPack) {}

float ProPackScreen::DurationHours() const {
    return Parameters().ProPackDurationHours;
}

int ProPackScreen::GemAmount() const {
    return Parameters().ProPackGemAmount;
}

void ProPackScreen::ClaimRewards() {
    Grant(WeaponType::QUAD_ROCKET_LAUNCHER, EPlayerSkinType::RAMBO);
    ReportOrigin("ProPack", FullscreenOrigin);
    ShopPayments::ReportGemsGained(GemAmount(), "proPack");
}

void HeroPackShop::Describe(Fields& fields) {
    fields.Required("m_coinText", m_coinText);
}

void PremiumPackShop::OnStart() {
    // The tile is no `TimedPack`, so it reads the amount itself and has no countdown.
    m_coinText->SetTextFast("ui_x_gems", Parameters().PremiumPackGemAmount.Value());
}

void ProPackShop::OnStart() {
    m_coinText->SetTextFast("ui_x_gems", Parameters().ProPackGemAmount.Value());
}

void BananaPack::OnOwned() {
    GiveWeapon(WeaponType::BANANA);
    GiveSkin(EPlayerSkinType::MONKEY);
}

void UnlockVipButton::UnlockVip() {
    // No currency is paid here, so the origin is the only thing to report.
    GiveSkin(EPlayerSkinType::VIP);
    ReportOrigin("VIP", FullscreenOrigin);
}
