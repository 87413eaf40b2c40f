/*
 * Decides whether an ad may be shown or loaded now, from the play time, the completed levels and
 * the past impressions. FromConfig turns the config into a group for each ad type, with an on/off
 * switch, a list for showing and a list for preloading. PolicyAdBlocker then asks the switch and
 * every policy in the chosen list, and one refusal is enough. Policies copy their limits when they
 * are built but read the game state and the clock at each question, so answers change over time
 * without a rebuild.
 */
#include "services/sdk_ads/policies/ad_policies.h"

#include "engine/base/enum_names.h"
#include "services/sdk_ads/game_clock.h"
#include "services/sdk_ads/policies/ad_policy_config.h"
#include "services/sdk_ads/policies/ads_game_state.h"

namespace Dasko::Sdk::Ads {
namespace {

/// "0:05:00", or "1:2:05:00" from a day on.
std::string SpanText(int seconds) {
    // Widened before abs, because the lowest int has no positive counterpart in int.
    const std::int64_t length = std::abs(std::int64_t{seconds});
    const std::int64_t days = length / 86400;
    // The sign is written apart, so -90 gives "-0:01:30". Hours wrap at 24 because days have their
    // own field.
    return fmt::format("{}{}{}:{:02}:{:02}", seconds < 0 ? "-" : "", days > 0 ? fmt::format("{}:", days) : "",
                       length / 3600 % 24, length / 60 % 60, length % 60);
}

// Holds only for snapshots whose time comes from the same clock: one taken at 100 and read at 130
// gives 30.
double SecondsSince(const GameSessionSnapshot& snapshot) {
    return RuntimeGameClock::TimeSinceStartup() - snapshot.TimeSinceGameLaunch;
}

// Counts from the start of the game, not from when the policies were set. The ad is allowed from
// the exact second of the delay.
class GameStartupDelayPolicy final : public IAdPolicy {
public:
    explicit GameStartupDelayPolicy(int delay) : m_delay(delay) {}

    std::string Description() const override { return fmt::format("Game startup delay ({})", SpanText(m_delay)); }
    bool IsAdAllowed(const AdsGameState&) const override { return RuntimeGameClock::TimeSinceStartup() >= m_delay; }

private:
    int m_delay;
};

class XLevelsCompletedPolicy final : public IAdPolicy {
public:
    explicit XLevelsCompletedPolicy(int levelsToComplete) : m_levelsToComplete(levelsToComplete) {}

    std::string Description() const override { return fmt::format("Level startup delay ({})", m_levelsToComplete); }
    bool IsAdAllowed(const AdsGameState& state) const override {
        return state.LevelCompletedCount() >= m_levelsToComplete;
    }

private:
    int m_levelsToComplete;
};

// Passes when no ad of the type has been seen yet. With a delay of 30 and the last impression at
// 100, it refuses until 130.
class TimeSinceLastAdPolicy final : public IAdPolicy {
public:
    TimeSinceLastAdPolicy(AdType adType, int delayDuration) : m_adType(adType), m_delayDuration(delayDuration) {}

    std::string Description() const override {
        return fmt::format("Cannot show {} seconds after {}.", m_delayDuration, EnumName(m_adType));
    }
    bool IsAdAllowed(const AdsGameState& state) const override {
        const auto last = state.TryGetLastImpressionGameSnapshot(m_adType);
        return !last || SecondsSince(*last) >= m_delayDuration;
    }

private:
    AdType m_adType;
    int m_delayDuration;
};

// Compares the level count now with the count at the last impression. If that was 5 and 3 levels
// are required, it passes from 8 on. Without an impression it passes.
class LevelsSinceLastAdPolicy final : public IAdPolicy {
public:
    LevelsSinceLastAdPolicy(AdType adType, int levelsToComplete)
        : m_adType(adType), m_levelsToComplete(levelsToComplete) {}

    std::string Description() const override {
        return fmt::format("Complete {} levels since last {} impression", m_levelsToComplete, EnumName(m_adType));
    }
    bool IsAdAllowed(const AdsGameState& state) const override {
        const auto last = state.TryGetLastImpressionGameSnapshot(m_adType);
        return !last || state.LevelCompletedCount() - last->LevelsCompleted >= m_levelsToComplete;
    }

private:
    AdType m_adType;
    int m_levelsToComplete;
};

// Pauses after each full batch of impressions. With a limit of 3 and a cooldown of 600, the ads
// after impressions 1 and 2 are free, the one after the third must wait until more than 600
// seconds have passed, and then 4 and 5 are free again.
class CooldownOnXImpressionsPolicy final : public IAdPolicy {
public:
    CooldownOnXImpressionsPolicy(AdType adType, int impressionsToCooldown, int cooldownDuration)
        : m_adType(adType), m_impressionsToCooldown(impressionsToCooldown), m_cooldownDuration(cooldownDuration) {}

    std::string Description() const override {
        return fmt::format("Cooldown every {} {} ({})", m_impressionsToCooldown, EnumName(m_adType),
                           SpanText(m_cooldownDuration));
    }
    bool IsAdAllowed(const AdsGameState& state) const override {
        const auto last = state.TryGetLastImpressionGameSnapshot(m_adType);
        // The order matters: a limit of 0 turns the policy off and must be caught before the
        // modulo. The check for a last impression covers a count of 0, which would otherwise look
        // like a full batch.
        return m_impressionsToCooldown == 0 || !last ||
               state.GetAdImpressionCount(m_adType) % m_impressionsToCooldown != 0 ||
               SecondsSince(*last) > m_cooldownDuration;
    }

private:
    AdType m_adType;
    int m_impressionsToCooldown;
    int m_cooldownDuration;
};

template <class... Policy>
AdPolicyGroup::List ListOf(Policy... policies) {
    // Called without arguments it gives an empty list, which lets everything through.
    return {std::make_shared<Policy>(std::move(policies))...};
}

/// The switch and the delay of the first load are the same for every type.
template <class Config>
AdPolicyGroup MakeGroup(const Config& config, bool isFirst, AdPolicyGroup::List showPolicies) {
    AdPolicyGroup group;
    group.FeatureTogglePolicy.Enabled = config.AllowAds;
    group.CanShowPolicies = std::move(showPolicies);
    group.CanPreloadPolicies =
        ListOf(GameStartupDelayPolicy(isFirst ? config.PreloadOnboardingBootDelay : config.PreloadBootDelay));
    return group;
}

AdPolicyGroup BannerGroup(const BannerAdPolicyConfig& config, bool isFirst) {
    // Only the first session delays showing a banner. Later ones have the switch alone, though
    // preloading still has its delay.
    return MakeGroup(config, isFirst,
                     isFirst ? ListOf(GameStartupDelayPolicy(config.ShowOnboardingBootDelay)) : ListOf());
}

// All six conditions must hold together, so an interstitial also waits for the time and the levels
// after a rewarded video. The first session has its own startup delay and level count; the other
// four limits are shared.
AdPolicyGroup InterstitialGroup(const InterstitialAdPolicyConfig& config, bool isFirst) {
    return MakeGroup(
        config, isFirst,
        ListOf(GameStartupDelayPolicy(isFirst ? config.ShowOnboardingBootDelay : config.ShowBootDelay),
               TimeSinceLastAdPolicy(AdType::Interstitial, config.ShowFrequencySeconds),
               LevelsSinceLastAdPolicy(AdType::Interstitial, config.ShowFrequencyLevels),
               TimeSinceLastAdPolicy(AdType::RewardedVideo, config.ShowDelayAfterRv),
               LevelsSinceLastAdPolicy(AdType::RewardedVideo, config.ShowLevelsAfterRv),
               XLevelsCompletedPolicy(isFirst ? config.ShowOnboardingFinishLevels : config.ShowFinishLevels)));
}

// The first session changes only the preload delay here, not the cooldown.
AdPolicyGroup RewardedGroup(const RewardedAdPolicyConfig& config, bool isFirst) {
    return MakeGroup(config, isFirst,
                     ListOf(CooldownOnXImpressionsPolicy(AdType::RewardedVideo, config.ShowImprLimit,
                                                         config.ShowImprLimitCooldown)));
}

} // namespace

// The limits and the choice of session are fixed in the result. A changed config takes effect only
// through a new call and SetPolicies.
AdPolicies AdPolicies::FromConfig(const AdPolicyConfig& config, bool isFirstGameSession) {
    return {config.UseAdPolicies,
            {{AdType::Banner, BannerGroup(config.BannerAdPolicies, isFirstGameSession)},
             {AdType::Interstitial, InterstitialGroup(config.InterstitialAdPolicies, isFirstGameSession)},
             {AdType::RewardedVideo, RewardedGroup(config.RewardedAdPolicies, isFirstGameSession)}}};
}

bool PolicyAdBlocker::Allows(AdType adType, AdPolicyGroup::List AdPolicyGroup::* policies) const {
    if (!m_adPolicies)
        return false;
    // Policies that are switched off, or a type without a group, mean no restriction, unlike
    // missing policies, which refuse.
    if (!m_adPolicies->UseAdPolicies || !m_adPolicies->AdPolicyGroups.contains(adType))
        return true;
    const AdPolicyGroup& group = m_adPolicies->AdPolicyGroups.at(adType);
    const auto allows = [this](const auto& policy) { return policy->IsAdAllowed(m_gameState); };
    // A null list asks the switch alone, which is how IsAdTypeAllowed works. The lambda takes both
    // the plain pointer here and the shared pointers in the list.
    return allows(&group.FeatureTogglePolicy) && (!policies || std::ranges::all_of(group.*policies, allows));
}

std::string PolicyAdBlocker::CreateCannotShowAdMessage(AdType adType) const {
    if (!m_adPolicies)
        return "PolicyAdBlocker is not initialized.";
    if (!m_adPolicies->AdPolicyGroups.contains(adType))
        return "No policies are defined for this ad type. Something went wrong.";
    const AdPolicyGroup& group = m_adPolicies->AdPolicyGroups.at(adType);
    std::string message;
    // Covers showing and preloading together, so the same kind of policy can appear twice with
    // different delays. The text is empty if no policy in either list refuses now.
    for (const AdPolicyGroup::List* policies : {&group.CanShowPolicies, &group.CanPreloadPolicies}) {
        for (const auto& policy : *policies) {
            if (!policy->IsAdAllowed(m_gameState))
                message += (message.empty() ? "" : "\n") + policy->Description();
        }
    }
    return message;
}

} // namespace Dasko::Sdk::Ads
