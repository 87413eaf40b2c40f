#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/weapons/fire_cooldown.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "engine/scene/component.h"

class WeaponBase;

/// What turrets and shooters share: they stand on one spot, fire at the nearest zombie and turn to face it.
class Defender : public Component, public IZombieKiller, public IWeaponWielder {
public:
    /// `level` counts from 0.
    virtual void Setup(int level, const Quat& restRotation);
    virtual void RefreshGunStats() = 0;
    /// False when nothing is in range.
    virtual bool Shoot() = 0;
    void RestRotate();

    int Level() const { return m_level; }
    float GetBulletDamage() const { return m_fireDamage; }
    const ZombiePtr& Target() const { return m_currentInfo; }
    void SetTarget(ZombiePtr zombie) { m_currentInfo = std::move(zombie); }
    const Ref<WeaponBase>& CurrentWeapon() const { return m_currentWeapon; }

    void OnKillZombie(ZombieInfo& zombie) override;
    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return Visual().Rotation(); }
    Ref<Object> GetAnchor() const override { return Owner(); }
    float GetFireRate() const override { return m_fireRate; }
    ZombiePtr GetNextTarget() const override { return nullptr; }

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    /// The part that turns.
    virtual Object& Visual() const = 0;
    void OnGameStarts() { RefreshGunStats(); }
    /// One frame of a level.
    void Fight();
    /// Whether a shot at it would get there.
    virtual bool CanHit(const ZombieInfo& /*zombie*/) const { return true; }
    /// `rangeFactor` multiplies the square of the weapon's range.
    bool ShootNearest(float rangeFactor, float minimumRange);

    Ref<WeaponBase> m_currentWeapon;
    int m_level = 0;
    float m_fireDamage = 0;
    float m_fireRate = 1; ///< Shots a second, before the weapon's own factor.

private:
    void TurnToward(const Quat& rotation, float speed);

    float m_rotationSpeed = 10;
    ZombiePtr m_currentInfo; ///< Kept after it dies, so that the defender goes on facing where it fell.
    FireCooldown m_shootCooldown;
    Vec3 m_spawnPosition{0};
    Quat m_restRotation;
};
