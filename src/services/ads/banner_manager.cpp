#include "services/ads/banner_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/ads/ad_manager.h"

REGISTER_COMPONENT(BannerManager, -100);

void BannerManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_preventBanner.OnChanged.Add(this, &BannerManager::OnRefresh);
}

void BannerManager::OnRefresh(bool preventBanners) {
    AdManager& ads = *Shortcuts::Get<AdManager>();
    if (preventBanners) {
        ads.HideBanner();
        ads.DestroyBanner();
    } else {
        ads.LoadBanner();
        ads.ShowBanner();
    }
}
