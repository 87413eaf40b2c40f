#include "world/defences/defender.h"

#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"

namespace {

constexpr float kRestSpeedShare = 0.2f;
constexpr float kAssumedHeightDifference = 0.1f;

} // namespace

void Defender::Setup(int level, const Quat& restRotation) {
    m_level = level;
    m_restRotation = restRotation;
}

void Defender::RestRotate() {
    TurnToward(m_restRotation, m_rotationSpeed * kRestSpeedShare);
}

void Defender::OnKillZombie(ZombieInfo& /*zombie*/) {
    ++Shortcuts::SaveData().NPCKillCount;
}

void Defender::Describe(Fields& fields) {
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
}

void Defender::OnCreate() {
    m_spawnPosition = Position();
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &Defender::OnGameStarts});
}

void Defender::Fight() {
    if (m_shootCooldown.Tick() && Shoot())
        m_shootCooldown.Restart(1 / (m_fireRate * m_currentWeapon->FireRateFactor()));

    if (m_currentInfo)
        TurnToward(Math::LookRotation(Math::Flat(m_currentInfo->Position() - Position())), m_rotationSpeed);
    else
        RestRotate();
}

bool Defender::ShootNearest(float rangeFactor, float minimumRange) {
    float best = m_currentWeapon->ShootRange * m_currentWeapon->ShootRange * rangeFactor;
    ZombiePtr nearest;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (zombie->WillDie() || zombie->NoTarget)
            continue;
        const float sqrDistance =
            Math::SqrLength(Math::WithY(zombie->Position() - m_spawnPosition, kAssumedHeightDifference));
        if (sqrDistance >= minimumRange * minimumRange && sqrDistance <= best && CanHit(*zombie)) {
            best = sqrDistance;
            nearest = zombie;
        }
    }
    if (!nearest)
        return false;
    m_currentInfo = nearest;
    m_currentWeapon->ShootNPC(nearest, m_fireDamage);
    return true;
}

void Defender::TurnToward(const Quat& rotation, float speed) {
    Visual().SetRotation(Math::Slerp(Visual().Rotation(), rotation, Time::Delta() * speed));
}
