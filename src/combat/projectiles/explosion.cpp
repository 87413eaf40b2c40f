/*
 * Works out a blast on the spot, with no object of its own in the scene. `HitZombies` gathers the
 * zombies through `ForEachZombie` and passes each to `HitZombie`, which a caller may also use
 * alone. `Show` and `Rumble` only add the effect, the pulse and the shake, and do not depend on
 * the damage.
 */
#include "combat/projectiles/explosion.h"

#include "combat/effects/return_to_pool.h"
#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/platform/haptics.h"
#include "world/game_logic.h"

namespace {

constexpr float kCentreHeight = 0.01f;
constexpr std::size_t kMostVictims = 50;
constexpr float kEffectRadius = 2.7f; ///< Of a blast effect at its authored scale.
constexpr float kShakeReach = 11;

} // namespace

Explosion::Explosion(Vec3 position, float radius, LayerMask zombieLayers)
    : source(position), centre(Math::WithY(position, kCentreHeight)), radius(radius), zombieLayers(zombieLayers) {}

void Explosion::ForEachZombie(const std::function<void(ZombieInfo&)>& visit) const {
    std::array<Ref<Collider>, kMostVictims> colliders;
    const int count = Physics::OverlapSphere(centre, radius, colliders, zombieLayers);
    for (const Ref<Collider>& collider : std::span(colliders).first(count)) {
        if (const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*collider); zombie && !zombie->IsDead())
            visit(*zombie);
    }
}

void Explosion::HitZombies(const Ref<IZombieKiller>& owner, float damage, float knockbackForce) const {
    ForEachZombie([&](ZombieInfo& zombie) { HitZombie(zombie, owner, damage, knockbackForce); });
}

void Explosion::HitZombie(ZombieInfo& zombie, const Ref<IZombieKiller>& owner, float damage,
                          float knockbackForce) const {
    // The order matters: `ShotLaunched` announces the damage, `WillDie` is asked next, and the
    // dynamite mark is set before `Hit` runs.
    zombie.ShotLaunched(damage);
    if (isDynamite && zombie.WillDie()) {
        zombie.KilledByDynamite = true;
        ++Shortcuts::SaveData().AllWeaponData[WeaponType::DYNAMITE].KillCount;
    }
    zombie.Hit(owner);
    // Asked only after `Hit`, which may have killed it. The dead are thrown by a ragdoll, and
    // survivors are moved only if there is a knockback force.
    if (zombie.IsDead())
        Ragdoll::Spawn(zombie)->ThrowFromBlast(centre);
    else if (knockbackForce > 0)
        zombie.AddKnockbackForce(HMathUtils::FastNormalized(centre - zombie.Position()), knockbackForce);
}

void Explosion::Show(const Ref<Object>& effectTemplate, float effectRadius) const {
    // An effect radius of 5.4 gives a factor of 2, as the authored effect spans 2.7.
    ShowScaled(effectTemplate, effectRadius / kEffectRadius);
}

void Explosion::ShowScaled(const Ref<Object>& effectTemplate, float factor) const {
    // Scales from the template, not from the pooled instance, whose scale may be left over from an
    // earlier blast.
    PlayPooledEffect(effectTemplate, centre)->Owner().SetLocalScale(effectTemplate->LocalScale() * factor);
}

void Explosion::Rumble(const Ref<CameraShakeProfile>& profile) const {
    Haptics::Play(HapticPreset::Selection);
    const Ref<GameLogic> game = Shortcuts::Get<GameLogic>();
    // Measured from `source`, so the height of the blast counts too. The trauma is 1 right at it,
    // 0.5 at a distance of 5.5 and 0 at 11.
    if (profile && game && game->Player())
        profile->AddTrauma(1 - glm::distance(game->Player()->GetPosition(), source) / kShakeReach);
}
