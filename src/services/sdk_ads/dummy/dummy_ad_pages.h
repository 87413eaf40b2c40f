#pragma once

#include <optional>

#include "engine/assets/asset.h"
#include "engine/platform/screen.h"
#include "engine/scene/authored_event.h"
#include "engine/scene/component.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::Ads::Dummy {

inline constexpr const char* kRewardedPage = "DaskoDummyAds/RewardedAd";
inline constexpr const char* kInterstitialPage = "DaskoDummyAds/InterstitialAd";
inline constexpr const char* kBannerStrip = "DaskoDummyAds/BannerAd";

/// Puts one of the three on the screen, where it outlasts any scene.
template <class Page>
Ref<Page> CreatePage(std::string_view templateName) {
    const Ref<Object> page = Instantiate(Assets::Template(templateName));
    page->KeepAcrossScenes();
    return page->GetComponent<Page>();
}

/// A piece of the dummy ads' interface, which finds its elements by name.
class DummyAdDocument : public Component {
protected:
    /// Throws when the template lacks it.
    Object& Element(std::string_view name) const;
    void SetText(std::string_view element, std::string text) const;
    void OnClicked(std::string_view button, Delegate<> listener) const;
};

/// The page that is shown in place of a full-screen ad. It destroys itself after raising either event.
class DummyFullScreenAd : public DummyAdDocument {
public:
    /// For testers: the ad's placement and unit, and a button that makes it fail.
    static inline bool AreDetailsShown = false;

    Event<> Closed;
    Event<> FailedToShow;

    const IAdInfo& AdInfo() const { return m_adInfo; }
    void SetAdInfo(IAdInfo info);
    /// Set before `Closed` when a reward was taken.
    const std::optional<IAdReward>& Reward() const { return m_reward; }

protected:
    void OnCreate() override;
    void End(const Event<>& outcome);

    std::optional<IAdReward> m_reward;

private:
    void OnStart() override;

    IAdInfo m_adInfo;
};

class DummyInterstitialAd final : public DummyFullScreenAd {};

/// Its reward can be taken once the pretended video has played.
class DummyRewardedAd final : public DummyFullScreenAd {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Routine PlayVideo();
    void GrantReward();

    float m_videoSeconds = 3; ///< Real time.
    AuthoredEvent m_onVideoEnded;
};

/// The strip that is shown in place of a banner.
class DummyBannerAd final : public DummyAdDocument {
public:
    Event<> BannerClicked;

    /// Throws `std::out_of_range` for a position that is neither edge.
    void SetBannerStyle(const IReadOnlyBannerStyle& style);
    void SetVisible(bool visible);
    /// All zero while it is not visible.
    PixelRect GetAdRect() const;

private:
    void OnCreate() override;
    void OnUpdate() override;

    IReadOnlyBannerStyle m_currentBannerStyle;
    glm::ivec2 m_styledScreenSize{0};
};

} // namespace Dasko::Sdk::Ads::Dummy
