#pragma once

#include "engine/scene/component.h"

class RectTransform;

namespace Dasko::Sdk::Ads {

/// Goes on a screen canvas, and keeps its child "SafeArea" clear of the notch and of the banner.
class BannerSafeAreaHelper : public Component {
public:
    /// Screen pixels.
    static Rect GetBannerAdjustedSafeArea();

private:
    void OnCreate() override;
    void OnUpdate() override;

    Ref<RectTransform> m_safeAreaTransform;
    Rect m_lastBannerAdjustedSafeArea{};
};

} // namespace Dasko::Sdk::Ads
