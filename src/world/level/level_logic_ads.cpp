/*
 * Picks between an interstitial and an audio ad once a level is over, and sets the wait between
 * interstitials. The level index is read afresh at each check, so the outcome follows the player's
 * progress at that moment. Showing goes through the ad manager, while the timer setup only writes
 * a delay into the ad settings.
 */
#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "world/level/level_logic.h"

namespace {

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

} // namespace

void LevelLogic::TryPlayInterstitial() {
    // A quick player may be in the next level by now.
    if (Shortcuts::GameParameters().EnableInterstitialOnLevelVictory &&
        Shortcuts::GameStateManager().State() != EGameState::INGAME)
        PlayInterstitialAfterLevel();
}

void LevelLogic::PlayInterstitialAfterLevel() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    AdManager& ads = *Shortcuts::Get<AdManager>();
    if (ads.GetInterstitialState(false, true) == AdManager::EInterstitialAdResult::DASKO_SUCCESS) {
        // Below the first level the method ends here, and no audio ad is tried instead. With a
        // minimum of 5, index 4 is the first to pass.
        if (LevelIndex() + 1 < parameters.FirstISMinimumLevel)
            return;
        if (const Ref<VirtualJoystick> joystick = Shortcuts::Get<VirtualJoystick>())
            joystick->ReleaseJoystick();
        ads.ShowInterstitial();
    } else if (parameters.AudioISEnabled && LevelIndex() + 1 > parameters.AudioISMinimumLevel) {
        ads.ShowInterstitial(nullptr, false, true);
    }
}

void LevelLogic::SetupIsTimer() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    auto cooldown = static_cast<float>(Shortcuts::SaveData().SegmentationTreatment.InterstitialCoolDown);
    const std::vector<float>& intervals = parameters.EvolutiveInterstitialInterval;
    if (parameters.EnableEvolutiveInterstitials && !intervals.empty()) {
        const std::vector<int>& levels = parameters.EvolutiveInterstitialLevels;
        // Finds the first threshold above the level index. With levels {5, 10} and intervals {60,
        // 90, 120}, index 7 gives 90, and index 12, past every threshold, gives 120.
        const auto step = std::ranges::find_if(levels, [](int level) { return LevelIndex() < level; });
        const auto index = step - levels.begin();
        cooldown = step != levels.end() && index < std::ssize(intervals) ? intervals[index] : intervals.back();
    }
    Shortcuts::Get<AdSettings>()->m_delayBetweenInterstitialAds = cooldown;
}
