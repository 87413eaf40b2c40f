#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/player/i_player_controller.h"
#include "combat/weapons/fire_cooldown.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"
#include "ui_framework/widgets/i_health_entity.h"

class CharacterMover;
class PlayerMovement;
class Renderer;
class Room;
class WeaponBase;
enum class WeaponAnimationType;

/// What the player and his allies have in common: a body that carries a weapon through the base, turns to the nearest
/// zombie in sight, can be wounded and healed, and knows the rooms that it stands in.
class Fighter : public Component,
                public IHealthEntity,
                public IPlayerController,
                public IWeaponWielder,
                public IZombieKiller {
public:
    Event<> OnDeath;

    bool IsDead() const { return m_isDead; }
    float Health() const { return m_health; }
    virtual float GetMaxHealth() const = 0;
    /// Nothing hurts it for a moment.
    void TriggerImmortalityFrame();
    void Heal(int heal);
    /// By that share of the maximum, to a whole number of points.
    void HealFactor(float healFactor);

    /// Ends whatever was taking it somewhere, and enters the rooms there afresh.
    virtual void Teleport(Vec3 destination);
    void SetColliderEnabled(bool colliderEnabled);
    /// The last is the one entered last.
    const std::vector<Ref<Room>>& CurrentRooms() const { return m_currentRooms; }

    /// Empty only before the first frame.
    const Ref<WeaponBase>& CurrentWeapon() const { return m_currentWeapon; }
    WeaponAnimationType CurrentWeaponAnimType() const { return m_currentWeaponAnimType; }
    // The events of the model's clips.
    void OnWeaponAnimHit();
    void OnWeaponAnimCheckNeedHit();
    void OnWeaponAnimPlayFX();

    virtual float GetBulletDamage() const = 0;

    const Ref<::PlayerMovement>& PlayerMovement() const { return m_playerMovement; }

    float GetHealthPercent() const override { return m_health / GetMaxHealth(); }
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override { return Math::RoundToInt(GetMaxHealth()); }

    void OnSnapToGround() override { m_currentRooms.clear(); }

    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return m_characterVisual->Rotation(); }
    Ref<Animator> GetAnimator() const override { return m_animator; }
    Ref<Object> GetAnchor() const override { return m_characterVisual; }
    ZombiePtr GetNextTarget() const override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    /// Leaves the target in `m_currentInfo`.
    void ScanForTargets(float reach);
    /// Fires if there is anything to fire at, and then waits for as long as the weapon needs.
    bool Shoot();
    void FaceTarget();
    /// While it is getting anywhere.
    void FaceWalk();
    void Face(Vec3 direction);
    /// One frame of the model's turn to where it faces.
    void Turn();

    /// Lets the weapon grow in its hand. It works once it is armed.
    void TakeUpWeapon(WeaponType weaponType);
    void ArmWeapon();

    Ref<Object> m_characterVisual;
    Ref<Object> m_weaponLeftTransform;
    Ref<Object> m_weaponRightTransform;
    LayerMask m_bulletObstacleMask;

    Ref<::PlayerMovement> m_playerMovement;
    Ref<CharacterMover> m_characterController;
    Ref<Animator> m_animator;
    Ref<Renderer> m_renderer;

    bool m_isDead = false;
    float m_health = 1;
    float m_immortalityEndTime = 0; ///< In scaled time.
    std::vector<Ref<Room>> m_currentRooms;
    Quat m_targetRot; ///< Where the model turns to.

    ZombiePtr m_currentInfo;
    std::vector<ZombiePtr> m_zombiesInRange;
    std::vector<ZombiePtr> m_raycastedZombiesInRange;

    Ref<WeaponBase> m_currentWeapon;
    Tween m_weaponTween; ///< Its growing in, or its shrinking away before a switch.
    FireCooldown m_shootCooldown;

private:
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    virtual void OnRoomChanged() {}

    float m_rotationSpeed = 10; ///< The share of the remaining turn made in a second.
    float m_meleeRotationSpeed = 10;
    WeaponAnimationType m_currentWeaponAnimType{};
    std::vector<ZombiePtr> m_closeKamikaze;
};
