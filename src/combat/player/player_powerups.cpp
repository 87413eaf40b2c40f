#include "combat/player/player_powerups.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "engine/assets/fields.h"

void PlayerPowerups::Describe(Fields& fields) {
    fields.Optional("m_powerupRange", m_powerupRange);
}

void PlayerPowerups::OnPowerupSelect(const Ref<Powerup>& powerup) {
    m_currentPowerup = powerup;
    m_powerupSelected = true;
    m_powerupRange = powerup->PowerupRange;
}

void PlayerPowerups::ApplyShield() {
    m_isShielded = true;
    m_player.OnShieldChanged(true);
}

void PlayerPowerups::DestroyShield() {
    if (std::exchange(m_isShielded, false))
        m_player.OnShieldChanged(false);
}
