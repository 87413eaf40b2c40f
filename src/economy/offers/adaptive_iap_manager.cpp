#include "economy/offers/adaptive_iap_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(AdaptiveIAPManager);

void AdaptiveIAPManager::Describe(Fields& fields) {
    fields.Required("NoAdsRewardTexture", NoAdsRewardTexture);
    fields.Required("P2BotRewardTexture", P2BotRewardTexture);
}

void AdaptiveIAPManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}
