#include "world/defences/turret_switches.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret_stats.h"

REGISTER_COMPONENT(SwitchableTurret);
REGISTER_COMPONENT(TurretEnablerPolytry);

void SwitchableTurret::Describe(Fields& fields) {
    fields.Required("m_defaultTurretType", m_defaultTurretType);
    fields.Required("m_newTurretType", m_newTurretType);
    fields.Optional("m_DefaultSection", m_DefaultSection);
    fields.Optional("m_newSection", m_newSection);
}

void SwitchableTurret::OnStart() {
    GameParametersParser::FollowTurretValues({this, &SwitchableTurret::CheckSwitching});
}

void SwitchableTurret::CheckSwitching() {
    if (!Shortcuts::GameParameters().TurretsExtension.Value())
        return;
    if (m_newTurretType == TurretType::None)
        m_DefaultSection->SetActive(false);
    else if (TurretStats::IsTurretEnabled(m_newTurretType))
        SwitchTurret();
}

void SwitchableTurret::SwitchTurret() {
    if (m_defaultTurretType != TurretType::None)
        m_DefaultSection->SetActive(false);
    m_newSection->SetActive(true);
}

void TurretEnablerPolytry::Describe(Fields& fields) {
    fields.Required("m_nPCShooterHolder", m_nPCShooterHolder);
    fields.Required("m_turretHolder", m_turretHolder);
    fields.Required("m_resourceImage", m_resourceImage);
    fields.Required("m_turretIconSprite", m_turretIconSprite);
}

void TurretEnablerPolytry::OnStart() {
    GameParametersParser::FollowTurretValues({this, &TurretEnablerPolytry::SetUpTurret});
}

void TurretEnablerPolytry::SetUpTurret() {
    if (!TurretStats::IsTurretEnabled(TurretType::Bullet))
        return;
    m_resourceImage->SetSprite(m_turretIconSprite);
    m_nPCShooterHolder->SetActive(false);
    m_turretHolder->SetActive(true);
}
