#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/localisation/translate_tmp.h"

class PlayerAppearanceReplicator;
class WeaponSlotPopup;

/// The weapon that was tapped last: its stats, and the weapon itself in the hands of the player's copy. While the popup
/// is open on one of a weapon's first levels, it adds what the next level brings.
class WeaponInventoryStatPanel : public Component {
public:
    void UpdateStats(WeaponType weaponType, bool animateStars, bool forceRefreshAnim);
    /// Shows with the next update.
    void SetCurrentWeapon(WeaponType type) { m_currentWeaponType = type; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    void OnPopupToggled() { UpdateStats(m_currentWeaponType, false, false); }
    void OnWeaponRefreshed(WeaponType type);
    void ShowPower(int level, bool withNext);

    Ref<TranslateTMP> m_weaponName;
    Ref<TranslateTMP> m_specialEffectText;
    Ref<TranslateTMP> m_specialEffectTextComparator;
    Ref<TranslateTMP> m_damageLabel;
    Ref<Text> m_damageText;
    Ref<Text> m_fireRateText;
    Ref<Text> m_damageComparator;
    Ref<Text> m_fireRateComparator;
    Ref<Text> m_killCount;
    Ref<Object> m_killCounterWrapper;
    std::vector<Ref<Object>> m_stars;
    Ref<WeaponSlotPopup> m_slotPopup;
    Ref<PlayerAppearanceReplicator> m_playerCopy;
    Ref<Object> m_powerPips; ///< Its children: one for each level.
    Color m_litPipColor;
    Color m_nextPipColor;
    Color m_darkPipColor;

    Ref<UIAnimationPlayer> m_refreshAnimation;
    WeaponType m_currentWeaponType = WeaponType::RIFLE;
};
