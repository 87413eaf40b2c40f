#include "screens/inventory/inventory_tab.h"

#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "screens/common/menu_interstitial.h"
#include "screens/inventory/weapon_inventory.h"
#include "screens/skins/player_skin_carousel.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(InventoryTab);

namespace {

using enum AdManager::EInterstitialAdResult;

bool MayInterrupt(int minimumLevelNumber) {
    return Shortcuts::GameStateManager().State() != EGameState::INGAME &&
           Shortcuts::LevelManager().CurrentLevelIndex() + 1 >= minimumLevelNumber;
}

} // namespace

void InventoryTab::Describe(Fields& fields) {
    fields.Required("m_tabs", m_tabs);
    fields.Required("m_tabsWrapper", m_tabsWrapper);
}

void InventoryTab::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void InventoryTab::OnStart() {
    m_tabsWrapper->SetActive(Shortcuts::GameParameters().EnableInventoryTabs.Value());
}

UIView& InventoryTab::View(ETabType tabType) const {
    return *m_tabs.at(static_cast<std::size_t>(tabType));
}

void InventoryTab::ShowTab(ETabType tabType) {
    if (tabType == m_currentTabType)
        return;
    View(m_currentTabType).Hide();
    View(tabType).Show();
    OnTabChange(std::exchange(m_currentTabType, tabType), tabType);
}

void InventoryTab::OpenOn(WeaponType weapon) {
    OpenAt(ETabType::WEAPON,
           [this, weapon] { View(ETabType::WEAPON).GetComponent<WeaponInventory>()->ShowWeapon(weapon); });
}

void InventoryTab::OpenOn(EPlayerSkinType skin) {
    OpenAt(ETabType::SKIN, [skin] { Shortcuts::Get<PlayerSkinCarousel>()->FocusOnSkin(skin, true); });
}

void InventoryTab::OpenAt(ETabType tabType, std::function<void()> present) {
    GetUIView()->Show();
    ShowTab(tabType);
    // A tab opens on what the player holds or wears, in the next frame.
    BehaviourExt::InvokeNextFrame(this, std::move(present));
}

void InventoryTab::OnShow() {
    if (Shortcuts::GameParameters().EnableInterstitialOnInventoryEnter)
        RequestMenuInterstitial();
}

void InventoryTab::OnHiding() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (!parameters.EnableInterstitialOnInventoryExit.Value())
        return;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    const AdManager::EInterstitialAdResult due = ads.GetInterstitialState(false, true);
    if (due == ODEEO_SUCCESS && MayInterrupt(parameters.AudioISMinimumLevel.Value())) {
        ads.ShowInterstitial(nullptr, false, true);
    } else if (due == DASKO_SUCCESS && MayInterrupt(parameters.FirstISMinimumLevel.Value())) {
        Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
        ads.ShowInterstitial();
    }
}
