/*
 * Plays the ad-quality SDK by listening to the mediation's Loaded events. A good start subscribes
 * to every format, and each load is then judged in a posted call against the sets of watched and
 * blocked units.
 */
#include "services/mediation/platform/local_ad_quality_sdk.h"

#include "engine/async/task.h"
#include "engine/base/enum_names.h"

namespace Dasko::Sdk::MediationMax {

IAdQualitySdk& IAdQualitySdk::Instance() {
    return LocalAdQualitySdk::Get();
}

void LocalAdQualitySdk::Initialize(IMediationSdk& mediation, const AdQualityOptions&) {
    // The error is tested first, so a failed start leaves the flag alone and can be repeated. A
    // repeated good start reports completion again but does not subscribe twice.
    if (!StartError && !std::exchange(m_isStarted, true)) {
        for (const AdFormat format : EnumValues<AdFormat>()) {
            mediation.Callbacks(format).Loaded.Add(this, [=, this](const std::string& adUnitId, const MediatedAd&) {
                // Both sets are read when the posted call runs, so a unit watched from a Loaded
                // handler still gets its verdict.
                MainThread::Post(Delegate<>(this, [=, this] { Analyze(format, adUnitId); }));
            });
        }
    }
    MainThread::Post(Delegate<>(this, [this, error = StartError] { InitializationComplete(error); }));
}

void LocalAdQualitySdk::Analyze(AdFormat format, const std::string& adUnitId) const {
    if (IsWatching(format, adUnitId))
        (BlockedUnits.contains(adUnitId) ? AdBlocked : AdAnalyzed)({adUnitId});
}

AdQualityState LocalAdQualitySdk::GetAdState(AdFormat format, const std::string& adUnitId) const {
    if (!m_isStarted || !IsWatching(format, adUnitId))
        return AdQualityState::Unknown;
    return BlockedUnits.contains(adUnitId) ? AdQualityState::Blocked : AdQualityState::Verified;
}

} // namespace Dasko::Sdk::MediationMax
