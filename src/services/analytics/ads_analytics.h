#pragma once

#include <string>

namespace Dasko::Sdk {

enum class AdUnavailableReason;

/// The SDK's own analytics of ads.
// TODO: nothing is tracked yet, nor is the lifetime count of videos kept that segments and difficulty go by.
class AdsAnalytics {
public:
    void UserTriesToShowAnAd(const std::string& /*placementName*/, const std::string& /*adTypeName*/) {}
    void AdProviderShowRequest(const std::string& /*placementName*/, const std::string& /*adTypeName*/) {}
    void AdShowFailed(const std::string& /*placementName*/, AdUnavailableReason /*reason*/,
                      const std::string& /*adTypeName*/) {}
};

} // namespace Dasko::Sdk
