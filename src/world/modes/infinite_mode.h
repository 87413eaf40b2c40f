#pragma once

#include "economy/rewards/owed_prizes.h"
#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "ui_framework/transitions/screen_transition_handler.h"

class InfiniteWorld;
class WorldTheme;

/// The tuning of one difficulty of infinite mode.
class InfiniteModeConfiguration {
public:
    std::string levelDifficultyFormula; ///< Of "level", the wave's index.
    std::string zombieLevelFormula;     ///< Of "difficulty".
    int upgradeWaveInterval = 0;
    float pickupDropMinTime = 0;
    float pickupDropMaxTime = 0;
    std::string gemsPerBossWaveFormula; ///< Of "wave_index".
    std::string zombieHealthFormula;    ///< Of "zombie_level".
    float zombieBaseSpeed = 0;
    int gemRewardPerWave = 0;
    std::string coinRewardPerWaveFormula; ///< Of "level", the number of waves completed.

    /// Whether it says enough to make a zombie.
    bool IsSet() const;
    void Describe(Fields& fields);
};

/// The game parameter `InfiniteModeConfiguration`.
struct InfiniteModeData {
    int unlockLevel = 0; ///< A level index.
    bool firstEntryCostFree = false;
    int modeEntryCost = 0; ///< 0 is free, 1 a video, and more is that many gems.
    int modeChoice = 0;    ///< Unless 0, the player chooses the difficulty.
    bool disableDrone = false;
    InfiniteModeConfiguration easyModeConfiguration;
    InfiniteModeConfiguration difficultModeConfiguration;

    const InfiniteModeConfiguration& Of(bool isDifficultMode) const {
        return isDifficultMode ? difficultModeConfiguration : easyModeConfiguration;
    }
    void Describe(Fields& fields);
};

/// The survival run that goes on until the player falls: the way there and back, and his death and revival. The state
/// is INGAME throughout, but the run counts as no level. Its waves are the `InfiniteModeWaveLogic`'s.
class InfiniteMode : public Component {
public:
    static constexpr float FOG_START = 10;
    static constexpr float FOG_END = 40;

    /// Also safe in a scene without this mode.
    static bool IsRunning();

    Event<> OnStartInfiniteMode;
    Event<> OnEndInfiniteMode;

    /// From the game parameter `InfiniteModeConfiguration`.
    static const ::InfiniteModeData& InfiniteModeData();
    bool IsInInfiniteMode() const { return m_isInInfiniteMode; }
    /// From the first wave on, since nobody can take a run up again.
    Earnings UnclaimedEarnings() const;
    void SetIsInInfiniteMode(bool running) { m_isInInfiniteMode = running; }
    /// Also while the screen is still being covered on the way there.
    bool IsUnderWay() const { return m_isEntering || m_isInInfiniteMode; }
    const Ref<WorldTheme>& ChosenTheme() const { return m_chosenTheme; }

    bool CanEnter(bool isDifficultMode) const;
    /// False, with nothing done, unless `CanEnter`.
    bool EnterInfiniteMode(bool isDifficultMode);
    void ExitInfiniteMode();

    void OnPlayerDeath();
    void RespawnPlayer();
    void ShowRecap();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    void Arrive(bool isDifficultMode);
    void Leave();
    void OnPlayerHurt();
    void ReportEnd() const;
    Routine Respawn();

    Ref<InfiniteWorld> m_infiniteWorldTemplate;
    ScreenTransitionDefinition m_enterInfiniteModeTransition;
    ScreenTransitionDefinition m_exitInfiniteModeTransition;
    std::vector<Ref<WorldTheme>> m_availableThemes;

    bool m_isInInfiniteMode = false;
    bool m_isEntering = false;
    bool m_isLeaving = false;
    Ref<InfiniteWorld> m_instancedWorld;
    Ref<WorldTheme> m_chosenTheme;
    bool m_reviveRVDisplayed = false;
    bool m_tankOffered = false;
    DateTime m_modeStartTime;
    float m_modeDuration = 0; ///< Seconds, up to the recap.
};
