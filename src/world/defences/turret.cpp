#include "world/defences/turret.h"

#include "combat/player/is_player.h"
#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret_holder.h"
#include "world/defences/turret_stats.h"

REGISTER_COMPONENT(Turret);

void Turret::Setup(int level, const Quat& restRotation) {
    Defender::Setup(level, restRotation);
    m_turretRangeImage->SetLocalScale(TurretStats::Of(m_turretType).Range(level));
}

void Turret::RefreshGunStats() {
    m_currentWeapon->ApplyLevelStats();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const bool isBullet = m_turretType == TurretType::Bullet;
    m_fireDamage = FormulaOf(isBullet ? parameters.BulletTurretDamageFormula : parameters.LaserTurretDamageFormula)
                       .Set("level", Shortcuts::LevelManager().CurrentLevelIndex())
                       .EvaluateFloat();
    m_fireRate = FormulaOf(isBullet ? parameters.BulletTurretFireRateFormula : parameters.LaserTurretFireRateFormula)
                     .Set("level", m_level)
                     .EvaluateFloat();
    m_fireRangeFactor = TurretStats::Of(m_turretType).Range(TurretHolder::LevelAbove(*this));
    m_canFire = true;
}

bool Turret::Shoot() {
    if (ShootNearest(m_fireRangeFactor, m_minimumShootRange))
        return true;
    m_currentWeapon->StopAttacking();
    return false;
}

void Turret::StopFire() {
    m_currentWeapon->StopAttacking();
    m_canFire = false;
}

float Turret::Reach() const {
    return m_currentWeapon->ShootRange * std::sqrt(std::max(m_fireRangeFactor, 0.0f));
}

Ref<Animator> Turret::GetAnimator() const {
    throw std::logic_error("A turret has no animator for its weapon to drive");
}

void Turret::Describe(Fields& fields) {
    Defender::Describe(fields);
    fields.Required("m_levelCanvas", m_levelCanvas);
    fields.Required("m_turretRangeImage", m_turretRangeImage);
    fields.Required("m_turretVisual", m_turretVisual);
    fields.Required("m_turretType", m_turretType);
    fields.Required("m_currentWeapon", m_currentWeapon);
    fields.Optional("m_minimumShootRange", m_minimumShootRange);
}

void Turret::OnStart() {
    GameParametersParser::FollowTurretValues({this, &Turret::RefreshGunStats});
    m_currentWeapon->Setup(this, this);
}

void Turret::OnUpdate() {
    if (Shortcuts::Get<PauseManager>()->IsPaused())
        return;
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME) {
        StopFire();
        RestRotate();
    } else if (m_canFire) {
        Fight();
    } else {
        m_currentWeapon->StopAttacking();
    }
}

void Turret::ShowDetails(const Collider& visitor, bool show) {
    if (!IsPlayer(visitor))
        return;
    m_levelCanvas->SetActive(show);
    m_turretRangeImage->SetActive(show);
}
