#pragma once

#include "engine/scene/component.h"

class RectTransform;

/// Runs the weapon merchant's screen: holds the player still while it is up, and leads a newcomer through a first
/// upgrade and out again.
class WeaponUpgradeController : public Component {
public:
    static constexpr const char* kViewName = "NewWeaponUpgrades";

    /// The screen's tutorial has ended.
    static inline Event<> OnWeaponFTUEUpgraded;

    /// The short tutorial is on, and still waits for its upgrade.
    static bool IsRevampedLightOnBoardingInitiated();

    void ToggleArrowButtons(bool shown);
    void OnShowAnimationStarted();
    void OnShowAnimationComplete();
    void OnWeaponUpgraded();
    void OnExitButtonPressed();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Routine WeaponUpgradeFTUERoutine();
    Routine CloseViewFTUERoutine();
    Routine PauseBeforeStep();
    bool CanReachExit() const;
    void BlockInput(bool blocked);

    Ref<RectTransform> m_upgradeButtonTransform;
    Ref<RectTransform> m_exitButtonTransform;
    Ref<Object> rightArrow;
    Ref<Object> leftArrow;

    bool m_isShowingFTUE = false;
    bool m_isBlockingInput = false;
};
