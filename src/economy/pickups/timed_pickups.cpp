/*
 * Runs the pickups that lie in the level until the living player touches them or their time runs
 * out. TimedPickup keeps the deadline and handles the touch, and leaves the effect and the way of
 * disappearing to Apply and Remove in its subclasses. Both endings go through Remove, which gives
 * the object back to its pool unless it is a dynamite pickup marked m_preventRecycle.
 */
#include "economy/pickups/timed_pickups.h"

#include "combat/bots/bot_controller.h"
#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_enums.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "world/game_logic.h"

REGISTER_COMPONENT(HealthPickup);
REGISTER_COMPONENT(DynamitePickup);

namespace {

constexpr float kLifetime = 60;

} // namespace

void TimedPickup::Describe(Fields& fields) {
    fields.Optional("m_collectSound", m_collectSound);
}

void TimedPickup::OnEnable() {
    // Set on enabling and not on creation, so a pickup that is reused from the pool gets a full
    // minute again.
    m_despawnTime = Time::Now() + kLifetime;
}

void TimedPickup::OnUpdate() {
    // A pickup that does not expire ignores the deadline but can still be collected.
    if (Time::Now() > m_despawnTime && Expires())
        Remove();
}

void TimedPickup::OnTriggerEnter(Collider& other) {
    if (!IsPlayer(other))
        return;
    PlayerController& player = *Shortcuts::Get<PlayerController>();
    // A dead player leaves the pickup lying, with no sound and no effect.
    if (player.IsDead())
        return;
    Audio::Play(m_collectSound);
    Apply(player);
    // Comes last because it destroys this object or hands it back to the pool.
    Remove();
}

void HealthPickup::Apply(PlayerController& player) {
    player.HealFactor(HEAL_PERCENT);
    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots)
        bot->HealFactor(HEAL_PERCENT);
}

void HealthPickup::Remove() {
    MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->HealthPickup, this);
}

void DynamitePickup::Describe(Fields& fields) {
    TimedPickup::Describe(fields);
    fields.Optional("m_preventRecycle", m_preventRecycle);
}

void DynamitePickup::Apply(PlayerController& player) {
    player.RequestSwitch(WeaponType::DYNAMITE);
}

void DynamitePickup::Remove() {
    if (m_preventRecycle)
        Owner().Destroy();
    else
        MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->DynamitePickup, this);
}
