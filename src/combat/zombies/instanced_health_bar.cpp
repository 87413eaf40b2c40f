#include "combat/zombies/instanced_health_bar.h"

#include "combat/zombies/zombie_info.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/rendering.h"

REGISTER_COMPONENT(InstancedHealthBar, -1);

namespace {

constexpr float kSmoothSeconds = 0.15f;

} // namespace

void InstancedHealthBar::Describe(Fields& fields) {
    fields.Required("m_healthBarMaterial", m_healthBarMaterial);
    fields.Required("m_mesh", m_mesh);
    fields.Optional("m_layer", m_layer);
    fields.Optional("m_scale", m_scale);
}

void InstancedHealthBar::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_instancingSupported = !MasterPoolReference::InFallbackMode;
    m_registeredZombies.reserve(kMaxBars);
}

void InstancedHealthBar::RegisterHealthBar(ZombieInfo& zombie) {
    if (std::ranges::find(m_registeredZombies, Ref(&zombie)) == m_registeredZombies.end())
        m_registeredZombies.emplace_back(zombie);
}

void InstancedHealthBar::UnregisterHealthBar(ZombieInfo& zombie) {
    std::erase(m_registeredZombies, Ref(&zombie));
}

void InstancedHealthBar::OnLateUpdate() {
    static const ShaderProperty kProgress("_Progress");
    if (!m_mainCamera)
        m_mainCamera = Camera::Main();
    m_drawnCount = m_instancingSupported && m_mainCamera ? std::min(m_registeredZombies.size(), kMaxBars) : 0;
    if (m_drawnCount == 0)
        return;

    Mat4 matrix = Math::Compose(Vec3(0), Math::LookRotation(m_mainCamera->Owner().Forward()), m_scale);
    for (std::size_t i = 0; i < m_drawnCount; ++i) {
        ZombieInfo& zombie = *m_registeredZombies[i];
        zombie.LastHealth = Math::SmoothDamp(zombie.LastHealth, Math::Clamp01(zombie.GetHealthPercent()),
                                             zombie.HealthVelocity, kSmoothSeconds, Time::Delta());
        m_healthProgress[i] = zombie.LastHealth;
        matrix[3] = Vec4(zombie.GetHealthBarPosition(), 1);
        m_healthBarMatrices[i] = matrix;
    }
    Rendering::DrawInstanced(*m_mesh, *m_healthBarMaterial, std::span(m_healthBarMatrices).first(m_drawnCount), m_layer,
                             {kProgress, DrawnProgress()});
}
