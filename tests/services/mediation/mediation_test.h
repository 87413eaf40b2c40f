#pragma once

#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "services/mediation/max_service_provider.h"
#include "services/mediation/platform/local_mediation_sdk.h"
#include "support/game_test.h"

namespace Dasko::Sdk::MediationMax {

/// The mediation's three providers over the stand-ins, without the ad services that would drive them.
class MediationTest : public GameTest {
protected:
    using Names = std::vector<std::string>;

    MediationTest() {
        AnalyticsEventTracker::EventTracked.Add(
            this, [this](const AnalyticsEvent& event) { m_events.emplace_back(event.EventName(), event.GetData()); });
    }
    ~MediationTest() override { DaskoBridge::UseManualInitialization = false; }

    static LocalMediationSdk& Mediation() { return LocalMediationSdk::Get(); }

    void WriteCatalog(const std::string& documents) {
        WriteAsset("streaming/Dasko/Configuration/Catalog.json", "{" + documents + "}");
    }

    /// A new run, as after a crash, in which only the SDK's first phase has run.
    void Restart() {
        DaskoBridge::UseManualInitialization = true;
        CrashAndRestartGame();
        m_events.clear();
    }

    void StartProviders() {
        MaxServiceProvider module;
        rewarded = module.GetService(std::type_identity<Ads::IRewardedAdProvider>());
        interstitial = module.GetService(std::type_identity<Ads::IInterstitialAdProvider>());
        banner = module.GetService(std::type_identity<Ads::IBannerAdProvider>());
        Await(rewarded->InitializeAsync());
        Await(interstitial->InitializeAsync());
        Await(banner->InitializeAsync());
    }

    void Start() {
        Restart();
        StartProviders();
    }

    /// Throws when it fails, or has not ended within a second.
    template <class T>
    T Await(Task<T> task) {
        static_cast<void>(RunUntil([task] { return task.IsDone(); }, 1));
        return task.Result();
    }

    /// The data of the events of that name, in order.
    std::vector<JsonToken> Tracked(std::string_view name) const {
        std::vector<JsonToken> found;
        for (const auto& [eventName, data] : m_events) {
            if (eventName == name)
                found.push_back(data);
        }
        return found;
    }

    /// The SDK's log reaches the engine's with the next frame.
    Names Errors() {
        RunFrames(2);
        return TakeErrors();
    }

    std::shared_ptr<Ads::IRewardedAdProvider> rewarded;
    std::shared_ptr<Ads::IInterstitialAdProvider> interstitial;
    std::shared_ptr<Ads::IBannerAdProvider> banner;

private:
    std::vector<std::pair<std::string, JsonToken>> m_events;
};

} // namespace Dasko::Sdk::MediationMax
