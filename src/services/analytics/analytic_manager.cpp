/*
 * Passes each report on to the registered handlers, and makes reports of its own about sessions
 * and retention. Pausing drives the sessions: a resume starts a numbered one, and a pause or a
 * quit ends it. `OnCreate` must run first, because it loads the saved record that the frame update
 * and both session methods change. The manager's own reports take the same way through
 * `ForEachHandler` as those of its callers.
 */
#include "services/analytics/analytic_manager.h"

#include "core/holder.h"
#include "core/save/save_slot_data.h"
#include "core/time/stored_moment.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(AnalyticManager, -9999);
REGISTER_TYPE(AnalyticsSaveData);

namespace {

// Keep these ascending: `OnSessionEnd` raises the saved maximum as it goes, so a smaller number
// placed after a larger one would be passed over.
constexpr std::array kSessionMilestoneMinutes{5, 10, 15, 20, 25, 30};
// Must stay sorted, because it is searched with `binary_search`.
constexpr std::array kRetentionDays{1, 2, 3, 4, 5, 6, 7, 14, 30, 60, 90};
// Session 99 is the last with started, ended and milestone events. Retention is still reported
// after that.
constexpr int kSessionCap = 100;
/// A frame this long was a stall or a return from the background, not play.
constexpr float kStalledFrameSeconds = 5;

} // namespace

std::shared_ptr<AnalyticsSaveData> AnalyticsSaveData::Load() {
    return LoadModuleRecord<AnalyticsSaveData>();
}

void AnalyticsSaveData::Describe(Fields& fields) {
    fields.Optional("TotalGameTime", TotalGameTime);
    fields.Optional("SessionAmount", SessionAmount);
    fields.Optional("LastSessionDate", LastSessionDate);
    fields.Optional("FirstSessionDate", FirstSessionDate);
    fields.Optional("MaxSessionTimeReached", MaxSessionTimeReached);
}

void AnalyticManager::RunOnStart() {
    CreateHolder<AnalyticManager>("AnalyticManager");
}

void AnalyticManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    m_saveData = AnalyticsSaveData::Load();
    // Covers a session end that arrives before any resume has set the start.
    m_sessionStartTime = DateTime::Now();
}

void AnalyticManager::OnUpdate() {
    // A long frame is dropped whole, not shortened: 4.9 seconds are added in full, 6 seconds add
    // nothing.
    if (Time::UnscaledDelta() < kStalledFrameSeconds)
        m_saveData->TotalGameTime += Time::UnscaledDelta();
}

void AnalyticManager::OnApplicationPause(bool paused) {
    if (paused)
        OnSessionEnd();
    else
        OnSessionStart();
}

void AnalyticManager::OnSessionStart() {
    const DateTime now = DateTime::Now();
    m_sessionStartTime = now;
    // Raised before the reports, so that they carry the new session's number.
    const int session = ++m_saveData->SessionAmount;
    if (session == 1)
        TrackDesignEvent("GameLaunched");
    if (session < kSessionCap)
        TrackDesignEvent(fmt::format("Session:{0}:Started", session),
                         static_cast<float>((now - StoredMoment(m_saveData->LastSessionDate)).TotalMinutes()));

    const int days = (now - StoredMoment(m_saveData->FirstSessionDate)).Days();
    // Day 7 is in the list and sends `Retention_D7` to both kinds of tracking; day 8 sends
    // nothing.
    if (std::ranges::binary_search(kRetentionDays, days)) {
        const std::string name = fmt::format("Retention_D{0}", days);
        TrackDesignEvent(name);
        TrackAttributionEvent(name);
    }
}

void AnalyticManager::OnSessionEnd() {
    const int session = m_saveData->SessionAmount;
    // A pause followed by a quit comes here twice for one session. The remembered number lets only
    // the first through.
    if (m_lastSessionEndNumber == session || session >= kSessionCap)
        return;
    const TimeSpan length = DateTime::Now() - StoredMoment(m_sessionStartTime);
    const auto seconds = static_cast<float>(length.TotalSeconds());
    TrackDesignEvent(fmt::format("Session:{0}:Ended", session), seconds);
    m_lastSessionEndNumber = session;

    for (const int milestone : kSessionMilestoneMinutes) {
        // Whole minutes must exceed the milestone, so 5.9 minutes report nothing and 6 report the
        // 5. The saved maximum stops repeats in later sessions: a first session of 12 minutes
        // reports 5 and 10, and a later one of 17 reports only 15.
        if (milestone < std::trunc(length.TotalMinutes()) && m_saveData->MaxSessionTimeReached < milestone) {
            const std::string name = fmt::format("Session_time_{0}", milestone);
            TrackDesignEvent(name, seconds);
            TrackAttributionEvent(name);
            m_saveData->MaxSessionTimeReached = milestone;
        }
    }
}

void AnalyticManager::RegisterAnalyticsHandler(const Ref<IAnalyticsHandler>& handler) {
    m_analyticsHandlers.push_back(handler);
    ++m_handlerListVersion;
}

void AnalyticManager::UnregisterAnalyticsHandler(const Ref<IAnalyticsHandler>& handler) {
    // Removes one entry, so a handler registered twice must be unregistered twice. An unknown
    // handler changes nothing.
    if (const auto found = std::ranges::find(m_analyticsHandlers, handler); found != m_analyticsHandlers.end()) {
        m_analyticsHandlers.erase(found);
        ++m_handlerListVersion;
    }
}

// Skips null handlers. The version is compared straight after each call, before the loop moves on,
// because a change to the vector can invalidate its iterators. The exception also keeps the event
// from the handlers further down the list.
template <class Call>
void AnalyticManager::ForEachHandler(Call call) {
    const int version = m_handlerListVersion;
    for (const Ref<IAnalyticsHandler>& handler : m_analyticsHandlers) {
        if (handler)
            call(*handler);
        if (m_handlerListVersion != version)
            throw std::logic_error("An analytics handler changed the list of handlers while handling an event");
    }
}

void AnalyticManager::TrackDesignEvent(const std::string& eventName) {
    ForEachHandler([&](IAnalyticsHandler& handler) { handler.TrackDesignEvent(eventName); });
}

// Calls a different method of the handler, so a report without a number stays distinct from one
// whose number is 0.
void AnalyticManager::TrackDesignEvent(const std::string& eventName, float data) {
    ForEachHandler([&](IAnalyticsHandler& handler) { handler.TrackDesignEvent(eventName, data); });
}

void AnalyticManager::TrackAttributionEvent(const std::string& eventName) {
    ForEachHandler([&](IAnalyticsHandler& handler) { handler.TrackAttributionEvent(eventName); });
}

void AnalyticManager::TrackProgressionEvent(ProgressionStatus status, const std::string& eventName) {
    ForEachHandler([&](IAnalyticsHandler& handler) { handler.TrackProgressionEvent(status, eventName); });
}

void AnalyticManager::TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice) {
    ForEachHandler([&](IAnalyticsHandler& handler) { handler.TrackIAPEvent(productId, currencyCode, unitPrice); });
}

void AnalyticManager::TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency, float amount,
                                         const std::string& itemType, const std::string& itemId) {
    // Capturing by reference is sound here because `ForEachHandler` makes its calls before it
    // returns.
    ForEachHandler(
        [&](IAnalyticsHandler& handler) { handler.TrackResourceEvent(flowType, currency, amount, itemType, itemId); });
}
