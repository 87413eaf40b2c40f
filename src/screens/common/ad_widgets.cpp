#include "screens/common/ad_widgets.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "services/ads/ad_manager.h"
#include "services/ads/banner_manager.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(NoAdsButton);
REGISTER_COMPONENT(DisableIfNoAdsAndPayToPlay);
REGISTER_COMPONENT(DisableNoAdsObject);
REGISTER_COMPONENT(NoAdsEnergyLifeTextChanger);
REGISTER_COMPONENT(NoBannerInUI);

namespace {

bool HasInterstitials() {
    return Shortcuts::GameParameters().EnableInterstitial;
}

} // namespace

void NoAdsButton::OnStart() {
    if (Shortcuts::Get<ProductHoldings>()->HoldsNoAds())
        OnNoAdsAcquired();
}

void NoAdsButton::OnNoAdsAcquired() {
    if (const Ref<AdManager> ads = Shortcuts::Get<AdManager>()) {
        ads->HideBanner();
        ads->DestroyBanner();
    }
}

void DisableIfNoAdsAndPayToPlay::Describe(Fields& fields) {
    fields.Optional("m_inverse", m_inverse);
    fields.Optional("m_payToPlay", m_payToPlay);
}

void DisableIfNoAdsAndPayToPlay::OnStart() {
    Owner().SetActive((HasInterstitials() && m_payToPlay) == m_inverse);
}

void DisableNoAdsObject::Describe(Fields& fields) {
    fields.Optional("m_inverse", m_inverse);
}

void DisableNoAdsObject::OnStart() {
    Owner().SetActive(HasInterstitials() != m_inverse);
}

void NoAdsEnergyLifeTextChanger::Describe(Fields& fields) {
    fields.Required("m_noAdsKey", m_noAdsKey);
    fields.Required("m_noAdsAndEnergyKey", m_noAdsAndEnergyKey);
    fields.Required("m_noAdsAndHeartKey", m_noAdsAndHeartKey);
    fields.Required("m_energyKey", m_energyKey);
    fields.Required("m_heartKey", m_heartKey);
    fields.Optional("m_enableLifeSystem", m_enableLifeSystem);
    fields.Optional("m_payToPlay", m_payToPlay);
}

const std::string& NoAdsEnergyLifeTextChanger::Key() const {
    if (!HasInterstitials())
        return m_enableLifeSystem ? m_heartKey : m_energyKey;
    if (!m_payToPlay)
        return m_noAdsKey;
    return m_enableLifeSystem ? m_noAdsAndHeartKey : m_noAdsAndEnergyKey;
}

void NoAdsEnergyLifeTextChanger::OnStart() {
    GetComponent<TranslateTMP>()->SetKey(Key());
}

void NoBannerInUI::OnShow() {
    // A view that is opened again while it closes has never been hidden.
    if (!std::exchange(m_preventsBanner, true))
        Shortcuts::Get<BannerManager>()->AddPreventBanner(this);
}

void NoBannerInUI::OnHidden() {
    const Ref<BannerManager> banners = Shortcuts::Get<BannerManager>();
    if (std::exchange(m_preventsBanner, false) && banners)
        banners->RemovePreventBanner(this);
}
