#pragma once

#include "economy/products/product_holdings.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "services/analytics/dasko_tolva.h"
#include "services/sdk_ads/adverts.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"
#include "ui_framework/kit/kit_test.h"

/// The whole game with its ads, from the manager down to the stand-in pages.
class AdsTest : public KitTest {
protected:
    using Interstitial = AdManager::EInterstitialAdResult;
    using Rewarded = AdManager::ERewardedAdResult;

    /// A document for `WriteCatalog` that puts the dummy providers, whose loads take time, in place of the mediation.
    static inline const std::string kDummyAds = R"("sdk-ads-ad-provider-selection": {"ForceDummyAdsOnDevice": true})";

    AdsTest() { Dasko::Sdk::Ads::Dummy::DummyFullScreenAd::AreDetailsShown = true; }

    static AdManager& Ads() { return *Shortcuts::Get<AdManager>(); }
    static AdSettings& Pacing() { return *Shortcuts::Get<AdSettings>(); }
    static Dasko::Sdk::IAdverts& Sdk() { return *DaskoTolva::Ads(); }
    static bool IsBannerUp() { return Sdk().Banner().GetAdRect() != PixelRect(); }
    static bool Shows(std::string_view text) { return std::ranges::count(Canvases::VisibleTexts(), text) > 0; }

    /// Before the boot: the player then meets interstitials and banners too.
    void EmptyHoldings() { WriteAsset("settings/products.json", R"({"$type": "ProductSettings"})"); }

    /// Before the boot: one unit for each waterfall, and these further documents.
    void WriteCatalog(const std::string& documents) {
        WriteAsset("streaming/Dasko/Configuration/Catalog.json", "{" + documents + R"(,
            "sdk-ads-rewarded-waterfall": {"Ads": [{"AdUnitId": "best", "IsHighValue": true}], "ExtraLoadAttempts": 0},
            "sdk-ads-interstitial-waterfall": {"Ads": [{"AdUnitId": "between"}]},
            "sdk-ads-banner-waterfall": {"Ads": [{"AdUnitId": "strip"}], "DefaultBannerStyle": null}})");
    }

    void BootWithAdsLoaded() {
        BootGame();
        WaitForAds();
    }
    void WaitForAds() {
        ASSERT_TRUE(RunUntil([] { return Sdk().Rewarded().IsAdAvailable() && Sdk().Interstitial().IsAdAvailable(); }));
        RunFrames(2);
    }

    /// Taps a button of the page that is coming up, as soon as it can be pressed.
    void EndAd(std::string_view button) {
        ASSERT_TRUE(RunUntil([button] { return DaskoTolvaAdHandler::IsAdPlaying() && PressablePoint(button); }, 5));
        Tap(button);
        RunFrames(2);
    }

    static void ExpectHeld(bool held) {
        EXPECT_EQ(Time::Scale(), held ? 0 : 1);
        EXPECT_EQ(Audio::IsPaused(), held);
        EXPECT_EQ(DaskoTolvaAdHandler::IsAdPlaying(), held);
    }

    /// A callback that adds its answer to the list.
    template <class Result>
    static auto Into(std::vector<Result>& answers) {
        return [&answers](Result result) { answers.push_back(result); };
    }
};
