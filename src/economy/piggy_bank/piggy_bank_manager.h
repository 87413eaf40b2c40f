#pragma once

#include "core/fwd.h"
#include "engine/scene/component.h"

/// The piggy bank, which fills with gems as levels are won and grows each time that it is emptied. This keeps its
/// numbers and decides when its screen comes up; the screens move the gems.
class PiggyBankManager : public Component {
public:
    static constexpr std::string_view kViewName = "PiggyBankFullscreen";

    Event<> OnLevelUp;

    /// What does not fit is lost.
    void AddGemsInPiggyBank(int amount);
    /// Counts gems that zombies dropped.
    void AddGemsEarnedInThisLevel(int amount) { m_gemsEarnedThisLevel += amount; }
    int GetEarnedGemsThisLevelRaw() const { return m_gemsEarnedThisLevel; }
    /// What this level puts in the bank: at least one gem.
    int GetEarnedGemsThisLevel() const;

    /// Puts in one of this level's gems.
    void LandGem();
    /// For the screen on which they land: when it goes, the rest is lost.
    void EndLanding() { m_isLanding = false; }

    int GetMaxGemsStorage() const;
    int GetStoredGems() const;
    bool IsPiggyBankFull() const { return GetStoredGems() == GetMaxGemsStorage(); }

    bool IsPiggyBankScreenAvailable() const { return IsFirstShowingDue() || IsPiggyBankFull(); }
    /// In its turn. A full bank shows itself only once.
    void ShowPiggyBankScreen();
    void CheckPiggyBankScreenShownForLevel();
    /// Empties the bank into its next stage. Paying out the gems is up to the caller.
    void LevelUp();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnLevelStart(EGameState state, EGameState oldState);
    void OnVictory();
    void OnBeforeSave() const;
    bool IsFirstShowingDue() const;

    int m_gemsEarnedThisLevel = 0;
    bool m_isLanding = false; ///< From the victory on. The save holds the gems that are still to land as owed.
    int m_landedGems = 0;
};
