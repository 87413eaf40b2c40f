#pragma once

#include <any>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/math/color.h"

namespace Dasko::Sdk::MediationMax {

enum class AdFormat { Rewarded, Interstitial, Banner };
enum class AdLoadState { AdLoadNotAttempted, AdLoaded, FailedToLoad };
enum class BannerAnchor { TopCenter, BottomCenter };

/// What one network answered when it was asked for an ad.
struct NetworkResponse {
    AdLoadState LoadState = AdLoadState::AdLoadNotAttempted;
    std::optional<std::string> NetworkName;
    std::int64_t LatencyMs = 0;
    std::optional<std::string> Error;
};

/// The networks that were asked for one load, in order.
struct WaterfallInfo {
    std::string Name;
    std::string TestName;
    std::int64_t LatencyMs = 0;
    std::vector<std::optional<NetworkResponse>> NetworkResponses;
};

struct MediatedAd {
    static constexpr double kNoRevenueFigure = -1;

    std::string AdUnitId;
    std::string Placement;
    std::string NetworkName;
    double Revenue = kNoRevenueFigure; ///< US dollars.
    std::string RevenuePrecision;
    std::optional<WaterfallInfo> Waterfall;
};

struct MediationError {
    std::int64_t Code = 0;
    std::string Message;
    std::optional<WaterfallInfo> Waterfall;
};

struct MediatedReward {
    std::string Label;
    int Amount = 0;
};

/// In density-independent units, from the top left of the screen.
struct BannerLayout {
    float Left = 0;
    float Top = 0;
    float Width = 0;
    float Height = 0;
};

/// What is reported of one format. Each names the ad unit first. A banner has the first three and the last two.
struct MediationCallbacks {
    Event<const std::string&, const MediatedAd&> Loaded;
    Event<const std::string&, const MediationError&> LoadFailed;
    Event<const std::string&, const MediatedAd&> Clicked;
    Event<const std::string&, const MediatedAd&> Displayed;
    Event<const std::string&, const MediationError&, const MediatedAd&> DisplayFailed;
    Event<const std::string&, const MediatedAd&> RevenuePaid;
    Event<const std::string&, const MediatedReward&, const MediatedAd&> RewardReceived;
    Event<const std::string&, const MediatedAd&> Hidden;
    /// A tapped banner has opened a screen of its own, and closed it.
    Event<const std::string&, const MediatedAd&> ScreenPresented;
    Event<const std::string&, const MediatedAd&> ScreenDismissed;
};

/// All that the providers need of an ad mediation SDK. It is called, and calls back, on the main thread.
class IMediationSdk {
public:
    virtual ~IMediationSdk() = default;
    /// This platform's; it goes with the engine.
    static IMediationSdk& Instance();

    /// Follows `Initialize`, once.
    Event<> SdkInitialized;

    virtual MediationCallbacks& Callbacks(AdFormat format) = 0;

    virtual void SetHasUserConsent(bool hasConsent) = 0;
    virtual void SetExtraParameter(const std::string& key, const std::string& value) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void Initialize(const std::vector<std::string>& adUnitIds) = 0;

    virtual void SetUnitExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                                       const std::string& value) = 0;
    /// Hands an object of another SDK to the unit's networks.
    virtual void SetLocalExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                                        std::any value) = 0;

    /// For a full-screen format. Exactly one of `Loaded` and `LoadFailed` follows.
    virtual void LoadAd(AdFormat format, const std::string& adUnitId) = 0;
    virtual bool IsAdReady(AdFormat format, const std::string& adUnitId) const = 0;
    virtual void ShowAd(AdFormat format, const std::string& adUnitId, const std::string& placement,
                        const std::string& customData) = 0;

    /// Starts its load too. It is hidden until `ShowBanner`.
    virtual void CreateBanner(const std::string& adUnitId, BannerAnchor anchor) = 0;
    virtual void SetBannerBackgroundColor(const std::string& adUnitId, Color color) = 0;
    virtual void UpdateBannerPosition(const std::string& adUnitId, BannerAnchor anchor) = 0;
    virtual void SetBannerPlacement(const std::string& adUnitId, const std::string& placement) = 0;
    virtual void SetBannerCustomData(const std::string& adUnitId, const std::string& customData) = 0;
    virtual void ShowBanner(const std::string& adUnitId) = 0;
    virtual void HideBanner(const std::string& adUnitId) = 0;
    /// From then on the banner reports nothing, not even the end of its load.
    virtual void DestroyBanner(const std::string& adUnitId) = 0;
    virtual BannerLayout GetBannerLayout(const std::string& adUnitId) const = 0;
    /// Pixels to a density-independent unit.
    virtual float ScreenDensity() const = 0;
};

} // namespace Dasko::Sdk::MediationMax
