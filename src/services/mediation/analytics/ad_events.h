/*
 * Defines the events that ad analytics sends, as a small hierarchy. MaxAdEvent holds the ad unit
 * and format code, MaxAdLoadEvent fixes the category for loads, and AdLoadEndedEvent adds timing
 * and waterfall data for the two outcomes. The final classes supply the event name, and Properties
 * is extended at the levels that add data. The constructors copy what they need, so an event does
 * not depend on the mediation's records afterwards.
 */
#pragma once

#include "engine/base/date_time.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_types.h"
#include "services/mediation/platform/mediation_sdk.h"

namespace Dasko::Sdk::MediationMax {

/// An event about one ad unit.
class MaxAdEvent : public AnalyticsEvent {
public:
    // This member hides the enum of the same name inside the class and its heirs, which is why the
    // constructors write Sdk::AdType.
    const std::string AdType; ///< "rv", "is", "bn" or "unknown".
    const std::string AdUnit;

protected:
    MaxAdEvent(std::string eventCategory, Sdk::AdType adType, std::string adUnit);

    JsonMap Properties() const override;
};

class MaxAdLoadEvent : public MaxAdEvent {
protected:
    MaxAdLoadEvent(Sdk::AdType adType, std::string adUnit) : MaxAdEvent("ad_load", adType, std::move(adUnit)) {}
};

class AdLoadStartedEvent final : public MaxAdLoadEvent {
public:
    AdLoadStartedEvent(Sdk::AdType adType, std::string adUnit) : MaxAdLoadEvent(adType, std::move(adUnit)) {}

    std::string EventName() const override { return "load_started"; }
};

/// What the two ends of a load share. A text that the mediation has not given is "null".
class AdLoadEndedEvent : public MaxAdLoadEvent {
public:
    // Whole milliseconds, cut from the time span.
    std::int64_t LoadTimeMs;
    std::string WfName = "null";
    std::string WfTest = "null";
    std::int64_t WfLatencyMs = 0;
    // One map per network response, in the waterfall's order; empty when no waterfall came.
    std::vector<JsonMap> Networks;

protected:
    AdLoadEndedEvent(Sdk::AdType adType, std::string adUnit, TimeSpan loadTime,
                     const std::optional<WaterfallInfo>& waterfall);

    JsonMap Properties() const override;
};

class AdLoadSucceededEvent final : public AdLoadEndedEvent {
public:
    AdLoadSucceededEvent(Sdk::AdType adType, std::string adUnit, TimeSpan loadTime, const MediatedAd& adInfo)
        : AdLoadEndedEvent(adType, std::move(adUnit), loadTime, adInfo.Waterfall) {}

    std::string EventName() const override { return "load_succeeded"; }
};

class AdLoadFailedEvent final : public AdLoadEndedEvent {
public:
    AdLoadFailedEvent(Sdk::AdType adType, std::string adUnit, TimeSpan loadTime, const MediationError& errorInfo);

    // This and the message keep their initial values unless the error came with a waterfall.
    std::int64_t WfErrorCode = 0;
    std::string WfErrorMessage = "null";

    std::string EventName() const override { return "load_failed"; }

private:
    // Private here, yet still reached through a virtual call on the base.
    JsonMap Properties() const override;
};

class AdDurationEvent final : public MaxAdEvent {
public:
    AdDurationEvent(Sdk::AdType adType, std::string networkName, std::string adUnit, float duration, bool wasClicked);

    float Duration; ///< Seconds in the foreground.
    bool WasClicked;
    std::string NetworkName;

    std::string EventName() const override { return "ad_duration"; }

private:
    JsonMap Properties() const override;
};

class AppKilledDuringAdEvent final : public MaxAdEvent {
public:
    AppKilledDuringAdEvent(Sdk::AdType adType, std::string adUnit, DateTime adOpenTimestamp);

    DateTime AdOpenTimestamp; ///< UTC.

    std::string EventName() const override { return "app_killed_during_ad"; }

private:
    JsonMap Properties() const override;
};

} // namespace Dasko::Sdk::MediationMax
