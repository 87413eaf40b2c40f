/*
 * Lets a playtest script sit through a full-screen ad, set what a dummy ad shows and which
 * products are held, and read the ad state. The "watch" command first makes sure that an ad is
 * playing, then waits for a button that ends it, and taps that.
 */
#include "buttons.h"
#include "core/shortcuts.h"
#include "driver.h"
#include "economy/products/product_holdings.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

#include <nlohmann/json.hpp>

namespace {

constexpr double kAppearSeconds = 1;
constexpr double kLongestAdSeconds = 10;

void Watch(Driver& driver, Arguments&) {
    if (!driver.WaitUntil(&DaskoTolvaAdHandler::IsAdPlaying, kAppearSeconds))
        Fail("no ad is showing");
    // A rewarded page has a close button too, but that one gives up the reward.
    std::optional<VisibleButton> end;
    // WaitUntil calls this repeatedly, and each call looks the button up anew, so the tap goes to
    // where it was last found.
    const auto findEnd = [&end] {
        end = FindPressable("RewardedAd/page/grant-reward-button");
        if (!end)
            end = FindPressable("InterstitialAd/page/close-button");
        return end.has_value();
    };
    if (!driver.WaitUntil(findEnd, kLongestAdSeconds) || !end)
        Fail("the ad does not end");
    driver.Tap(end->point);
    driver.Settle();
}

} // namespace

REGISTER_COMMAND("watch", Watch);
REGISTER_COMMAND("set ad details", [](Driver&, Arguments& arguments) {
    Dasko::Sdk::Ads::Dummy::DummyFullScreenAd::AreDetailsShown = arguments.Switch();
});
REGISTER_COMMAND("set product", [](Driver&, Arguments& arguments) {
    // The name is taken before the switch, in its own statement, because C++ does not fix the
    // order in which a call's arguments are evaluated.
    const std::string productId = arguments.Word();
    Shortcuts::Get<ProductHoldings>()->SetHeld(productId, arguments.Switch());
});
REGISTER_GAME_STATUS("ads", [] {
    const AdManager& ads = *Shortcuts::Get<AdManager>();
    return nlohmann::json{{"playing", DaskoTolvaAdHandler::IsAdPlaying()},
                          {"banner", ads.IsBannerActive()},
                          {"rewarded", ads.AdSaveData().RewardedAdWatched},
                          {"interstitials", ads.AdSaveData().InterstitialAdWatched}};
});
