/*
 * Counts how long the player has stood still while zombies attack with nothing in his reach, and
 * lets the narrator speak once that exceeds three seconds. It works only during normal levels,
 * until the tutorial's last tag is saved.
 */
#include "world/tutorial/out_of_reach_hint.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "screens/story/narrator_dialogue_screen.h"
#include "world/level/level_logic.h"
#include "world/tutorial/ftue_manager.h"

REGISTER_COMPONENT(OutOfReachHint);

namespace {

constexpr float kPatienceSeconds = 3;

/// They tear at a gate, and nothing is in his reach.
bool IsWatching(const PlayerController& player) {
    const auto attacks = [](const ZombiePtr& zombie) {
        return zombie->ZombieState() == ZombieInfo::EZombieState::ATTACK;
    };
    return !player.IsDead() && !player.CurrentInfo() &&
           std::ranges::any_of(Shortcuts::Get<CrowdController>()->Zombies(), attacks);
}

} // namespace

void OutOfReachHint::Describe(Fields& fields) {
    fields.Required("m_line", m_line);
}

void OutOfReachHint::OnUpdate() {
    const bool isLesson = Shortcuts::GameStateManager().State() == EGameState::INGAME &&
                          !Shortcuts::Get<LevelLogic>()->IsInAlternateMode() && !FTUEManager::IsCompleted();
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    // The zombies are searched only while the lesson applies.
    const bool isWatching = isLesson && IsWatching(player);
    // While he speaks, the player may walk.
    const bool waits = isWatching && (m_isSpeaking || player.GetCurrentSpeed() <= 0);
    // One frame that does not count sets the time back to zero, which also silences the narrator
    // in that same frame.
    m_secondsWatched = waits ? m_secondsWatched + Time::Delta() : 0;

    const bool speaks = m_secondsWatched > kPatienceSeconds;
    // Exchanging the flag makes Say and Hush run only when it changes, not on every frame.
    if (std::exchange(m_isSpeaking, speaks) != speaks)
        speaks ? m_line->Say() : m_line->Hush();
}
