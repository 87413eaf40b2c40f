#pragma once

#include "core/save/game_enums.h"
#include "core/states/game_state.h"
#include "ui_framework/views/ui_behaviour.h"

#include <optional>

class Image;
class RectTransform;

/// As a level starts it briefly offers a video: to try a premium weapon, or to keep the one whose trial has just run
/// out.
class TryGunPopupButton : public UIBehaviour {
public:
    void Show();
    void ClaimReward();
    /// The next of `TryWeaponOrderWeaponName` that is locked, or else any locked premium weapon but the light saber.
    static std::optional<WeaponType> GetNonUnlockedPremiumWeapon();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void VisibleUpdate() override;

    void OnGameStart(EGameState newState, EGameState oldState);
    void OfferAtLevelStart();
    static float OfferSeconds();

    Ref<RectTransform> m_buttonTransform;
    Ref<RectTransform> m_anchorTop;
    Ref<RectTransform> m_anchorBottom;
    Ref<Image> m_weaponPortrait;
    Ref<Image> m_timerImage;
    Ref<Object> m_tryText;
    Ref<Object> m_keepText;

    WeaponType m_offeredWeapon = WeaponType::RIFLE;
    int m_gameUntilAsk = 0;
    double m_timerEndTime = 0; ///< Game time.
};
