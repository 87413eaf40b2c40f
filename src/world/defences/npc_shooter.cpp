#include "world/defences/npc_shooter.h"

#include "combat/weapons/weapon_base.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "engine/physics/physics.h"

REGISTER_COMPONENT(NPCShooter);

void NPCShooter::Setup(int level, const Quat& restRotation) {
    Defender::Setup(level, restRotation);
    m_levelText->SetText(std::to_string(level + 1));
    m_characterVisual->SetRotation(restRotation);
}

void NPCShooter::SpawnWeapon(WeaponType type) {
    m_currentWeapon = Instantiate(Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type), m_weaponTransform);
    m_currentWeapon->Setup(this, this);
}

void NPCShooter::RefreshGunStats() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_fireDamage = FormulaOf(parameters.NPCDamageFormula)
                       .Set("game_level", Shortcuts::LevelManager().CurrentLevelIndex())
                       .EvaluateFloat();
    m_fireRate = FormulaOf(parameters.NPCFireRateFormula).Set("level", m_level).EvaluateFloat();
}

bool NPCShooter::Shoot() {
    return ShootNearest(Shortcuts::GameParameters().NPCShootRangeFactor.Value(), 0);
}

bool NPCShooter::CanHit(const ZombieInfo& zombie) const {
    static const LayerMask walls = LayerMask::Named({"Obstacle"});
    // Only the rifle's bullets find their way past a wall.
    if (m_weaponType == WeaponType::RIFLE)
        return true;
    constexpr float kClearance = 0.3f;
    const Vec3 way = Math::Flat(zombie.Position() - Position());
    std::array<CastHit, 1> hit;
    return Physics::SphereCast(Position() + Math::kUp, kClearance, way, glm::length(way), hit, walls,
                               Triggers::Ignore) == 0;
}

void NPCShooter::Describe(Fields& fields) {
    Defender::Describe(fields);
    fields.Required("m_characterVisual", m_characterVisual);
    fields.Required("m_weaponTransform", m_weaponTransform);
    fields.Required("m_weaponType", m_weaponType);
    fields.Required("m_levelText", m_levelText);
    fields.Optional("m_portrait", m_portrait);
}

void NPCShooter::OnCreate() {
    Defender::OnCreate();
    m_animator = m_characterVisual->GetComponentInChildren<Animator>();
}

void NPCShooter::OnStart() {
    SpawnWeapon(m_weaponType);
    RefreshGunStats();
    GameParametersManager::OnEdited.Add(this, &NPCShooter::RefreshGunStats);
}

void NPCShooter::OnUpdate() {
    if (Shortcuts::Get<PauseManager>()->IsPaused())
        return;
    if (Shortcuts::GameStateManager().State() == EGameState::INGAME)
        Fight();
    else
        RestRotate();
}
