#include "combat/effects/boss_vfx.h"

#include "core/levels/base_level.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_COMPONENT(BossVFX);

namespace {

constexpr float kFadeSeconds = 3;

} // namespace

void BossVFX::Describe(Fields& fields) {
    fields.Required("m_bossVFXTemplate", m_bossVFXTemplate);
}

void BossVFX::OnStart() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &BossVFX::OnEnterIngame});
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &BossVFX::Hide});
    if (const auto waves = Shortcuts::Get<InfiniteModeWaveLogic>())
        waves->OnWaveStart.Add(this, &BossVFX::OnWaveStart);
}

void BossVFX::OnEnterIngame() {
    const Ref<BaseLevel>& level = Shortcuts::LevelManager().CurrentLevel();
    if (!Shortcuts::Get<LevelLogic>()->IsInAlternateMode() && level && level->HasTag("boss"))
        Show();
}

void BossVFX::OnWaveStart() {
    if (Shortcuts::Get<InfiniteModeWaveLogic>()->IsBossWave())
        Show();
    else
        Hide();
}

void BossVFX::Show() {
    // A revive enters the level again, and one boss wave may follow another.
    if (m_instantiatedFX)
        return;
    m_instantiatedFX = Instantiate(m_bossVFXTemplate, Owner());
    m_instantiatedFX->Owner().SetLocalPosition(Vec3(0));
    m_instantiatedFX->Play();
}

void BossVFX::Hide() {
    if (const Ref<ParticleSystem> effect = std::exchange(m_instantiatedFX, nullptr)) {
        effect->Stop();
        effect->Owner().DestroyAfter(kFadeSeconds);
    }
}
