#include "screens/common/menu_interstitial.h"

#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "services/ads/ad_manager.h"

void RequestMenuInterstitial() {
    if (Shortcuts::GameStateManager().State() == EGameState::INGAME ||
        Shortcuts::LevelManager().CurrentLevelIndex() + 1LL < Shortcuts::GameParameters().FirstISMinimumLevel.Value())
        return;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    if (ads.GetInterstitialState(false, false) == AdManager::EInterstitialAdResult::DASKO_SUCCESS)
        Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
    ads.ShowInterstitial();
}
