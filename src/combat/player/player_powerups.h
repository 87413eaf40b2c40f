#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "engine/scene/component.h"

class Animator;
class PlayerController;
class Powerup;

/// The level's powerup, the shield, fury and the tank; a part of `PlayerController`.
// TODO: the shield cannot be seen, and no other powerup acts yet.
class PlayerPowerups : public Referable {
public:
    explicit PlayerPowerups(PlayerController& player) : m_player(player) {}
    void Describe(Fields& fields);
    void OnCreate() {}
    void Update() {}
    void OnDeath() {}
    void OnLobbyEnter() { m_powerupSelected = false; }

    float Range() const { return m_powerupRange; }
    const Ref<Powerup>& CurrentPowerup() const { return m_currentPowerup; }
    bool IsPowerupSelected() const { return m_powerupSelected; }
    void OnPowerupSelect(const Ref<Powerup>& powerup);
    void UsePowerup() {}
    void UsePanicAirStrike() {}
    void PassivePowerupHandler() {}
    void DisablePassivePowerup() {}

    bool IsShielded() const { return m_isShielded; }
    void ApplyShield();
    void DestroyShield();

    void StartFuryMode() {}
    void FinishFuryMode() {}
    void EndFury() {}

    bool IsTankEquipped() const { return false; }
    Ref<Animator> TankAnimator() const { return nullptr; }
    void EquipTank(bool /*showHealthBar*/) {}
    void UseTankPowerUp() {}
    void DisableTank() {}
    void EndTankPowerUp() {}
    void PostponeWeaponSetup() {}

private:
    PlayerController& m_player;
    float m_powerupRange = 0;
    Ref<Powerup> m_currentPowerup;
    bool m_powerupSelected = false;
    bool m_isShielded = false;
};
