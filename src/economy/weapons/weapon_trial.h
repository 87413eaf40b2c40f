#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

/// The game's one weapon trial: a locked weapon that the player may use for some level starts. It is saved only if it
/// was a prize.
class WeaponTrial : public Component {
public:
    /// What a trial at the merchant or at a pedestal is worth.
    static constexpr int kPlainTrialGames = 2;

    /// The level starts that the trial still covers.
    int RemainingGames = 0;

    /// The weapon in hand is a locked one.
    static bool IsTryingWeapon();
    bool IsTryingWeaponTimeExpired() const { return RemainingGames <= 0; }
    WeaponType GetTrialWeapon() const { return m_weaponType; }
    void SetTrialWeapon(WeaponType type) { m_weaponType = type; }

    /// Records the trial and puts its weapon in the player's hand.
    void StartTrial(WeaponType type, int games);
    /// The same, but what is left of it outlasts the game.
    void StartPrizeTrial(WeaponType type, int games);
    void CountLevelStart();
    void EndTrialTime();

private:
    void OnCreate() override;
    void OnStart() override;

    void OnWeaponUnlocked(WeaponType type);

    WeaponType m_weaponType = WeaponType::RIFLE;
};

/// Starts a trial of a pedestal's weapon, after a video.
class TryWeaponHolderButton : public Component {
public:
    void Setup(WeaponType type) { m_weaponType = type; }
    void OnClaim();

private:
    void Describe(Fields& fields) override;

    WeaponType m_weaponType = WeaponType::RIFLE;
};
