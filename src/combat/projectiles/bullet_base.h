#pragma once

#include "combat/projectiles/bullet_info.h"
#include "combat/zombies/zombie_ptr.h"
#include "engine/scene/component.h"

class BulletProvider;

/// A pooled projectile. A weapon takes one from its `BulletProvider` and starts it with a `Setup`; it goes back to the
/// pool by itself, also when that weapon is long gone.
class BulletBase : public Component {
public:
    /// A class that has no use for one of the two forms throws.
    virtual void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo);
    virtual void Setup(Vec3 direction, const BulletInfo& bulletInfo);

    void OnSpawnFromProvider(BulletProvider& provider);
    /// Ends the flight. One whose pool has been closed meanwhile is destroyed instead.
    void ReturnBullet();
    const Ref<BulletProvider>& Provider() const { return m_provider; }
    const BulletInfo& Info() const { return m_bulletInfo; }

protected:
    /// For the projectiles that split: another from the provider or, once that has gone, from this one's own pool.
    Ref<BulletBase> ProvideSibling(const Ref<BulletProvider>& provider, Vec3 position, const Quat& rotation = {}) const;

    BulletInfo m_bulletInfo;

private:
    Ref<BulletProvider> m_provider;
    Ref<BulletBase> m_poolTemplate; ///< The key of the pool that it came from.
};
