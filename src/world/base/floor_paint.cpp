/*
 * Fades a floor mark towards the floor's own colour when a level starts and back in the lobby,
 * through the alpha of one shader colour.
 */
#include "world/base/floor_paint.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/render/renderer.h"
#include "world/base/room.h"
#include "world/base/section.h"

REGISTER_COMPONENT(FloorPaint);

namespace {

constexpr float kPaledInFight = 0.94f;
constexpr float kPalingSeconds = 0.6f;

} // namespace

void FloorPaint::OnStart() {
    m_paint = GetComponent<Renderer>();
    // Sampled once, so a later change of the floor's colour does not reach the mark.
    m_floor =
        GetComponentInParent<Section>()->GetComponentInChildren<Room>()->GetComponentInChildren<Renderer>()->GetColor();
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, [this] { Pale(kPaledInFight); }});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, [this] { Pale(0); }});
}

// Starts from the share reached so far, so a state change within the 0.6 seconds turns the fade
// round without a jump.
void FloorPaint::Pale(float share) {
    m_paling.Kill();
    m_paling = Tween::Value(this, m_paled, share, kPalingSeconds, [this](float paled) {
        static const ShaderProperty kRecolor("_Recolor");
        m_paled = paled;
        m_paint->Values().SetColor(kRecolor, m_floor.WithAlpha(paled));
    });
}
