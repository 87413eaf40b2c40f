/*
 * Answers, for each step, whether the tutorial must go on waiting. The answers are read afresh
 * from the game state, the save or the views, so the steps keep nothing but what they were built
 * with. In most of them a saved tag ends the wait whatever the game says.
 */
#include "world/tutorial/ftue_steps.h"

#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/upgrades/upgrade_system.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/barricade_manager.h"
#include "world/intro/world_scenario.h"
#include "world/tutorial/ftue_manager.h"

namespace {

Vec3 PlayerPosition() {
    return Shortcuts::Get<PlayerController>()->Position();
}

bool IsInLobby() {
    return Shortcuts::GameStateManager().State() == EGameState::LOBBY;
}

} // namespace

bool FTUEStep::IsTagSaved() const {
    return FTUEManager::HasTag(m_tag);
}

bool WaitForScenarioEnd::keepWaiting() const {
    return WorldScenario::IsPlayingScenario();
}

WaitForMovement::WaitForMovement(std::string tag) : FTUEStep(std::move(tag)), m_startPosition(PlayerPosition()) {}

bool WaitForMovement::keepWaiting() const {
    // Squared lengths are compared, which works because the limit is 1. Moving 0.6 along and 0.9
    // across gives 0.36 + 0.81 = 1.17, and ends the wait.
    return Math::SqrLength(PlayerPosition() - m_startPosition) < 1 && !IsTagSaved();
}

bool WaitForGameStart::keepWaiting() const {
    return IsInLobby() && !IsTagSaved();
}

bool WaitForLobby::keepWaiting() const {
    return !IsInLobby() && !IsTagSaved();
}

bool WaitForMoney::keepWaiting() const {
    // Having exactly the required amount is enough: with 15 required, 14 waits and 15 does not.
    return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) < static_cast<float>(m_moneyRequired) &&
           !IsTagSaved();
}

bool WaitForSectionUnlock::keepWaiting() const {
    const auto& sections = Shortcuts::SaveData().SectionData;
    const auto record = sections.find(m_sectionId);
    // A record that says locked keeps the wait going even if the tag is saved, so callers check
    // the tag first.
    return record != sections.end() ? !record->second.Unlocked : !IsTagSaved();
}

bool WaitForEnterShop::keepWaiting() const {
    const Ref<UIView> view = UIViewManager::GetGetAliveView(m_viewName);
    // A view that does not exist yet counts as closed.
    return !(view && view->IsVisible()) && !IsTagSaved();
}

bool WaitForWeaponGlobalUpgrade::keepWaiting() const {
    const Ref<UpgradeSystem> upgrades = Shortcuts::Get<UpgradeSystem>();
    // One level in either upgrade is enough.
    return upgrades->GetUpgradeLevel(EUpgradeType::DAMAGE) == 0 &&
           upgrades->GetUpgradeLevel(EUpgradeType::FIRE_RATE) == 0 && !IsTagSaved();
}

bool WaitForFirstWeaponUpgrade::keepWaiting() const {
    return !Shortcuts::SaveData().FirstTimeWeaponUIClosed || IsTagSaved();
}

bool WaitForRepair::keepWaiting() const {
    return Shortcuts::Get<BarricadeManager>()->BarricadeNeedFix() && !IsTagSaved();
}

bool WaitForWeaponHolderReached::keepWaiting() const {
    // With the shotgun in hand, its pedestal is empty and does not open.
    return !Shortcuts::Get<FTUEManager>()->ReachedWeaponHolder() && !IsTagSaved() &&
           Shortcuts::SaveData().CurrentWeapon != WeaponType::SHOTGUN;
}
