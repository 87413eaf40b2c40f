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
    fields.Optional("m_bossScale", m_bossScale);
    fields.Optional("m_bossLift", m_bossLift);
}

void InstancedHealthBar::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_instancingSupported = !MasterPoolReference::InFallbackMode;
    m_bars.reserve(kMaxBars);
}

void InstancedHealthBar::RegisterHealthBar(ZombieInfo& zombie) {
    if (std::ranges::find(m_bars, Ref(&zombie), &Bar::zombie) == m_bars.end())
        m_bars.push_back({Ref(&zombie), zombie.LeadsLevel()});
}

void InstancedHealthBar::UnregisterHealthBar(ZombieInfo& zombie) {
    std::erase_if(m_bars, [&](const Bar& bar) { return bar.zombie == Ref(&zombie); });
}

void InstancedHealthBar::OnLateUpdate() {
    static const ShaderProperty kProgress("_Progress");
    if (!m_mainCamera)
        m_mainCamera = Camera::Main();
    m_drawnCount = m_instancingSupported && m_mainCamera ? std::min(m_bars.size(), kMaxBars) : 0;
    if (m_drawnCount == 0)
        return;

    const Quat rotation = Math::LookRotation(m_mainCamera->Owner().Forward());
    const Mat4 ordinary = Math::Compose(Vec3(0), rotation, m_scale);
    const Mat4 boss = Math::Compose(Vec3(0), rotation, m_bossScale);
    const Vec3 bossLift = rotation * Math::kUp * m_bossLift;
    for (std::size_t i = 0; i < m_drawnCount; ++i) {
        const auto& [bearer, isBoss] = m_bars[i];
        ZombieInfo& zombie = *bearer;
        zombie.LastHealth = Math::SmoothDamp(zombie.LastHealth, Math::Clamp01(zombie.GetHealthPercent()),
                                             zombie.HealthVelocity, kSmoothSeconds, Time::Delta());
        m_healthProgress[i] = zombie.LastHealth;
        m_healthBarMatrices[i] = isBoss ? boss : ordinary;
        m_healthBarMatrices[i][3] = Vec4(zombie.GetHealthBarPosition() + (isBoss ? bossLift : Vec3(0)), 1);
    }
    Rendering::DrawInstanced(*m_mesh, *m_healthBarMaterial, std::span(m_healthBarMatrices).first(m_drawnCount), m_layer,
                             {kProgress, DrawnProgress()});
}
