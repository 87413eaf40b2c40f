#pragma once

#include <optional>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/platform/network.h"

namespace Dasko::Sdk {

/// Looks at the network's reachability now and then, and tells of changes.
class NetworkHelper {
public:
    static constexpr double ReachabilityCheckIntervalInSeconds = 10;

    Event<Reachability> OnNetworkReachabilityChange;
    Event<Reachability> OnInitialNetworkReachabilityFetched;

    ~NetworkHelper() { StopListening(); }

    /// Takes the place of any earlier loop.
    void StartListening();
    void StopListening() { m_listening.Cancel(); }

private:
    Task<> Listen(CancellationToken token);

    CancellationSource m_listening;
    std::optional<Reachability> m_lastReachabilityDetected;
};

/// Reports the life of the application: its first launch, its sessions, and the state of its sound and network.
class AnalyticsHelper : public Referable {
public:
    static constexpr const char* FIRST_TIME_GAME_LAUNCH_KEY = "com.daskogames.daskotolva.first_time_game_launch";
    static constexpr const char* SESSION_NUMBER_KEY = "com.daskogames.daskotolva.session_number";
    static constexpr const char* LAST_APPLICATION_PAUSE_TIMESTAMP_KEY =
        "com.daskogames.daskotolva.last_application_pause_timestamp";
    static constexpr const char* LAST_APPLICATION_RESUME_TIMESTAMP_KEY =
        "com.daskogames.daskotolva.last_application_resume_timestamp";
    /// From this number on, sessions are counted but not reported.
    static constexpr int MAX_SESSION_COUNT = 100;
    static constexpr float OFFLINE_MINUTES_TO_ASSUME_NEW_SESSION = 10;

    /// Notes when the application loaded, from which the SDK's start is timed.
    void OnApplicationLoad();
    void Start();
    void OnApplicationPause(bool paused);

private:
    void OnSdkInitialized();

    NetworkHelper m_networkHelper;
    std::optional<std::int64_t> m_beforeSceneLoadTimestampInSeconds;
    std::int64_t m_currentApplicationResumeTimestamp = 0;
};

} // namespace Dasko::Sdk
