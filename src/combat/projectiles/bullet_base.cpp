/*
 * Stores what a weapon tells a projectile and notes, at each spawn from a provider, the template
 * that keys its pool. `ReturnBullet` finds the pool by that key, without asking the provider.
 */
#include "combat/projectiles/bullet_base.h"

#include "combat/projectiles/bullet_provider.h"
#include "core/pools/master_pool.h"

void BulletBase::Setup(const ZombiePtr& /*target*/, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
}

void BulletBase::Setup(Vec3 /*direction*/, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
}

void BulletBase::OnSpawnFromProvider(BulletProvider& provider) {
    m_provider = provider;
    m_poolTemplate = provider.CurrentTemplate();
}

void BulletBase::ReturnBullet() {
    if (MasterPool::HasPool(m_poolTemplate))
        MasterPool::ReturnObject(m_poolTemplate, this);
    else
        Owner().Destroy();
}

Ref<BulletBase> BulletBase::ProvideSibling(const Ref<BulletProvider>& provider, Vec3 position,
                                           const Quat& rotation) const {
    if (provider)
        return provider->ProvideBullet(position, rotation);
    // Registered first, since the pool may have gone with its provider. `OnSpawnFromProvider` does
    // not run on this path, so the key is copied by hand for the sibling's `ReturnBullet`.
    MasterPool::RegisterObject(m_poolTemplate, false, 0);
    const Ref<BulletBase> sibling = MasterPool::SpawnObject(m_poolTemplate, position, rotation);
    sibling->m_poolTemplate = m_poolTemplate;
    return sibling;
}
