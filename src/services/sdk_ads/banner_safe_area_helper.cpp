/*
 * Computes the part of the screen that neither the device nor the banner covers, and fits the
 * "SafeArea" child to it. The area is polled each frame, and the anchors are touched only when it
 * changes.
 */
#include "services/sdk_ads/banner_safe_area_helper.h"

#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "services/analytics/dasko_tolva.h"
#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk::Ads {

REGISTER_COMPONENT(BannerSafeAreaHelper);

Rect BannerSafeAreaHelper::GetBannerAdjustedSafeArea() {
    const PixelRect safe = Screen::SafeArea();
    Rect area{Vec2(safe.x, safe.y), Vec2(safe.x + safe.width, safe.y + safe.height)};
    if (!DaskoTolva::Bridge().IsInitialized() || !DaskoTolva::Ads())
        return area;
    IBannerAds& banner = DaskoTolva::Ads()->Banner();
    const PixelRect ad = banner.GetAdRect();
    if (ad == PixelRect())
        return area;
    // Coordinates grow upwards, so a bottom banner raises the lower edge: one at y 0 with height
    // 150 gives min.y 150. Taking max and min also copes with a rectangle of negative height.
    if (banner.AdStyle().Position() == BannerPosition::Bottom)
        area.min.y = static_cast<float>(std::max(ad.y, ad.y + ad.height));
    else
        area.max.y = static_cast<float>(std::min(ad.y, ad.y + ad.height));
    return area;
}

void BannerSafeAreaHelper::OnCreate() {
    if (const Ref<Object> child = Owner().Find("SafeArea"))
        m_safeAreaTransform = child->GetComponent<RectTransform>();
}

void BannerSafeAreaHelper::OnUpdate() {
    const Rect area = GetBannerAdjustedSafeArea();
    if (std::exchange(m_lastBannerAdjustedSafeArea, area) == area || !m_safeAreaTransform)
        return;
    const Vec2 screen = Screen::Size();
    // Anchors are fractions of the screen: 150 of 2400 pixels is 0.0625.
    m_safeAreaTransform->SetAnchors(area.min / screen, area.max / screen);
}

} // namespace Dasko::Sdk::Ads
