/*
 * Holds the set of products that the player has, filled from the settings asset at start-up and
 * changed by SetHeld. Changes reach the callbacks registered for that product, and nothing here
 * writes them back to the asset.
 */
#include "economy/products/product_holdings.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_SETTINGS(ProductSettings, "products");

void ProductSettings::Describe(Fields& fields) {
    fields.Optional("HeldProducts", HeldProducts);
    fields.Optional("NoAdsProducts", NoAdsProducts);
}

void ProductHoldings::RunOnStart() {
    // Reads the ProductSettings singleton, which must therefore exist by now.
    Shortcuts::InitSingleton(CreateForRun<ProductHoldings>(*Shortcuts::Get<ProductSettings>()).Get());
}

ProductHoldings::ProductHoldings(const ProductSettings& settings)
    : m_held(settings.HeldProducts.begin(), settings.HeldProducts.end()), m_noAdsProducts(settings.NoAdsProducts) {}

bool ProductHoldings::HoldsNoAds() const {
    return std::ranges::any_of(m_noAdsProducts, [this](const std::string& productId) { return Holds(productId); });
}

void ProductHoldings::RegisterCallback(const std::string& productId, Delegate<bool> callback) {
    // Does not report the present state; a caller that needs it asks Holds.
    m_callbacks[productId].Add(std::move(callback));
}

void ProductHoldings::UnregisterCallback(const std::string& productId, const Delegate<bool>& callback) {
    m_callbacks[productId].Remove(callback);
}

void ProductHoldings::SetHeld(const std::string& productId, bool held) {
    // Insert and erase both tell whether the set really changed, so setting the same state twice
    // raises no second event. The set is updated first, so a callback that asks Holds gets the new
    // answer.
    const bool changed = held ? m_held.insert(productId).second : m_held.erase(productId) > 0;
    if (changed)
        m_callbacks[productId](held);
}
