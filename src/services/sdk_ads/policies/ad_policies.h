#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk::Ads {

struct AdPolicyConfig;
class AdsGameState;

/// One condition for showing or loading an ad.
class IAdPolicy {
public:
    virtual ~IAdPolicy() = default;

    /// Why it refuses.
    virtual std::string Description() const = 0;
    virtual bool IsAdAllowed(const AdsGameState& gameState) const = 0;
};

class FeatureTogglePolicy final : public IAdPolicy {
public:
    bool Enabled = true;

    std::string Description() const override { return "Ad is disabled"; }
    bool IsAdAllowed(const AdsGameState&) const override { return Enabled; }
};

/// The policies of one type of ad.
struct AdPolicyGroup {
    using List = std::vector<std::shared_ptr<const IAdPolicy>>;

    Ads::FeatureTogglePolicy FeatureTogglePolicy;
    List CanShowPolicies;
    List CanPreloadPolicies;
};

struct AdPolicies {
    bool UseAdPolicies = false;
    std::map<AdType, AdPolicyGroup> AdPolicyGroups;

    static AdPolicies FromConfig(const AdPolicyConfig& config, bool isFirstGameSession);
};

/// Says whether an ad may be shown or loaded now. It refuses everything until it has been given policies.
class PolicyAdBlocker {
public:
    /// The game state must outlive the blocker.
    explicit PolicyAdBlocker(const AdsGameState& gameState) : m_gameState(gameState) {}

    void SetPolicies(AdPolicies policies) { m_adPolicies = std::move(policies); }

    bool IsAdTypeAllowed(AdType adType) const { return Allows(adType, nullptr); }
    bool CanPreloadAd(AdType adType) const { return Allows(adType, &AdPolicyGroup::CanPreloadPolicies); }
    bool CanShowAd(AdType adType) const { return Allows(adType, &AdPolicyGroup::CanShowPolicies); }
    /// A line for each policy that refuses now.
    std::string CreateCannotShowAdMessage(AdType adType) const;

private:
    bool Allows(AdType adType, AdPolicyGroup::List AdPolicyGroup::* policies) const;

    std::optional<AdPolicies> m_adPolicies;
    const AdsGameState& m_gameState;
};

/// The blocker as the service of one type of ad sees it.
class TypedAdBlocker {
public:
    TypedAdBlocker(const PolicyAdBlocker& adBlocker, AdType adType) : m_adBlocker(adBlocker), m_adType(adType) {}

    bool IsAdAllowed() const { return m_adBlocker.IsAdTypeAllowed(m_adType); }
    bool CanPreloadAd() const { return m_adBlocker.CanPreloadAd(m_adType); }
    bool CanShowAd() const { return m_adBlocker.CanShowAd(m_adType); }
    std::string CreateCannotShowAdMessage() const { return m_adBlocker.CreateCannotShowAdMessage(m_adType); }

private:
    const PolicyAdBlocker& m_adBlocker;
    AdType m_adType;
};

} // namespace Dasko::Sdk::Ads
