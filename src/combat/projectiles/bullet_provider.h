#pragma once

#include "engine/scene/component.h"

class BulletBase;

/// A weapon's source of projectiles, plain or golden. Providers of one template share its pool.
class BulletProvider : public Component {
public:
    /// Active and in place, waiting for its `Setup`. Throws for a provider without a pool.
    Ref<BulletBase> ProvideBullet(Vec3 position, const Quat& rotation = {});
    /// To the pool that it came from.
    static void ReturnBullet(BulletBase& bullet);

    /// Does nothing without a golden template.
    void MakeGolden();
    void MakeNotGolden();
    const Ref<BulletBase>& CurrentTemplate() const { return m_currentTemplate; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;
    void UseTemplate(const Ref<BulletBase>& bulletTemplate);
    bool SharesPool() const;

    Ref<BulletBase> m_bulletTemplate;
    Ref<BulletBase> m_goldBulletTemplate;
    int m_poolSize = 0;
    bool m_keepPoolOnDestroy = false;
    Ref<BulletBase> m_currentTemplate;
};
