/*
 * Runs a blast that spreads from this object over one second and strikes the zombies it reaches.
 * Starting it sets a timer and forgets earlier victims; the physics steps then widen the sphere,
 * collect colliders and strike the zombies not yet on the list. With the timer run out, the steps
 * do nothing.
 */
#include "combat/player/kill_zone.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(KillZone);

namespace {

constexpr float kGrowthSeconds = 1;
constexpr float kArenaRadius = 200;
constexpr float kCentreHeight = 0.01f;
constexpr float kBossDamageShare = 0.5f;
constexpr float kOutwardThrow = 3; ///< Times that of an ordinary blast.

bool IsBonusLevel() {
    return Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus();
}

} // namespace

void KillZone::Describe(Fields& fields) {
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
}

// Calling this during a blast starts it over, and zombies already struck can be struck again.
void KillZone::StartExplosion() {
    m_explosionTimer = kGrowthSeconds;
    m_explosionRadius = 0;
    m_hitDuringExplosion.clear();
}

float KillZone::GetTargetExplosionRadius() const {
    return IsBonusLevel() ? kArenaRadius : Shortcuts::GameParameters().ReviveExplosionRange.Value();
}

void KillZone::OnPhysicsStep() {
    if (m_explosionTimer <= 0)
        return;
    m_explosionTimer -= Time::Delta();
    const float target = GetTargetExplosionRadius();
    // A target of 10 with steps of 0.02 seconds adds 0.2 per step. The last step takes the target
    // itself, so rounding cannot leave the blast short.
    m_explosionRadius = m_explosionTimer <= 0 ? target : m_explosionRadius + target * Time::Delta() / kGrowthSeconds;

    const Vec3 centre = Math::WithY(Position(), kCentreHeight);
    const int count = Physics::OverlapSphere(centre, m_explosionRadius, m_explosionColliders, m_zombieLayerMask);
    const Ref<CrowdController> crowd = Shortcuts::Get<CrowdController>();
    for (const Ref<Collider>& collider : std::span(m_explosionColliders).first(count)) {
        const ZombiePtr zombie = crowd->Find(*collider);
        // The sphere still covers earlier victims as it grows, and a zombie may have several
        // colliders; the list limits it to one strike.
        if (!zombie || std::ranges::count(m_hitDuringExplosion, zombie) > 0)
            continue;
        m_hitDuringExplosion.push_back(zombie);
        Strike(*zombie, centre);
    }
}

void KillZone::Strike(ZombieInfo& zombie, Vec3 centre) {
    // A boss with a maximum of 1000 takes 500 here, but on a bonus level it is dealt the same
    // damage as the others.
    const bool resists = zombie.IsBossZombieType() && !IsBonusLevel();
    // Far more than its health, since all damage is reduced while bots are about.
    zombie.ShotLaunched(resists ? zombie.MaxHealth * kBossDamageShare : std::numeric_limits<float>::max());
    zombie.Hit(this);
    // A boss that survives its share gets no ragdoll and is not thrown.
    if (zombie.WillDie())
        Ragdoll::Spawn(zombie)->ThrowFromBlast(centre, kOutwardThrow);
}
