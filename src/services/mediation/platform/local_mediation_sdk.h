#pragma once

#include <map>
#include <set>

#include "engine/scene/engine.h"
#include "services/mediation/platform/mediation_sdk.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::Ads::Dummy {
class DummyBannerAd;
class DummyFullScreenAd;
} // namespace Dasko::Sdk::Ads::Dummy

namespace Dasko::Sdk::MediationMax {

/// Stands in for a mediation SDK, with the dummy ads' pages and strip for ads. It fills any unit, and reports its start
/// and each load with the next frame, whatever the time scale. Nothing leaves the machine.
class LocalMediationSdk final : public IMediationSdk, public EngineSystem {
public:
    /// What it has been told of one unit.
    struct Unit {
        std::map<std::string, std::string> ExtraParameters;
        std::map<std::string, std::any> LocalExtraParameters;
        std::string Placement;
        std::string CustomData;
        bool IsReady = false;
    };

    /// What it has been told of the player and the application.
    struct Settings {
        std::optional<bool> HasUserConsent;
        std::string UserId;
        std::map<std::string, std::string> ExtraParameters;
        std::vector<std::string> AdUnitIds;
        int StartRequests = 0;
    };

    static LocalMediationSdk& Get() { return Engine::System<LocalMediationSdk>(); }

    /// The units whose loads fail.
    std::set<std::string> UnitsWithoutFill;
    /// What each full-screen ad earns, in US dollars.
    double Revenue = 0;
    /// Whether a tap on a banner opens a page. Nothing pauses the game under it, so a stray thumb must not by default.
    bool BannersOpenAScreen = false;
    /// Raised inside each request for an ad.
    Event<const std::string&> LoadRequested;

    const Settings& GetSettings() const { return m_settings; }
    const Unit& GetUnit(AdFormat format, const std::string& adUnitId) { return m_units[{format, adUnitId}]; }
    bool HasBanner(const std::string& adUnitId) const { return m_banners.contains(adUnitId); }

    MediationCallbacks& Callbacks(AdFormat format) override { return m_callbacks[format]; }

    void SetHasUserConsent(bool hasConsent) override { m_settings.HasUserConsent = hasConsent; }
    void SetExtraParameter(const std::string& key, const std::string& value) override;
    void SetUserId(const std::string& userId) override { m_settings.UserId = userId; }
    void Initialize(const std::vector<std::string>& adUnitIds) override;

    void SetUnitExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                               const std::string& value) override;
    void SetLocalExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                                std::any value) override;

    void LoadAd(AdFormat format, const std::string& adUnitId) override;
    bool IsAdReady(AdFormat format, const std::string& adUnitId) const override;
    void ShowAd(AdFormat format, const std::string& adUnitId, const std::string& placement,
                const std::string& customData) override;

    void CreateBanner(const std::string& adUnitId, BannerAnchor anchor) override;
    void SetBannerBackgroundColor(const std::string& adUnitId, Color color) override;
    void UpdateBannerPosition(const std::string& adUnitId, BannerAnchor anchor) override;
    void SetBannerPlacement(const std::string& adUnitId, const std::string& placement) override;
    void SetBannerCustomData(const std::string& adUnitId, const std::string& customData) override;
    void ShowBanner(const std::string& adUnitId) override;
    void HideBanner(const std::string& adUnitId) override;
    void DestroyBanner(const std::string& adUnitId) override;
    BannerLayout GetBannerLayout(const std::string& adUnitId) const override;
    float ScreenDensity() const override;

private:
    struct Banner : Referable {
        IReadOnlyBannerStyle style;
        bool isShown = false;
        Ref<Ads::Dummy::DummyBannerAd> strip; ///< Once it has loaded.
    };

    void FinishLoad(AdFormat format, const std::string& adUnitId);
    MediatedAd DescribeAd(AdFormat format, const std::string& adUnitId);
    void OnPageClosed(AdFormat format, const MediatedAd& ad, const Ads::Dummy::DummyFullScreenAd& page);
    void CreateStrip(const std::string& adUnitId);
    void OnStripClicked(const std::string& adUnitId);
    /// Does nothing for a unit without a banner.
    void ChangeBanner(const std::string& adUnitId, const std::function<void(Banner&)>& change);

    Settings m_settings;
    std::map<AdFormat, MediationCallbacks> m_callbacks;
    std::map<std::pair<AdFormat, std::string>, Unit> m_units;
    std::map<std::string, Banner> m_banners;
};

} // namespace Dasko::Sdk::MediationMax
