#include "screens/hud/trap_cooldown_ui.h"

#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/traps/trap.h"

REGISTER_COMPONENT(TrapCooldownUI);

void TrapCooldownUI::Describe(Fields& fields) {
    fields.Required("m_attachedTrap", m_attachedTrap);
    fields.Required("m_cooldownImage", m_cooldownImage);
}

void TrapCooldownUI::OnCreate() {
    m_attachedTrap->OnStateChanged.Add(this, &TrapCooldownUI::Refresh);
    Refresh();
}

void TrapCooldownUI::Refresh() {
    const bool isCoolingDown = m_attachedTrap->State == Trap::TrapState::COOLING_DOWN;
    m_cooldownImage->SetFillAmount(isCoolingDown ? 1 - m_attachedTrap->GetCooldownRatio() : 0);
    Owner().SetActive(isCoolingDown);
}
