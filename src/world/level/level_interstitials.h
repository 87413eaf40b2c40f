#pragma once

#include "engine/scene/component.h"

/// The interstitial ads that levels bring: between two waves and after a victory, at a distance that grows with the
/// player's progress.
class LevelInterstitials : public Component {
public:
    /// Whichever kind is due, from the level on at which each begins.
    static void PlayInterstitialAfterLevel();

private:
    void OnCreate() override;
    void OnStart() override;

    void OnWaveEnded();
    void OnLevelWon();
    static void TryPlayInterstitial();
    static void SetupIsTimer();
};
