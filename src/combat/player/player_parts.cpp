// What the player leaves to his two parts.

#include "combat/player/player_controller.h"
#include "combat/player/player_powerups.h"
#include "combat/player/player_travel.h"

const Ref<Powerup>& PlayerController::CurrentPowerup() const {
    return m_powerups->CurrentPowerup();
}

bool PlayerController::IsPowerupSelected() const {
    return m_powerups->IsPowerupSelected();
}

void PlayerController::OnPowerupSelect(const Ref<Powerup>& powerup) {
    m_powerups->OnPowerupSelect(powerup);
}

void PlayerController::UsePowerup() {
    m_powerups->UsePowerup();
}

void PlayerController::UsePanicAirStrike() {
    m_powerups->UsePanicAirStrike();
}

void PlayerController::PassivePowerupHandler() {
    m_powerups->PassivePowerupHandler();
}

void PlayerController::DisablePassivePowerup() {
    m_powerups->DisablePassivePowerup();
}

bool PlayerController::IsShielded() const {
    return m_powerups->IsShielded();
}

void PlayerController::ApplyShield() {
    m_powerups->ApplyShield();
}

void PlayerController::DestroyShield() {
    m_powerups->DestroyShield();
}

void PlayerController::StartFuryMode() {
    m_powerups->StartFuryMode();
}

void PlayerController::FinishFuryMode() {
    m_powerups->FinishFuryMode();
}

bool PlayerController::IsTankEquipped() const {
    return m_powerups->IsTankEquipped();
}

Ref<Animator> PlayerController::TankAnimator() const {
    return m_powerups->TankAnimator();
}

void PlayerController::EquipTank(bool showHealthBar) {
    m_powerups->EquipTank(showHealthBar);
}

void PlayerController::UseTankPowerUp() {
    m_powerups->UseTankPowerUp();
}

void PlayerController::DisableTank() {
    m_powerups->DisableTank();
}

void PlayerController::EndTankPowerUp() {
    m_powerups->EndTankPowerUp();
}

bool PlayerController::IsTravelling() const {
    return m_travel->IsTravelling();
}

void PlayerController::StartExitWorldAnimation() {
    m_travel->StartExitWorldAnimation();
}

void PlayerController::GoToNextWorldFromWorldRecapScreen() {
    m_travel->GoToNextWorldFromWorldRecapScreen();
}

void PlayerController::OnHelicopterAttached() {
    m_travel->OnHelicopterAttached();
}

void PlayerController::OnHelicopterDeparted() {
    m_travel->OnHelicopterDeparted();
}

void PlayerController::OnHelicopterDetached() {
    m_travel->OnHelicopterDetached();
}
