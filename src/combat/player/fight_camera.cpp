/*
 * Shifts the camera's target offset sideways toward the weighted centre of the zombies near the
 * player. During play, each update works out the wanted lean, eases the current one toward it and
 * passes it to the follower. Leaving the fight resets the lean.
 */
#include "combat/player/fight_camera.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/h_camera_follower.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(FightCamera);

namespace {

constexpr float kAwareness = 11; ///< Metres; who is farther off does not count, and who is near counts most.
constexpr float kBossWeight = 10;
constexpr float kCalm = 1; ///< The weight of nobody, which keeps a lone straggler from swinging the view about.
constexpr float kShare = 0.45f;
constexpr float kMaxLean = 2.2f;
constexpr float kSmoothSeconds = 0.7f;

} // namespace

void FightCamera::OnStart() {
    m_follower = GetComponent<HCameraFollower>();
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::INGAME, {this, &FightCamera::OnFightEnds});
}

void FightCamera::OnUpdate() {
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return;
    // The velocity is carried from frame to frame, which keeps the motion smooth when the wanted
    // lean jumps.
    m_lean = Math::SmoothDamp(m_lean, WantedLean(), m_leanVelocity, kSmoothSeconds, Time::Delta());
    m_follower->SetTargetOffset({m_lean, 0, 0});
}

void FightCamera::OnFightEnds() {
    // The velocity goes too, or the next fight would start with leftover motion.
    m_lean = m_leanVelocity = 0;
    m_follower->SetTargetOffset(Vec3(0));
}

// An ordinary zombie 5.5 metres to the right has a nearness of 0.5, which gives 0.45 * 2.75 / 1.5,
// a lean of about 0.83. A boss there weighs 5 and gives about 2.06. With nobody near, the sum is 0
// and so is the lean.
float FightCamera::WantedLean() {
    const Vec3 player = Shortcuts::Get<PlayerController>()->Position();
    float sum = 0;
    float weights = kCalm;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        const Vec3 offset = zombie->Position() - player;
        const float nearness = 1 - glm::length(offset) / kAwareness;
        if (nearness <= 0)
            continue;
        const float weight = nearness * (zombie->IsBossZombieType() ? kBossWeight : 1);
        sum += weight * offset.x;
        weights += weight;
    }
    return Math::Clamp(kShare * sum / weights, -kMaxLean, kMaxLean);
}
