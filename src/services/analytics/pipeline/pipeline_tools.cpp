#include "services/analytics/pipeline/pipeline_tools.h"

#include <cmath>
#include <fmt/format.h>

#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "engine/scene/scene.h"
#include "remote_config/sdk_configuration/foundation/guid.h"

namespace Dasko::Sdk {
namespace {

constexpr const char* kSessionTimeKey = "DaskoAnalyticsSessionTime";
constexpr const char* kTotalPlaytimeKey = "DaskoAnalyticsTotalPlaytime";
constexpr float kPauseThatEndsASession = 600; ///< Seconds.

double StoredPlaytime(std::string_view key) {
    const float seconds = Preferences::GetFloat(key);
    return std::isfinite(seconds) && seconds > 0 ? seconds : 0;
}

} // namespace

PlaytimeTool::PlaytimeTool(double saveOnDiskInterval)
    : m_saveOnDiskInterval(saveOnDiskInterval), m_sessionPlayTime(StoredPlaytime(kSessionTimeKey)),
      m_totalPlayTime(StoredPlaytime(kTotalPlaytimeKey)) {}

void PlaytimeTool::Tick(float deltaTime) {
    m_sessionPlayTime += std::max(0.f, deltaTime);
    m_saveTimer += std::max(0.f, deltaTime);
    if (m_saveTimer < m_saveOnDiskInterval)
        return;
    Preferences::SetFloat(kSessionTimeKey, static_cast<float>(m_sessionPlayTime));
    Preferences::SetFloat(kTotalPlaytimeKey, static_cast<float>(m_totalPlayTime));
    m_saveTimer = 0;
}

void AppLifeCycleTool::GenerateNewSessionId() {
    m_sessionId = Guid::New().ToString();
    // The engine is released with the game, under its number.
    m_track(SystemAnalyticsEvent("session_opened", {{"engine_version", Device::AppVersion()}}));
}

void AppLifeCycleTool::NotifyPause(bool paused, float timePaused) {
    m_track(SystemAnalyticsEvent("application_paused", {{"paused", paused}}));
    if (timePaused > kPauseThatEndsASession)
        GenerateNewSessionId();
}

DaskoAnalyticsFpsTool::DaskoAnalyticsFpsTool(RecordTracker track, float secondsBeforeStartMeasuring,
                                             float secondsToSendAverageFps, float fpsCriticalThreshold)
    : m_track(std::move(track)), m_secondsBeforeStartMeasuring(secondsBeforeStartMeasuring),
      m_secondsToSendAverageFps(secondsToSendAverageFps), m_fpsCriticalThreshold(fpsCriticalThreshold) {}

void DaskoAnalyticsFpsTool::Tick(float deltaTime) {
    m_averageFpsTimeCounter += deltaTime;
    if (!m_fpsAnalysisStarted) {
        if (m_averageFpsTimeCounter < m_secondsBeforeStartMeasuring)
            return;
        m_fpsAnalysisStarted = true;
        m_averageFpsTimeCounter = 0;
    }

    m_criticalFpsTimeCounter += deltaTime;
    ++m_fpsCountForCritical;
    if (m_criticalFpsTimeCounter >= 1) {
        const auto frames = static_cast<float>(std::exchange(m_fpsCountForCritical, 0));
        if (frames / std::exchange(m_criticalFpsTimeCounter, 0.f) <= m_fpsCriticalThreshold)
            ++m_secondsWithCriticalFps;
    }

    ++m_fpsCountForAverage;
    if (m_averageFpsTimeCounter >= m_secondsToSendAverageFps)
        Submit(std::exchange(m_averageFpsTimeCounter, 0.f), std::exchange(m_fpsCountForAverage, 0),
               std::exchange(m_secondsWithCriticalFps, 0));
}

void DaskoAnalyticsFpsTool::Submit(float seconds, int frames, int criticalSeconds) const {
    if (seconds > 1 && frames > 0)
        m_track({"AverageFPS",
                 "profile_event",
                 {{"AverageFps", fmt::format("{:.0f}", static_cast<float>(frames) / seconds)},
                  {"AppTargetFPS", std::to_string(Screen::TargetFrameRate())}}});
    if (criticalSeconds > 0)
        m_track({"CriticalFPS", "profile_event", {{"CriticalFpsCount", std::to_string(criticalSeconds)}}});
}

void DaskoAnalyticsSceneChangeTool::Initialize() {
    if (const Ref<Scene> scene = Scenes::Active())
        Track(*scene, "first_scene_loaded");
    // This engine's loads all add to what is open.
    Scenes::OnLoaded().Add(this, [this](const Scene& scene) { OnSceneLoaded(scene, /*isAdditive=*/true); });
}

void DaskoAnalyticsSceneChangeTool::OnSceneLoaded(const Scene& scene, bool isAdditive) const {
    if (!isAdditive)
        Track(scene, "scene_loaded");
}

void DaskoAnalyticsSceneChangeTool::Track(const Scene& scene, std::string eventName) const {
    m_track(SystemAnalyticsEvent(std::move(eventName),
                                 {{"scene_name", scene.Name()},
                                  {"scene_index", scene.BuildIndex()},
                                  {"app_load_time", static_cast<float>(m_playtimeTool.TotalPlaytime())}}));
}

} // namespace Dasko::Sdk
