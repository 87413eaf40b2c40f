#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// The sign over a pedestal: its weapon's name, damage and fire rate.
class WeaponStatPanel : public UIBehaviour {
public:
    static bool IsAnyOpen();

    void UpdateStats(WeaponType type);
    void Show();
    void Hide();

private:
    void Describe(Fields& fields) override;

    static inline Ref<WeaponStatPanel> s_latest;

    Ref<TranslateTMP> m_weaponName;
    Ref<TranslateTMP> m_damageLabel;
    Ref<Text> m_damageText;
    Ref<Text> m_fireRateText;
};
