#pragma once

#include "screens/shop/shop_test.h"
#include "services/live_ops/live_ops_events_sdk.h"
#include "world/level/level_logic.h"

/// For what the lobby brings after a victory.
class PopupTest : public ShopTest {
protected:
    /// Far from the shipped popups and guides.
    static constexpr int kQuietLevel = 14;

    PopupTest() { Save().MissionFTUEShown = true; }

    /// Starts the level of that number, from 1, and gives its live-ops event time to load.
    void Play(int number) {
        StartLevel(number - 1);
        RunSeconds(0.4);
        Logic().CoinEarnedThisLevel = 50;
    }

    /// Ends as the lobby gives the first turn.
    void Win(int number = kQuietLevel) {
        Play(number);
        Enter(VICTORY);
        Enter(LOBBY);
        RunFrames();
        ASSERT_EQ(Shortcuts::LevelManager().CurrentLevelIndex(), number);
    }

    static void Deliver(const char* name, const char* payload) {
        LiveOpsEventsSdk::Get().OnEventActive(LiveOpsEvent{name, 0, {payload}});
    }

    static bool IsGaugeUp() { return IsVisible("RVCoins") && Part("RVCoins", "Gauge")->IsActive(); }
};
