#pragma once

#include "remote_config/sdk_configuration/config_record.h"

// Delays are whole seconds of real time, and levels are completed levels. "Onboarding" is the first session after
// installation, and a boot delay counts from start-up.
namespace Dasko::Sdk::Ads {

struct BannerAdPolicyConfig {
    bool AllowAds = true;
    int ShowOnboardingBootDelay = 400;
    int PreloadOnboardingBootDelay = 0;
    int PreloadBootDelay = 0;

    void Describe(Configuration::ConfigFields& fields);
};

struct RewardedAdPolicyConfig {
    bool AllowAds = true;
    int ShowImprLimit = 50; ///< A cool-down starts after every so many impressions; 0 for never.
    int ShowImprLimitCooldown = 300;
    int PreloadOnboardingBootDelay = 0;
    int PreloadBootDelay = 0;

    void Describe(Configuration::ConfigFields& fields);
};

struct InterstitialAdPolicyConfig {
    bool AllowAds = true;
    int ShowOnboardingBootDelay = 300;
    int ShowBootDelay = 0;
    int ShowFrequencySeconds = 90;
    int ShowDelayAfterRv = 90;
    int ShowLevelsAfterRv = 0;
    int ShowOnboardingFinishLevels = 0;
    int ShowFinishLevels = 0;
    int ShowFrequencyLevels = 0;
    int PreloadOnboardingBootDelay = 0;
    int PreloadBootDelay = 0;

    void Describe(Configuration::ConfigFields& fields);
};

struct AdPolicyConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ad-policies"};

    /// Without it everything is allowed, and only the game's own pacing holds.
    bool UseAdPolicies = false;
    BannerAdPolicyConfig BannerAdPolicies;
    RewardedAdPolicyConfig RewardedAdPolicies;
    InterstitialAdPolicyConfig InterstitialAdPolicies;

    void Describe(Configuration::ConfigFields& fields) override;
};

} // namespace Dasko::Sdk::Ads
