/*
 * Counts the player's hits by room and reports them to analytics when a wave ends. A hit makes
 * `CheckZone` probe for rooms, and `CountHit` adds to the shared list `damageZones`, which
 * `WaveEnded` sums up. The list is not emptied between waves, so the counts run on through the
 * level.
 */
#include "combat/player/player_damage_handler.h"

#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/physics/physics.h"
#include "services/analytics/dasko_tolva.h"
#include "world/base/room.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(PlayerDamageHandler);

namespace {

// The ray starts 20 above and is 40 long, so it ends 20 below.
constexpr float kProbeHeight = 20;
constexpr std::size_t kMaxProbeHits = 32;

} // namespace

void PlayerDamageHandler::OnCreate() {
    LevelLogic::OnWaveEnded.Add(this, &PlayerDamageHandler::WaveEnded);
    // The player must exist by now; he registers himself in his own `OnCreate`.
    Shortcuts::Get<PlayerController>()->OnDamageTaken.Add(this, &PlayerDamageHandler::CheckZone);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &PlayerDamageHandler::OnLevelStart});
}

void PlayerDamageHandler::OnLevelStart(EGameState /*state*/, EGameState oldState) {
    // A revived player continues the same level, so his counts are kept.
    const bool isRevive = oldState == EGameState::GAMEOVER;
    if (!isRevive)
        damageZones.clear();
}

void PlayerDamageHandler::CheckZone() {
    Log::Info("Testing CheckZone");
    std::array<CastHit, kMaxProbeHits> hits;
    const int count = Physics::RaycastAll(Position() + Math::kUp * kProbeHeight, -Owner().Up(), 2 * kProbeHeight, hits);
    // Where rooms overlap, one hit counts for each of them.
    for (const CastHit& hit : std::span(hits).first(count)) {
        if (hit.collider->GetComponent<Room>())
            CountHit(hit.collider->Owner().Name());
    }
}

void PlayerDamageHandler::CountHit(const std::string& room) {
    Log::Info("Testing Room: {}", room);
    if (const auto zone = std::ranges::find(damageZones, room, &Zone::room); zone != damageZones.end()) {
        Log::Info("Testing add count second time: {}", room);
        ++zone->hits;
    } else {
        damageZones.push_back({room, 1});
        Log::Info("Testing add count first time: {}", room);
    }
}

void PlayerDamageHandler::WaveEnded(int wave) {
    // On a tie the room hit first wins. With Hall at 3 and Yard at 1, wave 2 of level 4 sends
    // `Damage:4:2:Yard:2`; without hits it ends in `0:0`.
    const auto leastHit = std::ranges::min_element(damageZones, {}, &Zone::hits);
    const std::string designEvent = fmt::format("Damage:{}:{}:{}:{}", Shortcuts::LevelManager().CurrentLevelIndex(),
                                                wave, damageZones.empty() ? "0" : leastHit->room, damageZones.size());
    DaskoTolva::Bridge().TrackDesignEvent(designEvent);
    Log::Info("Analytics {}", designEvent);
}
