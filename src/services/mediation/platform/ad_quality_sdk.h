#pragma once

#include "services/mediation/platform/mediation_sdk.h"

namespace Dasko::Sdk::MediationMax {

enum class AdQualityState { Unknown, Verified, Blocked, Reported };

struct AdQualityOptions {
    std::string AndroidApiKey;
    std::string IosApiKey;
    bool IsDebug = false;
};

struct AdIncident {
    std::string AdUnitId;
};

/// All that the monitors need of an SDK that inspects the mediation's ads. It calls back on the main thread.
class IAdQualitySdk {
public:
    virtual ~IAdQualitySdk() = default;
    /// This platform's; it goes with the engine.
    static IAdQualitySdk& Instance();

    /// Gives the error, or nothing after a good start.
    Event<const std::optional<std::string>&> InitializationComplete;
    /// One of these two follows each load of a watched unit.
    Event<const AdIncident&> AdAnalyzed;
    Event<const AdIncident&> AdBlocked;

    virtual void Initialize(IMediationSdk& mediation, const AdQualityOptions& options) = 0;
    virtual void WatchRewarded(const std::string& adUnitId) = 0;
    virtual void WatchInterstitial(const std::string& adUnitId) = 0;
    virtual void WatchBanner(const std::string& adUnitId, const std::optional<std::string>& positionName) = 0;
    virtual void UnwatchBanner(const std::string& adUnitId) = 0;
    /// Of the unit's current full-screen ad.
    virtual AdQualityState GetAdState(AdFormat format, const std::string& adUnitId) const = 0;
};

} // namespace Dasko::Sdk::MediationMax
