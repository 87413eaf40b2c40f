#include "world/level/level_interstitials.h"

#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(LevelInterstitials);

namespace {

constexpr float kDelayAfterVictory = 2.75f;

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

} // namespace

void LevelInterstitials::OnCreate() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &LevelInterstitials::SetupIsTimer});
    LevelLogic::OnWaveEnded.Add(this, &LevelInterstitials::OnWaveEnded);
}

void LevelInterstitials::OnStart() {
    Shortcuts::Get<LevelLogic>()->OnLevelWon.Add(this, &LevelInterstitials::OnLevelWon);
    SetupIsTimer();
}

void LevelInterstitials::OnWaveEnded() {
    const LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (Shortcuts::GameParameters().EnableInterstitialBetweenWaves && level.KilledZombies < level.TotalZombies)
        Shortcuts::Get<AdManager>()->ShowInterstitial();
}

void LevelInterstitials::OnLevelWon() {
    if (Shortcuts::GameParameters().PreferInterstitialBeforeVictory)
        TryPlayInterstitial();
    else
        BehaviourExt::InvokeAfter(this, kDelayAfterVictory, TryPlayInterstitial);
}

void LevelInterstitials::TryPlayInterstitial() {
    // A quick player may be in the next level by now.
    if (Shortcuts::GameParameters().EnableInterstitialOnLevelVictory &&
        Shortcuts::GameStateManager().State() != EGameState::INGAME)
        PlayInterstitialAfterLevel();
}

void LevelInterstitials::PlayInterstitialAfterLevel() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    AdManager& ads = *Shortcuts::Get<AdManager>();
    if (ads.GetInterstitialState(false, true) == AdManager::EInterstitialAdResult::DASKO_SUCCESS) {
        if (LevelIndex() + 1 < parameters.FirstISMinimumLevel)
            return;
        if (const Ref<VirtualJoystick> joystick = Shortcuts::Get<VirtualJoystick>())
            joystick->ReleaseJoystick();
        ads.ShowInterstitial();
    } else if (parameters.AudioISEnabled && LevelIndex() + 1 > parameters.AudioISMinimumLevel) {
        ads.ShowInterstitial(nullptr, false, true);
    }
}

void LevelInterstitials::SetupIsTimer() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    auto cooldown = static_cast<float>(Shortcuts::SaveData().SegmentationTreatment.InterstitialCoolDown);
    const std::vector<float>& intervals = parameters.EvolutiveInterstitialInterval;
    if (parameters.EnableEvolutiveInterstitials && !intervals.empty()) {
        const std::vector<int>& levels = parameters.EvolutiveInterstitialLevels;
        const auto step = std::ranges::find_if(levels, [](int level) { return LevelIndex() < level; });
        const auto index = step - levels.begin();
        cooldown = step != levels.end() && index < std::ssize(intervals) ? intervals[index] : intervals.back();
    }
    Shortcuts::Get<AdSettings>()->m_delayBetweenInterstitialAds = cooldown;
}
