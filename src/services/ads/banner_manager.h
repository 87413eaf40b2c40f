#pragma once

#include "core/events/token_stack.h"
#include "engine/scene/component.h"

/// Takes the banner away while any screen needs its room, and brings it back after the last.
class BannerManager : public Component {
public:
    void AddPreventBanner(const Ref<Referable>& token) { m_preventBanner.AddToken(token); }
    void RemovePreventBanner(const Ref<Referable>& token) { m_preventBanner.RemoveToken(token); }
    bool IsBannerPrevented() const { return m_preventBanner.HasToken(); }

private:
    void OnCreate() override;
    void OnRefresh(bool preventBanners);

    TokenStack m_preventBanner;
};
