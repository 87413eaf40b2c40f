#pragma once

#include "world/defences/defender.h"
#include "world/defences/turret_type.h"

/// A gun on a mount. Its damage grows with the game's level, and its upgrades act through the gun's factors.
class Turret : public Defender {
public:
    void Setup(int level, const Quat& restRotation) override;
    void RefreshGunStats() override;
    bool Shoot() override;
    /// Until its stats are next refreshed.
    void StopFire();
    /// How far away it picks its targets.
    float Reach() const;
    /// Throws: a turret has none.
    Ref<Animator> GetAnimator() const override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override { ShowDetails(other, true); }
    void OnTriggerExit(Collider& other) override { ShowDetails(other, false); }
    Object& Visual() const override { return *m_turretVisual; }
    void ShowDetails(const Collider& visitor, bool show);

    Ref<Object> m_levelCanvas;
    Ref<Object> m_turretRangeImage;
    Ref<Object> m_turretVisual;
    TurretType m_turretType = TurretType::Bullet;
    float m_minimumShootRange = 0;

    float m_fireRangeFactor = 1;
    bool m_canFire = false;
};
