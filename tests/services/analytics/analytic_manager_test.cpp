/*
 * Sends events through the manager and reads back what its handlers made of them, using the log
 * lines of the debug handler as the record. The fixture collects those lines from its constructor
 * on, and TakeEvents empties the record between steps. Sessions are driven by resuming, moving the
 * calendar and pausing, with no real waiting. Attribution takes another route, so it is checked
 * with a service of its own in the booted game.
 */
#include "services/analytics/analytic_manager.h"

#include "core/items/inventory.h"
#include "economy/skins/player_skin.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "services/analytics/analytics_handlers.h"
#include "services/analytics/analytics_services.h"
#include "support/game_test.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;

/// Hears the events through the debug handler's lines.
class AnalyticsFanOut : public GameTest {
protected:
    AnalyticsFanOut() {
        Log::OnMessage().Add(this, [this](LogLevel, const std::string& line) {
            // The debug handler's lines all carry this word between spaces, whether they tell of a
            // design, progression, resource or IAP event. Other log output is passed over.
            if (line.find(" Event ") != std::string::npos)
                m_events.push_back(line);
        });
        Listen();
    }

    void Listen() { handler = Spawn(R"({"AnalyticsDebugHandler": {}})")->GetComponent<AnalyticsDebugHandler>(); }
    std::vector<std::string> TakeEvents() { return std::exchange(m_events, {}); }
    static AnalyticManager& Manager() { return *Shortcuts::Get<AnalyticManager>(); }

    // Plays one session: resuming starts it, the calendar supplies its length, and pausing ends
    // it. The events come back in the order they were logged, without any from before if the list
    // was emptied first.
    std::vector<std::string> PlaySession(double minutes) {
        Engine::Get().NotifyPause(false);
        Calendar::Advance(TimeSpan::FromMinutes(minutes));
        Engine::Get().NotifyPause(true);
        return TakeEvents();
    }

    Ref<AnalyticsDebugHandler> handler;

private:
    std::vector<std::string> m_events;
};

TEST_F(AnalyticsFanOut, EachHandlerHearsOfWeaponsUpgradesAndSkinsOnce) {
    BootGame();
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 20);
    // The boot is followed by a new handler, and the exact list below has each event once, so the
    // constructor's handler is no longer heard. The events of the boot and of the added money are
    // thrown away next.
    Listen();
    TakeEvents();
    Shortcuts::Get<WeaponManager>()->UpgradeWeapon(WeaponType::RIFLE);
    // Spends the 20 added above, which is why a Sink line for 20 comes before the unlock.
    Shortcuts::Get<UpgradeSystem>()->Upgrade(EUpgradeType::PLAYER_HEALTH, false);
    Shortcuts::Get<PlayerSkin>()->ApplySkin(EPlayerSkinType::KNIGHT);
    EXPECT_THAT(TakeEvents(),
                ElementsAre("Design Event Weapon:Upgrade:RIFLE:1 with data 0",
                            "Resource Event player_health of type playerUpgrade currency soft_currency amount 20 "
                            "flowtype Sink",
                            "Design Event Upgrade:Unlock:player_health:1",
                            "Design Event PlayerSkin:Unlock:KNIGHT with data 0",
                            "Design Event PlayerSkin:Equip:KNIGHT"));
}

TEST_F(AnalyticsFanOut, EachRegistrationHearsEveryKindOfEventWhileEnabled) {
    Manager().TrackProgressionEvent(AnalyticManager::ProgressionStatus::Fail, "Level_3");
    Manager().TrackIAPEvent("vip", "EUR", 4.5);
    Manager().TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink, "soft_currency", 20, "base", "room");
    EXPECT_THAT(TakeEvents(),
                ElementsAre("Progression Event Level_3 with status Fail", "IAP Event vip with status EUR 4.5",
                            "Resource Event room of type base currency soft_currency amount 20 flowtype Sink"));

    // The handler registered itself when it was spawned, so it is now in the list twice and hears
    // "twice" two times. One removal takes out one entry, and disabling it takes out the other.
    Manager().RegisterAnalyticsHandler(handler);
    Manager().TrackDesignEvent("twice");
    Manager().UnregisterAnalyticsHandler(handler);
    Manager().TrackDesignEvent("once");
    handler->SetEnabled(false);
    Manager().TrackDesignEvent("never");
    EXPECT_THAT(TakeEvents(), ElementsAre("Design Event twice", "Design Event twice", "Design Event once"));
}

TEST_F(AnalyticsFanOut, AHandlerThatChangesTheListFailsTheCallSafely) {
    // Tracking makes the handler log, and the log line disables the handler while the manager is
    // still going through its list. The manager answers a change at that point with an exception.
    Log::OnMessage().Add(this, [this] { handler->SetEnabled(false); });
    EXPECT_THROW(Manager().TrackDesignEvent("any"), std::logic_error);
    RunFrames();
}

TEST_F(AnalyticsFanOut, SessionsAreNumberedAndEachMilestoneIsReportedOnce) {
    // 5.75 minutes are 345 seconds. The end is reported in seconds, while the next start carries
    // the earlier play time in minutes, 5.75.
    EXPECT_THAT(PlaySession(5.75),
                ElementsAre("Design Event GameLaunched", "Design Event Session:1:Started with data 0",
                            "Design Event Session:1:Ended with data 345"));
    // Twelve minutes pass the marks at 5 and 10. The mark at 15 is not reported although both
    // sessions together make 17.75, so the length of the single session counts.
    EXPECT_THAT(PlaySession(12),
                ElementsAre("Design Event Session:2:Started with data 5.75",
                            "Design Event Session:2:Ended with data 720", "Design Event Session_time_5 with data 720",
                            "Design Event Session_time_5", "Design Event Session_time_10 with data 720",
                            "Design Event Session_time_10"));
    RestartGame();
    EXPECT_THAT(TakeEvents(), IsEmpty()) << "Quitting after a pause ended the session again";

    Listen();
    const auto events = PlaySession(16);
    EXPECT_THAT(events, IsSupersetOf({"Design Event Session:3:Ended with data 960", "Design Event Session_time_15"}));
    // The mark at 10 was reported before the restart. Sixteen minutes pass it again, so the record
    // of reported marks must have been saved.
    EXPECT_THAT(events, Not(Contains(StartsWith("Design Event Session_time_10"))));
}

TEST_F(AnalyticsFanOut, FromTheHundredthSessionOnlyRetentionIsReported) {
    // The next session is the hundredth. Its 40 minutes would otherwise bring a start, an end and
    // the mark at 15.
    Manager().AnalyticsSaveData().SessionAmount = 99;
    Calendar::Advance(TimeSpan::FromDays(8));
    EXPECT_THAT(PlaySession(40), IsEmpty());
    // Eight days and six more make 14, the day that is reported. Day 8 brought nothing.
    Calendar::Advance(TimeSpan::FromDays(6));
    EXPECT_THAT(PlaySession(1), ElementsAre("Design Event Retention_D14", "Design Event Retention_D14"));
}

TEST_F(AnalyticsFanOut, AStalledFrameIsNotGameTime) {
    Engine::Get().Frame(2);
    // The long frame is left out altogether, not cut short: the total stays at 2 and does not
    // become 8.
    Engine::Get().Frame(6);
    EXPECT_FLOAT_EQ(Manager().AnalyticsSaveData().TotalGameTime, 2);
}

// Records event names and pauses in one list, so that their order can be compared. The remaining
// overrides do nothing.
struct Campaigns : Dasko::Sdk::IAttribution {
    using Arguments = const Dasko::Sdk::JsonMap&;

    std::vector<std::string> heard;

    void TrackEvent(const std::string& eventName, Arguments) override { heard.push_back(eventName); }
    void OnApplicationPause(bool pause) override { heard.push_back(pause ? "paused" : "resumed"); }

    bool SupportsEditor() const override { return false; }
    void Initialize(const std::string&) override {}
    void ValidateIntegration() override {}
    void SetUserIsAboveRequiredAge(bool) override {}
    void SetTermsAndConditionsAcceptance(bool) override {}
    void SetAnalyticsTrackingConsentGranted(bool) override {}
    void SetTailoredAdsConsentGranted(bool) override {}
    void TrackInAppPurchaseEvent(const Dasko::Sdk::InAppPurchase&) override {}
    void TrackAdRevenue(const Dasko::Sdk::AdRevenueData&) override {}
    void TrackEventWithPartnerParameters(const std::string&, Arguments, Arguments) override {}
};

TEST_F(AnalyticsFanOut, InTheRunningGameAttributionReachesTheSdksServices) {
    BootGame();
    const auto service = std::make_shared<Campaigns>();
    // The service joins after the boot and is still heard from, so the list is read when an event
    // is sent. The design event that follows does not reach it.
    Dasko::Sdk::SdkServices::Attribution.push_back(service);
    Manager().TrackDesignEvent("Levels:Started:5");
    Manager().TrackAttributionEvent("Level_achieved_5");
    Engine::Get().NotifyPause(true);
    EXPECT_THAT(service->heard, ElementsAre("Level_achieved_5", "paused"));
}

} // namespace
