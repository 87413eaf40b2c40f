/*
 * Marks a merchant as the origin of an offer screen before the ordinary merchant handling runs.
 * The table ties a product identifier to the static origin field of its screen.
 */
#include "economy/products/iap_merchant_trigger.h"

#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "screens/shop/pack_offers.h"

REGISTER_COMPONENT(IAPMerchantTrigger);

namespace {

const std::pair<std::string_view, EFullscreenOrigin*> kOrigins[] = {
    {Products::kVipSubscription, &UnlockVipButton::FullscreenOrigin},
    {Products::kStarterPack, &StarterPackPopup::FullscreenOrigin},
    {Products::kPremiumPack, &PremiumPackScreen::FullscreenOrigin},
    {Products::kProPack, &ProPackScreen::FullscreenOrigin},
};

} // namespace

void IAPMerchantTrigger::Describe(Fields& fields) {
    MerchantTrigger::Describe(fields);
    fields.Required("m_productId", m_productId);
}

void IAPMerchantTrigger::OnPlayerEnter() {
    for (const auto& [productId, origin] : kOrigins) {
        // Compares the text. A product outside the table changes no origin.
        if (productId == m_productId)
            *origin = EFullscreenOrigin::MERCHANT;
    }
    // Called after the origin is written, so whatever the base class opens can already read it.
    MerchantTrigger::OnPlayerEnter();
}
