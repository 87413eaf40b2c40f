#pragma once

#include "core/settings_asset.h"
#include "engine/base/event.h"

#include <map>
#include <set>

/// The identifiers that screens ask about.
namespace Products {

inline constexpr const char* kVipSubscription = "vip_subscription";
inline constexpr const char* kStarterPack = "starter_pack";
inline constexpr const char* kPremiumPack = "premium_pack";
inline constexpr const char* kProPack = "pro_pack";
inline constexpr const char* kCharacterPackOne = "character_pack_one";
inline constexpr const char* kWeaponPackOne = "weapon_pack_one";

} // namespace Products

/// There is no store: this asset says what every player holds.
class ProductSettings : public SettingsAssetSingleton<ProductSettings> {
public:
    std::vector<std::string> HeldProducts;
    /// Holding any of these switches off interstitials and banners.
    std::vector<std::string> NoAdsProducts;

private:
    void Describe(Fields& fields) override;
};

/// Answers which products the player holds, at any time after start-up.
///
///     if (Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription)) ...
class ProductHoldings : public Referable {
public:
    static void RunOnStart();

    explicit ProductHoldings(const ProductSettings& settings);

    bool Holds(std::string_view productId) const { return m_held.contains(productId); }
    /// The no-ads entitlement. It does not touch the videos that the player asks for.
    bool HoldsNoAds() const;
    const std::vector<std::string>& NoAdsProducts() const { return m_noAdsProducts; }

    /// The callback hears true when the player comes to hold the product, and false when it is lost.
    void RegisterCallback(const std::string& productId, Delegate<bool> callback);
    void UnregisterCallback(const std::string& productId, const Delegate<bool>& callback);

    /// Lasts for this run only.
    void SetHeld(const std::string& productId, bool held);

private:
    std::set<std::string, std::less<>> m_held;
    std::vector<std::string> m_noAdsProducts;
    std::map<std::string, Event<bool>> m_callbacks;
};
