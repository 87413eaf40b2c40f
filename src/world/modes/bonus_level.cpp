#include "world/modes/bonus_level.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "world/level/zombie_spawner.h"
#include "world/worlds/base_dressing.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(BonusLevel);
REGISTER_COMPONENT(BonusLevelWaterLavaSwitch);

namespace {

constexpr int kLavaWorldIndex = 5;

} // namespace

void BonusLevel::Describe(Fields& fields) {
    fields.Required("m_spawnTransform", m_spawnTransform);
    fields.Required("m_zombieSpawners", m_zombieSpawners);
    fields.Required("m_endLevelExplosionFx", m_endLevelExplosionFx);
    fields.Required("m_groundRenderer", m_groundRenderer);
}

void BonusLevel::OnEnable() {
    const MainGround& ground = *Shortcuts::Get<MainGround>();
    m_groundRenderer->SetMaterial(ground.GroundMaterial());
    m_groundRenderer->SetColor(ground.GroundColor());
}

void BonusLevelWaterLavaSwitch::Describe(Fields& fields) {
    fields.Required("m_waterMaterial", m_waterMaterial);
    fields.Required("m_lavaMaterial", m_lavaMaterial);
}

void BonusLevelWaterLavaSwitch::OnCreate() {
    m_renderer = GetComponent<Renderer>();
}

void BonusLevelWaterLavaSwitch::OnEnable() {
    const bool isLava = Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() == kLavaWorldIndex;
    m_renderer->SetMaterial(isLava ? m_lavaMaterial : m_waterMaterial);
}
