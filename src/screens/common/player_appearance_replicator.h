#pragma once

#include "combat/weapons/i_weapon_wielder.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

#include <optional>

class ObjectInUI;
class PlayerSkinReplicator;
class WeaponBase;

/// The copy of the player in a menu. While its view shows, it mirrors the skin that is worn and the weapon that is
/// held, with a flourish for each upgrade. It holds a real weapon, but never fires it.
class PlayerAppearanceReplicator : public UIBehaviour, public IWeaponWielder {
public:
    static void SetLayerRecursively(Object& object, int layer) { object.SetLayerRecursively(layer); }

    /// Tries the skin on, without equipping it.
    void ApplySkin(EPlayerSkinType type);
    void SpawnWeapon(WeaponType type);
    bool IsShowing(WeaponType type) const;
    const Ref<WeaponBase>& CurrentWeapon() const { return m_currentWeapon; }

    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return Owner().Rotation(); }
    Ref<Animator> GetAnimator() const override { return m_animator; }
    Ref<Object> GetAnchor() const override { return Owner(); }
    float GetFireRate() const override { return 1; }
    ZombiePtr GetNextTarget() const override { return nullptr; }

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHidden() override;

    void StopListening();
    void Refresh(WeaponType /*previous*/, WeaponType current) { SpawnWeapon(current); }
    void OnPlayerSkinChanged(EPlayerSkinType type) { ApplySkin(type); }
    void OnWeaponUpgraded(WeaponType type);
    void WeaponGoldenUp(WeaponType type);
    void WeaponGoldenDown(WeaponType type);
    void FixGoldFX();
    void PopWeapon();
    void MakeRoomFor(const WeaponBase& weapon);

    Ref<Object> m_characterTransform;
    Ref<Animator> m_animator;
    Ref<Object> m_weaponLeftTransform;
    Ref<Object> m_weaponRightTransform;
    Ref<PlayerSkinReplicator> m_playerSkinReplicator;
    Ref<ObjectInUI> m_objectInUI;
    bool m_replicatePlayerSkin = true;
    bool m_replicateWeapon = true;

    Ref<WeaponBase> m_currentWeapon;
    std::optional<Vec3> m_originalCharacterPosition; ///< Noted before the first move.
    Tween m_weaponTween;
    Tween m_characterTween;
};
