#pragma once

#include <map>
#include <optional>

#include "engine/base/ref.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk::Ads {

class IFullScreenAdProvider;

struct GameSessionSnapshot {
    int LevelsCompleted = 0;
    double TimeSinceGameLaunch = 0; ///< Real seconds.
};

/// What the policies judge by. It is not saved: every run starts without impressions.
class AdsGameState {
public:
    explicit AdsGameState(bool isFirstGameSession) : m_isFirstGameSession(isFirstGameSession) {}

    bool IsFirstGameSession() const { return m_isFirstGameSession; }
    int LevelCompletedCount() const { return m_levelCompletedCount; }
    std::optional<GameSessionSnapshot> TryGetLastImpressionGameSnapshot(AdType adType) const;
    int GetAdImpressionCount(AdType adType) const;

    void RecordLevelCompleted() { ++m_levelCompletedCount; }
    void RecordAdImpression(AdType adType);

private:
    struct Impressions {
        int count = 0;
        GameSessionSnapshot last;
    };

    bool m_isFirstGameSession;
    int m_levelCompletedCount = 0;
    std::map<AdType, Impressions> m_impressions;
};

/// Keeps a game state up to date from the providers' impressions and the SDK's level events.
class AdsGameStateController : public Referable {
public:
    AdsGameStateController(IFullScreenAdProvider& rewarded, IFullScreenAdProvider& interstitial);

    const AdsGameState& GameState() const { return m_gameState; }

private:
    AdsGameState m_gameState;
};

struct OnboardingSessionInfo {
    static constexpr const char* PrefsKey = "daskogames.daskotolva.remoteconfiguration.first_time_already_requested";

    /// True throughout the first run that asks, and never again.
    static bool IsOnboardingSession();
};

} // namespace Dasko::Sdk::Ads
