/*
 * Tells whether this run is the onboarding session, and keeps the run's tally of completed levels
 * and ad impressions. The controller fills the tally from two sources: the tracked analytics
 * events and the AdShown events of both full-screen providers. Each impression is kept with the
 * level count and time of its moment, so a reader can measure how far play has moved on since.
 */
#include "services/sdk_ads/policies/ads_game_state.h"

#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/events/game_events.h"
#include "services/sdk_ads/ad_providers.h"
#include "services/sdk_ads/game_clock.h"

namespace Dasko::Sdk::Ads {
namespace {

struct ThisRun final : EngineSystem {
    // The initialiser runs before the constructor's body, so it still sees whether an earlier run
    // left the key. If the key were written first, no run would count as onboarding.
    const bool isOnboarding = !Preferences::Has(OnboardingSessionInfo::PrefsKey);

    ThisRun() {
        Preferences::SetInt(OnboardingSessionInfo::PrefsKey, 1);
        Preferences::Save();
    }
};

} // namespace

bool OnboardingSessionInfo::IsOnboardingSession() {
    return Engine::System<ThisRun>().isOnboarding;
}

std::optional<GameSessionSnapshot> AdsGameState::TryGetLastImpressionGameSnapshot(AdType adType) const {
    const auto found = m_impressions.find(adType);
    return found == m_impressions.end() ? std::nullopt : std::optional(found->second.last);
}

int AdsGameState::GetAdImpressionCount(AdType adType) const {
    const auto found = m_impressions.find(adType);
    return found == m_impressions.end() ? 0 : found->second.count;
}

void AdsGameState::RecordAdImpression(AdType adType) {
    // The first impression of a type creates its entry with a count of 0, so the getters can read
    // a missing entry as no impression.
    Impressions& impressions = m_impressions[adType];
    ++impressions.count;
    impressions.last = {m_levelCompletedCount, RuntimeGameClock::TimeSinceStartup()};
}

AdsGameStateController::AdsGameStateController(IFullScreenAdProvider& rewarded, IFullScreenAdProvider& interstitial)
    : m_gameState(OnboardingSessionInfo::IsOnboardingSession()) {
    AnalyticsEventTracker::EventTracked.Add(this, [this](const AnalyticsEvent& event) {
        if (dynamic_cast<const LevelCompleted*>(&event))
            m_gameState.RecordLevelCompleted();
    });
    rewarded.AdShown.Add(this, [this] { m_gameState.RecordAdImpression(AdType::RewardedVideo); });
    interstitial.AdShown.Add(this, [this] { m_gameState.RecordAdImpression(AdType::Interstitial); });
}

} // namespace Dasko::Sdk::Ads
