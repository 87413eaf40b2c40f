/*
 * Plain values that the SDK's analytics and attribution code pass around. Each enum begins with
 * Undefined, so a zero-initialized one means that nothing was chosen.
 */
#pragma once

#include <string>

namespace Dasko::Sdk {

// GAHandler casts the game's values to this enum and to ProgressionStatus by number, so the order
// must match on both sides.
enum class ResourceFlowType { Undefined, Source, Sink };
enum class ProgressionStatus { Undefined, Start, Complete, Fail };
enum class ErrorSeverity { Undefined, Debug, Info, Warning, Error, Critical };
enum class AdAction { Undefined, Clicked, Show, FailedShow, RewardReceived, Request, Loaded };
enum class AdType { Undefined, Video, RewardedVideo, Playable, Interstitial, OfferWall, Banner };

/// What one ad impression earned.
struct AdRevenueData {
    std::string AdPlatform;
    std::string Currency;
    double Revenue = 0;
    std::string NetworkName;
    // Text, not the enum of the same name, which it hides inside this struct.
    std::string AdType;
    std::string AdGroupType;
    std::string ImpressionId;
    std::string AdPlacamentName;
    std::string AdUnitId;
    std::string AdUnitName;
    std::string AdGroupId;
    std::string AdGroupName;
    std::string AdGroupPriority;
    std::string Precision;
    std::string PlacementId;

    std::string ToString() const;
};

/// A completed purchase.
struct InAppPurchase {
    std::string ProductId;
    std::string CurrencyCode;
    double UnitPrice = 0;
    // The defaults let a purchase be made from the first three members alone, in their order.
    std::string TransactionId = {};
    std::string Payload = {};
    bool IsRestored = false;
};

} // namespace Dasko::Sdk
