/*
 * Shows the shop as a page that can be opened at a section, and runs the lobby button that leads
 * to it. A `ShopOpener` hides other views, fetches the screen as a singleton and has it scroll to
 * the section. `OpenShopButton` follows the game's states and level loads to decide when it is
 * visible, and stamps the save when it opens the shop. The origin setters pass a value on to
 * static fields of the pack screens, which report it at the claim.
 */
#include "screens/shop/iap_shop_screen.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "core/time/stored_moment.h"
#include "engine/assets/fields.h"
#include "engine/canvas/scroll_view.h"
#include "screens/common/menu_interstitial.h"
#include "screens/shop/pack_offers.h"
#include "screens/shop/pack_panels.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(IAPShopScreen);
REGISTER_COMPONENT(ShopSectionComponent);
REGISTER_COMPONENT(ShopOpener);
REGISTER_COMPONENT(OpenShopButton);

namespace {

/// The level that is about to be played loads as it starts, which can bring the button.
constexpr int kAfterLevelLoad = -1000;
constexpr double kHoursUntilMarker = 9;
constexpr std::string_view kViewsLeftForTheShop[] = {"InfiniteModePopupPopupScreen", "WheelOfFortune",
                                                     "InfiniteStartChoicePopup"};

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

} // namespace

void IAPShopScreen::Describe(Fields& fields) {
    fields.Required("m_shopSections", m_shopSections);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Optional("m_scrollRatio", m_scrollRatio);
    fields.Operation("UpdateVIPOrigin", this, &IAPShopScreen::UpdateVIPOrigin);
    fields.Operation("UpdateStartOrigin", this, &IAPShopScreen::UpdateStartOrigin);
    fields.Operation("UpdatePremiumOrigin", this, &IAPShopScreen::UpdatePremiumOrigin);
    fields.Operation("UpdateProOrigin", this, &IAPShopScreen::UpdateProOrigin);
}

void IAPShopScreen::OnCreate() {
    // `ShopOpener` fetches the screen as a singleton, so this has to run before the first
    // `OpenShop` there.
    Shortcuts::InitSingleton(this);
}

void IAPShopScreen::OnShow() {
    if (Shortcuts::GameParameters().EnableInterstitialOnShopEnter)
        RequestMenuInterstitial();
}

void IAPShopScreen::OnHiding() {
    if (Shortcuts::GameParameters().EnableInterstitialOnShopExit)
        RequestMenuInterstitial();
}

void IAPShopScreen::OpenShopAtSection(EShopSection section) {
    // The enum's value is the index, so `DAILY_DEALS` takes entry 2. A list that is too short
    // throws here, before the shop is shown.
    const Ref<Object> target = m_shopSections.at(static_cast<std::size_t>(section));
    GetUIView()->Show();
    // A section inside a closed fold has to be opened before the scroll, as opening it changes the
    // layout. `SetOpen` also records the choice, so a later showing keeps the fold open.
    if (const Ref<ProductFold> fold = target->GetComponentInParent<ProductFold>())
        fold->SetOpen(true);
    FocusOnTransform(*target);
    // By then every section has filled itself, which can move this one.
    BehaviourExt::InvokeNextFrame(this, [this, target] { FocusOnTransform(*target); });
}

void IAPShopScreen::FocusOnTransform(const Object& target) {
    m_scrollRect->ScrollTo(target, m_scrollRatio);
}

void IAPShopScreen::UpdateVIPOrigin(EFullscreenOrigin origin) {
    // The value stays until the next call, and `UnlockVip` reports whatever was set last.
    UnlockVipButton::FullscreenOrigin = origin;
}

void IAPShopScreen::UpdateStartOrigin(EFullscreenOrigin origin) {
    StarterPackPopup::FullscreenOrigin = origin;
}

void IAPShopScreen::UpdatePremiumOrigin(EFullscreenOrigin origin) {
    PremiumPackScreen::FullscreenOrigin = origin;
}

void IAPShopScreen::UpdateProOrigin(EFullscreenOrigin origin) {
    ProPackScreen::FullscreenOrigin = origin;
}

void ShopSectionComponent::Describe(Fields& fields) {
    fields.Required("ShopSection", ShopSection);
}

void ShopOpener::Describe(Fields& fields) {
    fields.Operation("OpenShop", this, &ShopOpener::OpenShop);
}

void ShopOpener::OpenShop(const Ref<ShopSectionComponent>& section) {
    for (const std::string_view name : kViewsLeftForTheShop)
        UIViewManager::HideView(name);
    Shortcuts::Get<IAPShopScreen>()->OpenShopAtSection(section->ShopSection);
}

void OpenShopButton::Describe(Fields& fields) {
    fields.Required("m_notifMarker", m_notifMarker);
    fields.Operation("OpenShop", this, &OpenShopButton::OpenShop);
}

void OpenShopButton::OnCreate() {
    AwayInDefeat::OnCreate();
    GameStateManager& states = Shortcuts::GameStateManager();
    // Leaving `GAMEOVER` sets the flag that `OnEnterLobby` reads, and nothing here clears it
    // again.
    states.RegisterOnExitState(EGameState::GAMEOVER, {this, [this] { m_hasBeenDefeated = true; }});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &OpenShopButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &OpenShopButton::OnLevelStart}, kAfterLevelLoad);
}

void OpenShopButton::OnStart() {
    // From index 4 on the button is left as it is. At 3 or below it is hidden and waits for a
    // level load to bring it.
    if (LevelIndex() >= ShowShopButtonAfterLevel)
        return;
    GetUIView()->Hide(true);
    m_awaitsItsLevel = true;
    Shortcuts::LevelManager().OnLevelLoad.Add(this, &OpenShopButton::OnLevelLoad);
}

void OpenShopButton::OnLevelLoad() {
    // The index is tested first, so that the load of an earlier level does not use up the flag.
    // After the first load that passes, later ones do nothing here.
    if (LevelIndex() < ShowShopButtonAfterLevel || !std::exchange(m_awaitsItsLevel, false))
        return;
    GetUIView()->Show();
}

/// In a fight its place is the powerup's.
void OpenShopButton::OnLevelStart() {
    GetUIView()->Hide();
}

void OpenShopButton::OnEnterLobby() {
    if (m_hasBeenDefeated || LevelIndex() >= ShowShopButtonAfterLevel)
        GetUIView()->Show();
}

void OpenShopButton::OnShow() {
    const TimeSpan away = DateTime::Now() - StoredMoment(Shortcuts::SaveData().LastShopOpenTime);
    m_notifMarker->SetActive(away.TotalHours() > kHoursUntilMarker);
}

void OpenShopButton::OpenShop() {
    Shortcuts::SaveData().LastShopOpenTime = DateTime::Now();
    UIViewManager::ShowView(IAPShopScreen::kViewName);
    // `OnShow` set the marker when the button appeared, so the new time alone would leave it lit
    // until the next showing.
    m_notifMarker->SetActive(false);
}
