#pragma once

#include "core/save/game_enums.h"
#include "world/defences/defender_holder.h"
#include "world/defences/turret_type.h"

class Turret;

/// A built turret spot. It places the turret of its saved level, and its circle opens the panel that upgrades it.
class TurretHolder : public DefenderHolder {
public:
    /// The saved level of the spot that a turret, or its gun, stands on; 0 without one.
    static int LevelAbove(const Component& part);

    ::TurretType TurretType() const { return m_turretType; }
    ::WeaponType WeaponType() const { return m_weaponType; }
    int SavedLevel() const;

    void SpawnTurret();
    /// A spot with nothing left to sell has no circle.
    void SetUpTurret();
    /// Takes the coins; the caller has checked that they are there.
    virtual void UpgradeTurret(int price);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnGameStart(EGameState newState, EGameState oldState) override;
    void OnPlayerEnter() override;
    bool IsAtLastLevel() const;
    /// Sends "Turret_<what>:<type><detail>:<level index>".
    void Report(std::string_view what, std::string_view detail = {}) const;

    float m_turretRotationAngle = 0;
    ::TurretType m_turretType = ::TurretType::Bullet;
    ::WeaponType m_weaponType = ::WeaponType::BULLETTURRET;
    std::vector<Ref<Turret>> m_turretTemplates;

    Ref<Turret> m_currentTurret;
    std::optional<float> m_reopenTime; ///< Scaled seconds. Empty unless the panel is to come back after an upgrade.
};
