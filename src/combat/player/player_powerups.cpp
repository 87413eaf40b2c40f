// The player's powerups and the tank.

#include "combat/player/player_controller.h"
#include "engine/base/time.h"

// TODO: nothing starts a shield, fury, the tank or a passive powerup yet, so ending them only restores the state.

void PlayerController::EndPowerups() {
    m_powerupSelected = false;
    if (m_isPowerupShieldActive)
        DestroyShield();
    if (m_isFuryPowerupActive)
        FinishFuryMode();
    if (m_isTankPowerupActive)
        DisableTank();
}

void PlayerController::PassivePowerupHandler() {}

void PlayerController::DestroyShield() {
    m_isPowerupShieldActive = false;
    if (std::exchange(m_isShielded, false))
        OnShieldChanged(false);
}

void PlayerController::CountDownFury() {
    if (!m_isFuryPowerupActive)
        return;
    m_furyPowerupTimer -= Time::Delta();
    if (m_furyPowerupTimer < 0)
        FinishFuryMode();
}

void PlayerController::FinishFuryMode() {
    m_isFuryPowerupActive = false;
    OnFuryEnded();
    UpdateMaxSpeed();
    RefreshGunStats();
}

void PlayerController::DisableTank() {
    if (!std::exchange(m_isTankEquipped, false))
        return;
    m_isTankPowerupActive = false;
    if (std::exchange(m_weaponSpawnedDuringTank, false))
        ArmWeapon();
    OnTankDisabled();
}
