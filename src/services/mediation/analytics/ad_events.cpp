/*
 * Fills the ad events from the mediation's data and lists their properties for sending. Each
 * Properties override below MaxAdEvent takes the map of its base class and adds its own entries
 * through Extended, so a failed load carries the unit, the load figures and the error together.
 * Values that the mediation lacks are written as "null", 0 or an empty text, so the keys stay the
 * same for each kind of event.
 */
#include "services/mediation/analytics/ad_events.h"

#include "engine/base/enum_names.h"

namespace Dasko::Sdk::MediationMax {
namespace {

constexpr std::int64_t kTicksPerMillisecond = TimeSpan::kTicksPerSecond / 1000;

const char* ShortCode(AdType adType) {
    switch (adType) {
    case AdType::RewardedVideo:
        return "rv";
    case AdType::Interstitial:
        return "is";
    case AdType::Banner:
        return "bn";
    default:
        return "unknown";
    }
}

// An absent response still gives an entry, so Networks keeps one entry per response. Its load
// state is decided by the response itself, because the default record would supply a state that
// nobody reported.
JsonMap NetworkEntry(const std::optional<NetworkResponse>& response) {
    const NetworkResponse known = response.value_or(NetworkResponse());
    return {{"name", known.NetworkName.value_or("null")},
            {"ad_load_state", response ? std::string(EnumName(known.LoadState)) : "null"},
            {"latency_ms", known.LatencyMs},
            {"error", known.Error.value_or("")}};
}

JsonMap Extended(JsonMap properties, const JsonMap& more) {
    properties.SetAll(more);
    return properties;
}

} // namespace

MaxAdEvent::MaxAdEvent(std::string eventCategory, Sdk::AdType adType, std::string adUnit)
    : AnalyticsEvent(std::move(eventCategory)), AdType(ShortCode(adType)), AdUnit(std::move(adUnit)) {}

JsonMap MaxAdEvent::Properties() const {
    return {{"AdType", AdType}, {"AdUnit", AdUnit}};
}

// The division drops part milliseconds: a load of 2.9 ms gives 2.
AdLoadEndedEvent::AdLoadEndedEvent(Sdk::AdType adType, std::string adUnit, TimeSpan loadTime,
                                   const std::optional<WaterfallInfo>& waterfall)
    : MaxAdLoadEvent(adType, std::move(adUnit)), LoadTimeMs(loadTime.Ticks / kTicksPerMillisecond) {
    // Without a waterfall the members keep their initial values from the header: "null", 0 and no
    // networks.
    if (!waterfall)
        return;
    WfName = waterfall->Name;
    WfTest = waterfall->TestName;
    WfLatencyMs = waterfall->LatencyMs;
    std::ranges::transform(waterfall->NetworkResponses, std::back_inserter(Networks), NetworkEntry);
}

JsonMap AdLoadEndedEvent::Properties() const {
    return Extended(MaxAdEvent::Properties(), {{"LoadTimeMs", LoadTimeMs},
                                               {"WfName", WfName},
                                               {"WfTest", WfTest},
                                               {"WfLatencyMs", WfLatencyMs},
                                               {"Networks", Networks}});
}

AdLoadFailedEvent::AdLoadFailedEvent(Sdk::AdType adType, std::string adUnit, TimeSpan loadTime,
                                     const MediationError& errorInfo)
    : AdLoadEndedEvent(adType, std::move(adUnit), loadTime, errorInfo.Waterfall) {
    // The code and message are taken only along with a waterfall; otherwise they stay 0 and
    // "null".
    if (!errorInfo.Waterfall)
        return;
    WfErrorCode = errorInfo.Code;
    WfErrorMessage = errorInfo.Message;
}

JsonMap AdLoadFailedEvent::Properties() const {
    return Extended(AdLoadEndedEvent::Properties(), {{"WfErrorCode", WfErrorCode}, {"WfErrorMessage", WfErrorMessage}});
}

AdDurationEvent::AdDurationEvent(Sdk::AdType adType, std::string networkName, std::string adUnit, float duration,
                                 bool wasClicked)
    : MaxAdEvent("ad_event", adType, std::move(adUnit)), Duration(duration), WasClicked(wasClicked),
      NetworkName(std::move(networkName)) {}

JsonMap AdDurationEvent::Properties() const {
    return Extended(MaxAdEvent::Properties(),
                    {{"Duration", Duration}, {"WasClicked", WasClicked}, {"NetworkName", NetworkName}});
}

AppKilledDuringAdEvent::AppKilledDuringAdEvent(Sdk::AdType adType, std::string adUnit, DateTime adOpenTimestamp)
    : MaxAdEvent("ad_event", adType, std::move(adUnit)), AdOpenTimestamp(adOpenTimestamp) {}

JsonMap AppKilledDuringAdEvent::Properties() const {
    // The time is UTC, and the added Z marks it so for readers of the text.
    return Extended(MaxAdEvent::Properties(), {{"AdOpenTimestamp", AdOpenTimestamp.ToString() + "Z"}});
}

} // namespace Dasko::Sdk::MediationMax
