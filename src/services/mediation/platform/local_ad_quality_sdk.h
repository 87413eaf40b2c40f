#pragma once

#include <set>

#include "engine/scene/engine.h"
#include "services/mediation/platform/ad_quality_sdk.h"

namespace Dasko::Sdk::MediationMax {

/// Stands in for an ad-quality SDK. It gives its verdict on each watched load with the next frame, and finds fault only
/// where it is told to.
class LocalAdQualitySdk final : public IAdQualitySdk, public EngineSystem {
public:
    static LocalAdQualitySdk& Get() { return Engine::System<LocalAdQualitySdk>(); }

    /// The units whose ads are blocked, one that has loaded already included.
    std::set<std::string> BlockedUnits;
    /// When set, the start fails with it.
    std::optional<std::string> StartError;

    bool IsStarted() const { return m_isStarted; }
    bool IsWatching(AdFormat format, const std::string& adUnitId) const {
        return m_watched.contains({format, adUnitId});
    }

    void Initialize(IMediationSdk& mediation, const AdQualityOptions& options) override;
    void WatchRewarded(const std::string& adUnitId) override { m_watched.emplace(AdFormat::Rewarded, adUnitId); }
    void WatchInterstitial(const std::string& adUnitId) override {
        m_watched.emplace(AdFormat::Interstitial, adUnitId);
    }
    void WatchBanner(const std::string& adUnitId, const std::optional<std::string>&) override {
        m_watched.emplace(AdFormat::Banner, adUnitId);
    }
    void UnwatchBanner(const std::string& adUnitId) override { m_watched.erase({AdFormat::Banner, adUnitId}); }
    AdQualityState GetAdState(AdFormat format, const std::string& adUnitId) const override;

private:
    void Analyze(AdFormat format, const std::string& adUnitId) const;

    std::set<std::pair<AdFormat, std::string>> m_watched;
    bool m_isStarted = false;
};

} // namespace Dasko::Sdk::MediationMax
