/*
 * Divides play into sessions and reports them, together with the network's reachability and the
 * mute state. OnApplicationLoad notes a time, Start subscribes to the events, and OnSdkInitialized
 * opens or continues a session as soon as the SDK is ready. A pause writes its own time and that
 * of the last resume to the preferences. The next resume or launch reads them back, so a session's
 * end is reported only when a later one begins.
 */
#include "services/analytics/session_analytics.h"

#include "engine/audio/mute_state.h"
#include "engine/platform/preferences.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/events/session_events.h"
#include "services/analytics/stored_numbers.h"

namespace Dasko::Sdk {
namespace {

using Tracker = AnalyticsEventTracker;

void OpenSession(float offlineMinutes) {
    if (const int number = IncrementStored(AnalyticsHelper::SESSION_NUMBER_KEY);
        number < AnalyticsHelper::MAX_SESSION_COUNT)
        Tracker::Track<SessionStarted>(number, offlineMinutes);
}

/// The length that it reports is that of the session's last stretch in the foreground.
void CloseSession(std::int64_t pausedAt) {
    const std::int64_t resumedAt =
        StoredSeconds(AnalyticsHelper::LAST_APPLICATION_RESUME_TIMESTAMP_KEY).value_or(UnixNow());
    if (const int number = Preferences::GetInt(AnalyticsHelper::SESSION_NUMBER_KEY);
        number < AnalyticsHelper::MAX_SESSION_COUNT)
        Tracker::Track<SessionPlayed>(number, pausedAt - resumedAt);
}

void StartOrContinueSession() {
    if (MarkFirstTime(AnalyticsHelper::FIRST_TIME_GAME_LAUNCH_KEY))
        Tracker::Track<GameLaunched>();
    const auto pausedAt = StoredSeconds(AnalyticsHelper::LAST_APPLICATION_PAUSE_TIMESTAMP_KEY);
    // With no readable pause time there is nothing to close, as on a first launch, so a session
    // opens with 0 minutes offline.
    if (!pausedAt)
        return OpenSession(0);
    // A pause at 1000 and a return at 1900 give 900 / 60 = 15 minutes and a new session; a return
    // at 1600 gives exactly 10, and the old one goes on.
    const float minutes = static_cast<float>(UnixNow() - *pausedAt) / 60;
    if (minutes > AnalyticsHelper::OFFLINE_MINUTES_TO_ASSUME_NEW_SESSION) {
        // Must come before OpenSession, which raises the stored number that CloseSession reports.
        CloseSession(*pausedAt);
        OpenSession(minutes);
    }
}

void TrackReachability(Reachability reachability) {
    Tracker::Track<NetworkReachability>(reachability != Reachability::NotReachable);
}

} // namespace

void NetworkHelper::StartListening() {
    // The exchange leaves a fresh source behind, so cancelling the old loop does not touch the
    // token of the new one.
    std::exchange(m_listening, {}).Cancel();
    Listen(m_listening.Token());
}

Task<> NetworkHelper::Listen(CancellationToken token) {
    while (true) {
        co_await Delay(ReachabilityCheckIntervalInSeconds, token);
        token.ThrowIfCancelled();
        const Reachability now = Network::CurrentReachability();
        // The last value outlives a restart of the loop, so a difference found after a pause
        // counts as a change and not as a first fetch.
        if (const auto before = std::exchange(m_lastReachabilityDetected, now); !before)
            OnInitialNetworkReachabilityFetched(now);
        else if (*before != now)
            OnNetworkReachabilityChange(now);
    }
}

void AnalyticsHelper::OnApplicationLoad() {
    if (!m_beforeSceneLoadTimestampInSeconds)
        m_beforeSceneLoadTimestampInSeconds = UnixNow();
}

void AnalyticsHelper::Start() {
    m_currentApplicationResumeTimestamp = UnixNow();
    // Already now: a resume starts the loop even if the SDK is still waiting for the network.
    m_networkHelper.OnInitialNetworkReachabilityFetched.Add(&TrackReachability);
    m_networkHelper.OnNetworkReachabilityChange.Add(&TrackReachability);
    if (DaskoBridge& bridge = DaskoTolva::Bridge(); bridge.IsInitialized())
        OnSdkInitialized();
    else
        bridge.Initialized().Add(this, &AnalyticsHelper::OnSdkInitialized);
}

void AnalyticsHelper::OnSdkInitialized() {
    StartOrContinueSession();
    const std::int64_t now = UnixNow();
    // Without a noted load time this reports 0 seconds.
    Tracker::Track<DaskoTolvaInitialized>(now - m_beforeSceneLoadTimestampInSeconds.value_or(now));
    m_networkHelper.StartListening();
    Tracker::Track<AudioMuteStatus>(Audio::IsMuted());
    Audio::OnMuteChanged().Add(this, [](bool muted) { Tracker::Track<AudioMuteStatus>(muted); });
}

void AnalyticsHelper::OnApplicationPause(bool paused) {
    Analytics::OnApplicationPause(paused);
    if (paused) {
        Preferences::SetString(LAST_APPLICATION_PAUSE_TIMESTAMP_KEY, std::to_string(UnixNow()));
        Preferences::SetString(LAST_APPLICATION_RESUME_TIMESTAMP_KEY,
                               std::to_string(m_currentApplicationResumeTimestamp));
        m_networkHelper.StopListening();
    } else {
        // Changes only the copy in memory; CloseSession still reads the resume time stored at the
        // pause, which belongs to the stretch that ended.
        m_currentApplicationResumeTimestamp = UnixNow();
        StartOrContinueSession();
        m_networkHelper.StartListening();
    }
}

} // namespace Dasko::Sdk
