/*
 * Lists the fields of the ad policy settings by name for the config system. There is one record
 * for each ad type and a root that holds all three, from which AdPolicies::FromConfig builds its
 * policies.
 */
#include "services/sdk_ads/policies/ad_policy_config.h"

#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Ads {

using Configuration::ConfigFields;

void BannerAdPolicyConfig::Describe(ConfigFields& fields) {
    fields.Add("AllowAds", AllowAds);
    // Used for the first session only; banners have no show delay for later ones.
    fields.Add("ShowOnboardingBootDelay", ShowOnboardingBootDelay);
    fields.Add("PreloadOnboardingBootDelay", PreloadOnboardingBootDelay);
    fields.Add("PreloadBootDelay", PreloadBootDelay);
}

void RewardedAdPolicyConfig::Describe(ConfigFields& fields) {
    fields.Add("AllowAds", AllowAds);
    // Counts impressions between cooldowns, and 0 turns the cooldown off.
    fields.Add("ShowImprLimit", ShowImprLimit);
    fields.Add("ShowImprLimitCooldown", ShowImprLimitCooldown);
    fields.Add("PreloadOnboardingBootDelay", PreloadOnboardingBootDelay);
    fields.Add("PreloadBootDelay", PreloadBootDelay);
}

void InterstitialAdPolicyConfig::Describe(ConfigFields& fields) {
    fields.Add("AllowAds", AllowAds);
    fields.Add("ShowOnboardingBootDelay", ShowOnboardingBootDelay);
    fields.Add("ShowBootDelay", ShowBootDelay);
    // This and ShowFrequencyLevels count from the last interstitial, while the two AfterRv fields
    // count from the last rewarded video.
    fields.Add("ShowFrequencySeconds", ShowFrequencySeconds);
    fields.Add("ShowDelayAfterRv", ShowDelayAfterRv);
    fields.Add("ShowLevelsAfterRv", ShowLevelsAfterRv);
    fields.Add("ShowOnboardingFinishLevels", ShowOnboardingFinishLevels);
    fields.Add("ShowFinishLevels", ShowFinishLevels);
    fields.Add("ShowFrequencyLevels", ShowFrequencyLevels);
    fields.Add("PreloadOnboardingBootDelay", PreloadOnboardingBootDelay);
    fields.Add("PreloadBootDelay", PreloadBootDelay);
}

void AdPolicyConfig::Describe(ConfigFields& fields) {
    // When false, PolicyAdBlocker allows every type, whatever the three records below say,
    // AllowAds included.
    fields.Add("UseAdPolicies", UseAdPolicies);
    fields.Add("BannerAdPolicies", BannerAdPolicies);
    fields.Add("RewardedAdPolicies", RewardedAdPolicies);
    fields.Add("InterstitialAdPolicies", InterstitialAdPolicies);
}

} // namespace Dasko::Sdk::Ads
