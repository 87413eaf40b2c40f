#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

class ParticleSystem;
class RectTransform;
class ScrollView;

/// The weapons tab. It celebrates an upgrade of the equipped weapon, and on a first visit explains the three kinds of
/// slot and then the popup's buttons.
class WeaponInventory : public UIBehaviour {
public:
    /// As a tap on its slot does. One that has no slot yet is shown on the stage, with a note of where it is.
    void ShowWeapon(WeaponType type);

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnFullyShown() override;
    void OnHiding() override;

    void OnWeaponUpgraded(WeaponType type);

    Routine FirstFTUERoutine();
    Routine UpgradeFTUERoutine();
    /// Stops the scrolling, and lets the screen come to rest before anything on it is measured.
    Routine HoldStill();
    Routine Explain(Ref<Object> target, std::string textKey);
    /// Until a tap anywhere, but long enough to read, unless `ignoreTimer`.
    Routine WaitForInput(bool ignoreTimer);

    Ref<ParticleSystem> m_upgradeFX;
    Ref<RectTransform> m_grid;
    Ref<RectTransform> m_upgradeButton;
    Ref<RectTransform> m_goldButton;
    Ref<RectTransform> m_goldButtonAlternative;
    Ref<UIView> m_popupToOpen;
    Ref<ScrollView> m_scrollRect;
    Ref<Object> m_overPlayerCopy; ///< Where the note of a weapon without a slot points.
};
