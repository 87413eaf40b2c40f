#pragma once

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "screens/screen_test.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode_wave_logic.h"

/// The lobby before level 23, which offers the arena, and where infinite mode is open.
class ModesTest : public ScreenTest {
protected:
    static constexpr int kLevelIndex = 22;

    ModesTest() { BootAt(kLevelIndex); }

    void BootAt(int levelIndex) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Boot();
        Shortcuts::Get<AdManager>()->RewardedAdsDisabled = true;
        Set(Parameters().EnableTryWeapon, false);
        RunSeconds(0.5);
    }

    static BonusLevelManager& Arena() { return *Shortcuts::Get<BonusLevelManager>(); }
    static InfiniteMode& Mode() { return *Shortcuts::Get<InfiniteMode>(); }
    static InfiniteModeWaveLogic& Waves() { return *Shortcuts::Get<InfiniteModeWaveLogic>(); }
    static void Configure(const std::function<void(InfiniteModeData&)>& change) {
        Edit<InfiniteModeData>(Parameters().InfiniteModeConfiguration, change);
    }
    static void ConfigureEasy(const std::function<void(InfiniteModeConfiguration&)>& change) {
        Configure([&](InfiniteModeData& data) { change(data.easyModeConfiguration); });
    }
    static bool IsInputBlocked() { return Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }

    void AwaitState(EGameState state) {
        ASSERT_TRUE(RunUntil([state] { return State() == state && !IsInputBlocked(); }, 8));
    }
    void AwaitView(std::string_view name) {
        ASSERT_TRUE(RunUntil([name] { return IsVisible(name); }, 8)) << name;
        RunSeconds(1);
    }
    void EnterArena() {
        ASSERT_TRUE(Arena().LoadBonusLevel());
        AwaitState(INGAME);
    }
    void EnterRun() {
        ASSERT_TRUE(Mode().EnterInfiniteMode(false));
        AwaitState(INGAME);
    }
    static void Fall() { Player().Die(EZombieType::NORMAL, 0); }

    /// Kills the wave's zombies as they come, and returns their types.
    std::vector<EZombieType> ClearWave() {
        std::vector<EZombieType> types;
        const int wave = Waves().WaveIndex();
        EXPECT_TRUE(RunUntil([&] {
            for (const ZombiePtr& zombie : Zombies()) {
                types.push_back(zombie->ZombieType);
                Kill(zombie);
            }
            return Waves().WaveIndex() > wave;
        }));
        return types;
    }
    /// Covers the screen for two seconds, as some other part of the game might.
    static void PlayOtherTransition() {
        Shortcuts::Get<ScreenTransitionHandler>()->Show(0.1f, 2, 0.1f, Color::White());
    }
};
