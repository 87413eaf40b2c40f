#include "world/defences/turret_switches.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/defences/game_parameters_parser.h"

REGISTER_COMPONENT(SwitchableTurret);
REGISTER_COMPONENT(TurretEnablerPolytry);

void SwitchableTurret::Describe(Fields& fields) {
    fields.Required("m_defaultTurretType", m_defaultTurretType);
    fields.Required("m_newTurretType", m_newTurretType);
    fields.Optional("m_DefaultSection", m_DefaultSection);
    fields.Optional("m_newSection", m_newSection);
}

void SwitchableTurret::OnCreate() {
    GameParametersParser::OnTurretValueParsed.Add(this, &SwitchableTurret::CheckSwitching);
}

void SwitchableTurret::OnStart() {
    if (GameParametersParser::AreValuesParsed())
        CheckSwitching();
}

void SwitchableTurret::CheckSwitching() {
    if (!Shortcuts::GameParameters().TurretsExtension.Value())
        return;
    if (m_newTurretType == TurretType::None)
        m_DefaultSection->SetActive(false);
    else if (GameParametersParser::IsTurretEnabled(m_newTurretType))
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

void TurretEnablerPolytry::OnEnable() {
    GameParametersParser::OnTurretValueParsed.Add(this, &TurretEnablerPolytry::SetUpTurret);
}

void TurretEnablerPolytry::OnDisable() {
    GameParametersParser::OnTurretValueParsed.Remove(this, &TurretEnablerPolytry::SetUpTurret);
}

void TurretEnablerPolytry::OnStart() {
    if (GameParametersParser::AreValuesParsed())
        SetUpTurret();
}

void TurretEnablerPolytry::SetUpTurret() {
    if (!GameParametersParser::IsTurretEnabled(TurretType::Bullet))
        return;
    m_resourceImage->SetSprite(m_turretIconSprite);
    m_nPCShooterHolder->SetActive(false);
    m_turretHolder->SetActive(true);
}
