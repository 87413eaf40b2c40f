#pragma once

#include "core/save/game_enums.h"
#include "core/states/game_state.h"
#include "ui_framework/views/ui_behaviour.h"

#include <optional>

class Image;
class RectTransform;

/// Holds the game's one weapon trial, which lasts for some level starts and is saved only if it was a prize.
/// As a level starts it briefly offers a video: to try a premium weapon, or to keep the one whose trial has just run
/// out.
class TryGunPopupButton : public UIBehaviour {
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
    void EndTrialTime();
    /// Records the trial and puts its weapon in the player's hand.
    void StartTrial(WeaponType type, int games);
    /// The same, but what is left of it outlasts the game.
    void StartPrizeTrial(WeaponType type, int games);

    void Show();
    void ClaimReward();
    /// The next of `TryWeaponOrderWeaponName` that is locked, or else any locked premium weapon but the light saber.
    static std::optional<WeaponType> GetNonUnlockedPremiumWeapon();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;
    void VisibleUpdate() override;

    void OnGameStart(EGameState newState, EGameState oldState);
    void CountLevelStart();
    void OnWeaponUnlocked(WeaponType type);
    static float OfferSeconds();

    Ref<RectTransform> m_buttonTransform;
    Ref<RectTransform> m_anchorTop;
    Ref<RectTransform> m_anchorBottom;
    Ref<Image> m_weaponPortrait;
    Ref<Image> m_timerImage;
    Ref<Object> m_tryText;
    Ref<Object> m_keepText;

    WeaponType m_weaponType = WeaponType::RIFLE; ///< On trial.
    /// Kept apart, so that an offer which is ignored does not replace a trial that the player has put aside.
    WeaponType m_offeredWeapon = WeaponType::RIFLE;
    int m_gameUntilAsk = 0;
    double m_timerEndTime = 0; ///< Game time.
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
