#include "world/worlds/inplace_fog.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"
#include "world/worlds/game_color_manager.h"
#include "world/worlds/world_theme.h"

REGISTER_COMPONENT(InplaceFog);

namespace {

constexpr float kBlendSeconds = 1;
const Vec2 kInfiniteModeDistances{InfiniteMode::FOG_START, InfiniteMode::FOG_END};

/// The fog's start and end, from the camera.
Vec2 Distances() {
    return {Environment::Current().fogStart, Environment::Current().fogEnd};
}

void SetDistances(Vec2 distances) {
    Environment::Current().fogStart = distances.x;
    Environment::Current().fogEnd = distances.y;
}

} // namespace

void InplaceFog::Describe(Fields& fields) {
    fields.Optional("m_start", m_start);
    fields.Optional("m_end", m_end);
    fields.Optional("m_bossColor", m_bossColor);
    fields.Optional("m_bossFogStart", m_bossFogStart);
    fields.Optional("m_bossFogEnd", m_bossFogEnd);
}

void InplaceFog::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &InplaceFog::OnIngameEnter});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &InplaceFog::ResetFog});
    if (const Ref<InfiniteModeWaveLogic> waves = Shortcuts::Get<InfiniteModeWaveLogic>())
        waves->OnWaveStart.Add(this, &InplaceFog::OnWaveStart);
}

void InplaceFog::OnStart() {
    m_camera = Camera::Main();
}

void InplaceFog::OnUpdate() {
    if (!m_lockFogCoordinates)
        SetDistances(DistancesInPlace());
}

Vec2 InplaceFog::DistancesInPlace() const {
    return Vec2(m_start, m_end) - (m_camera ? m_camera->Position().z : 0);
}

void InplaceFog::OnIngameEnter() {
    const Ref<BaseLevel>& level = Shortcuts::LevelManager().CurrentLevel();
    if (Shortcuts::Get<LevelLogic>()->IsInAlternateMode() || !level || !level->HasTag("boss"))
        return;
    m_lockFogCoordinates = true;
    BlendToBossFog();
}

void InplaceFog::ResetFog(EGameState /*newState*/, EGameState oldState) {
    // A wave's blend would go on to the fog of the run that is over.
    if (InfiniteMode::IsRunning())
        m_blend.Kill();
    if (!std::exchange(m_wasBossLevel, false))
        return;
    const float seconds = oldState == EGameState::GAMEOVER ? 0 : kBlendSeconds;
    const auto openUp = [this](float amount) {
        SetDistances(Math::Lerp(Vec2(m_bossFogStart, m_bossFogEnd), DistancesInPlace(), amount));
    };
    BlendColor(Shortcuts::Get<GameColorManager>()->FogColor(), seconds)
        .Join(Tween::Value(this, 0.0f, 1.0f, seconds, openUp))
        .OnComplete([this] { m_lockFogCoordinates = false; });
}

void InplaceFog::OnWaveStart(int /*wave*/) {
    if (Shortcuts::Get<InfiniteModeWaveLogic>()->IsBossWave()) {
        BlendToBossFog();
    } else if (std::exchange(m_wasBossLevel, false)) {
        Blend(Shortcuts::Get<InfiniteMode>()->ChosenTheme()->FogColor, kInfiniteModeDistances);
    }
}

void InplaceFog::BlendToBossFog() {
    m_wasBossLevel = true;
    Blend(m_bossColor, {m_bossFogStart, m_bossFogEnd});
}

void InplaceFog::Blend(Color color, Vec2 distances) {
    BlendColor(color, kBlendSeconds).Join(Tween::To(this, Distances, SetDistances, distances, kBlendSeconds));
}

Tween InplaceFog::BlendColor(Color color, float seconds) {
    m_blend.Kill();
    m_blend = Tween::Sequence(this).Append(Tween::Value(this, Environment::Current().fogColor, color, seconds,
                                                        [](Color now) { Environment::Current().fogColor = now; }));
    return m_blend;
}
