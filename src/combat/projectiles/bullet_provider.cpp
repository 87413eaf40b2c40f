/*
 * Hands out pooled bullets of one current template, and opens and closes pools as that template
 * changes. Creation selects the plain template, and both golden switches go through the same
 * `UseTemplate`. The shared list of providers tells whether another one still uses a pool, so that
 * none closes it under another.
 */
#include "combat/projectiles/bullet_provider.h"

#include "combat/projectiles/bullet_base.h"
#include "core/pools/master_pool.h"
#include "core/util/application_helper.h"
#include "engine/assets/fields.h"

// Before its weapon, which may ask for a bullet as soon as it exists.
REGISTER_COMPONENT(BulletProvider, -10);

namespace {

std::vector<Ref<BulletProvider>> s_providers;

} // namespace

Ref<BulletBase> BulletProvider::ProvideBullet(Vec3 position, const Quat& rotation) {
    const Ref<BulletBase> bullet = MasterPool::SpawnObject(m_currentTemplate, position, rotation);
    // Gives the bullet its pool key now, because this provider may switch templates while the
    // bullet is in flight.
    bullet->OnSpawnFromProvider(*this);
    return bullet;
}

void BulletProvider::ReturnBullet(BulletBase& bullet) {
    bullet.ReturnBullet();
}

void BulletProvider::MakeGolden() {
    if (m_goldBulletTemplate)
        UseTemplate(m_goldBulletTemplate);
}

void BulletProvider::MakeNotGolden() {
    UseTemplate(m_bulletTemplate);
}

void BulletProvider::Describe(Fields& fields) {
    fields.Required("m_bulletTemplate", m_bulletTemplate);
    fields.Optional("m_goldBulletTemplate", m_goldBulletTemplate);
    fields.Optional("m_poolSize", m_poolSize);
    fields.Optional("m_keepPoolOnDestroy", m_keepPoolOnDestroy);
}

void BulletProvider::OnCreate() {
    s_providers.emplace_back(this);
    UseTemplate(m_bulletTemplate);
}

void BulletProvider::OnDestroy() {
    std::erase(s_providers, Ref(this));
    if (m_currentTemplate && !m_keepPoolOnDestroy && !ApplicationHelper::IsQuitting() && !SharesPool())
        MasterPool::DestroyPool(m_currentTemplate, true);
}

void BulletProvider::UseTemplate(const Ref<BulletBase>& bulletTemplate) {
    // With a pool size of 0 no template is ever selected: `m_currentTemplate` stays empty, and
    // `OnDestroy` has no pool to close.
    if (m_poolSize == 0)
        return;
    // `SharesPool` compares the template still in use, so this must come before the assignment
    // below.
    if (m_currentTemplate && !SharesPool())
        MasterPool::DestroyPool(m_currentTemplate);
    m_currentTemplate = bulletTemplate;
    MasterPool::RegisterObject(m_currentTemplate, false, m_poolSize);
}

bool BulletProvider::SharesPool() const {
    return std::ranges::any_of(s_providers, [this](const Ref<BulletProvider>& other) {
        return other && other != this && other->m_currentTemplate == m_currentTemplate;
    });
}
