#include "economy/offers/adaptive_rv_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(AdaptiveRVManager);

void AdaptiveRVManager::Describe(Fields& fields) {
    fields.Required("m_powerupRewardTexture", m_powerupRewardTexture);
    fields.Required("m_wofRewardTexture", m_wofRewardTexture);
    fields.Required("m_arenaRewardTexture", m_arenaRewardTexture);
}

void AdaptiveRVManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}
