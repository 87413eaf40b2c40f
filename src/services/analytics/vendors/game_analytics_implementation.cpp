/*
 * Forwards analytics calls to the game-analytics SDK and holds them back until it has started.
 * Consent, errors, dimensions and events are turned into SDK operations and handed to AfterStart,
 * which calls the SDK or queues the call, depending on m_isInitialised. Initialize starts the SDK,
 * replays the queue in order of arrival and then calls back. TrackEvent picks the operation by the
 * event's dynamic type.
 */
#include "services/analytics/vendors/game_analytics_implementation.h"

#include <fmt/format.h>

#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "services/analytics/events/game_events.h"
#include "services/analytics/vendors/vendor_sdks.h"

namespace Dasko::Sdk {
namespace {

using Vendor = IGameAnalyticsSdk;

// The constant is there for its initialiser, which registers the class while the program's statics
// are set up.
const bool kRegistered = ReflectionUtility::Register<GameAnalyticsImplementation, IDaskoService>();

/// Without U+FFFE and U+FFFF, which the SDK cannot take.
std::string Cleaned(std::string_view text) {
    // The literals are the UTF-8 bytes of the two code points.
    return Strings::Replace(Strings::Replace(text, "\xEF\xBF\xBE", ""), "\xEF\xBF\xBF", "");
}

// Nothing here sends TrackEvent on to its later branches. TrackEvent casts to LevelEvent on the
// strength of a value, so a type added here must derive from it.
std::optional<ProgressionStatus> ProgressionOf(const AnalyticsEvent& event) {
    if (dynamic_cast<const LevelStarted*>(&event))
        return ProgressionStatus::Start;
    if (dynamic_cast<const LevelCompleted*>(&event))
        return ProgressionStatus::Complete;
    if (dynamic_cast<const LevelFailed*>(&event))
        return ProgressionStatus::Fail;
    return std::nullopt;
}

} // namespace

template <class Operation, class... Arguments>
void GameAnalyticsImplementation::AfterStart(Operation operation, Arguments... arguments) {
    // Captured by value, since the caller's strings may be gone when the queue runs. A pointer is
    // copied as a pointer, so only literals should be passed that way.
    const auto action = [=] { (Vendor::Instance().*operation)(arguments...); };
    if (m_isInitialised)
        action();
    else
        m_afterInitActions.emplace_back(action);
}

void GameAnalyticsImplementation::Initialize(std::function<void()> onInitialized) {
    Vendor::Instance().Initialize(EnsureHostObject("GameAnalytics"));
    // Set before the replay: a call made from within an action then reaches the SDK, where
    // otherwise it would join a queue that has already been taken.
    m_isInitialised = true;
    // The exchange empties the member first, so the loop runs over a list that nothing else can
    // change.
    for (const auto& action : std::exchange(m_afterInitActions, {}))
        action();
    if (onInitialized)
        onInitialized();
}

void GameAnalyticsImplementation::SetAnalyticsTrackingConsentGranted(bool consent) {
    AfterStart(&Vendor::SetEnabledEventSubmission, consent);
}

void GameAnalyticsImplementation::TrackErrorEvent(ErrorSeverity severity, const std::string& message) {
    AfterStart(&Vendor::NewErrorEvent, static_cast<int>(severity), Cleaned(message));
}

void GameAnalyticsImplementation::SetCustomDimension(int dimension, const std::string& value) {
    AfterStart(&Vendor::SetCustomDimension, dimension, value);
}

void GameAnalyticsImplementation::TrackEvent(const AnalyticsEvent& analyticsEvent) {
    if (const auto* item = dynamic_cast<const ItemEvent*>(&analyticsEvent)) {
        const auto flow = dynamic_cast<const ItemConsumed*>(item) ? ResourceFlowType::Sink : ResourceFlowType::Source;
        AfterStart(&Vendor::NewResourceEvent, flow, "item", 0.f, "", item->Item);
    } else if (const auto* flow = dynamic_cast<const ResourceFlow*>(&analyticsEvent)) {
        AfterStart(&Vendor::NewResourceEvent, flow->Flow, flow->Currency, flow->Amount, flow->ItemType, flow->ItemId);
    } else if (const auto status = ProgressionOf(analyticsEvent)) {
        const int level = static_cast<const LevelEvent&>(analyticsEvent).LevelId;
        // Level 7 goes out as "Level_7", with a score of 0.
        AfterStart(&Vendor::NewProgressionEvent, *status, fmt::format("Level_{0}", level), 0);
    } else if (const auto* first = dynamic_cast<const LevelFirstCompletion*>(&analyticsEvent)) {
        AfterStart(&Vendor::NewDesignEvent, fmt::format("Levels:Duration:{0}", first->LevelId), first->Duration);
        AfterStart(&Vendor::NewDesignEvent, fmt::format("Levels:Attempts:{0}", first->LevelId),
                   static_cast<float>(first->Attempts));
    } else {
        // A missing value is sent as 0, and so looks the same as a real 0.
        const auto [name, value] = analyticsEvent.ToGameAnalyticsFormat();
        AfterStart(&Vendor::NewDesignEvent, Cleaned(name), value.value_or(0));
    }
}

} // namespace Dasko::Sdk
