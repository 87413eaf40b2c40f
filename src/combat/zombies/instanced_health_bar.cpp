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
/// Shares of the screen's height. The coin counters and the level strip take the first, and a bar that comes near them
/// shrinks away over the second.
constexpr float kHudHeight = 0.13f;
constexpr float kVanishing = 0.03f;
constexpr float kNearlyEmpty = 0.1f;
constexpr float kSmallest = 0.05f;

/// How much of a boss's bar is left, from 0 to 1. It is too large to slide about under the counters while he is far
/// off, or to hang there empty while the camera closes in on his fall.
float SizeOfBossBar(const ZombieInfo& boss, float viewportY) {
    const float clearOfHud = Math::Clamp01((1 - kHudHeight - viewportY) / kVanishing);
    const float unspent = boss.WillDie() ? Math::Clamp01(boss.LastHealth / kNearlyEmpty) : 1;
    return std::min(clearOfHud, unspent);
}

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
    m_drawnCount = 0;
    if (!m_instancingSupported || !m_mainCamera)
        return;

    const Quat rotation = Math::LookRotation(m_mainCamera->Owner().Forward());
    const Mat4 ordinary = Math::Compose(Vec3(0), rotation, m_scale);
    const Vec3 bossLift = rotation * Math::kUp * m_bossLift;
    for (const auto& [bearer, isBoss] : m_bars) {
        if (m_drawnCount == kMaxBars)
            break;
        ZombieInfo& zombie = *bearer;
        zombie.LastHealth = Math::SmoothDamp(zombie.LastHealth, Math::Clamp01(zombie.GetHealthPercent()),
                                             zombie.HealthVelocity, kSmoothSeconds, Time::Delta());
        const Vec3 position = zombie.GetHealthBarPosition() + (isBoss ? bossLift : Vec3(0));
        const float size = isBoss ? SizeOfBossBar(zombie, m_mainCamera->WorldToViewportPoint(position).y) : 1;
        if (size < kSmallest)
            continue;
        Mat4& matrix = m_healthBarMatrices[m_drawnCount];
        matrix = isBoss ? Math::Compose(Vec3(0), rotation, m_bossScale * size) : ordinary;
        matrix[3] = Vec4(position, 1);
        m_healthProgress[m_drawnCount++] = zombie.LastHealth;
    }
    if (m_drawnCount == 0)
        return;
    Rendering::DrawInstanced(*m_mesh, *m_healthBarMaterial, std::span(m_healthBarMatrices).first(m_drawnCount), m_layer,
                             {kProgress, DrawnProgress()});
}
