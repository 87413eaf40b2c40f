/*
 * Turns a weapon's type and level into the numbers, names and pictures that screens show, and
 * handles the payment side of selling one. Stats come from the weapon's template and pictures from
 * its placeholder model, chosen by the saved level and golden state. A sale goes through
 * PayOrOfferVideo, which either takes the whole price or takes nothing and offers a video. Handing
 * over the goods and calling Report are left to the caller.
 */
#include "screens/weapons/weapon_display.h"

#include "combat/weapons/weapon_base.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/tween.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/render/texture.h"
#include "screens/shop/currency_rv_popups.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/preview/ui_3d_image.h"

namespace {

// The order matters: PictureKey uses the number of finished stars as the index.
constexpr std::array kPictureKeys = {"default", "level2", "level3"};
constexpr float kStarSeconds = 0.3f;
constexpr float kSecondsBetweenStars = 0.2f;

WeaponManager& Weapons() {
    return *Shortcuts::Get<WeaponManager>();
}

Ref<GCurrency> CurrencyOf(WeaponSale::Payment payment) {
    return payment == WeaponSale::Payment::Gems ? Shortcuts::HardCurrency() : Shortcuts::MainCurrency();
}

template <class Popup>
void Offer() {
    // Where the popup doesn't exist, nothing is shown and the sale simply fails.
    if (const Ref<Popup> popup = Shortcuts::Get<Popup>())
        popup->Show();
}

} // namespace

int WeaponDisplay::Damage(WeaponType type, int level) {
    // The multiplier is applied before rounding, so the result is for display and is not the
    // damage that the template itself gives.
    return Math::RoundToInt(Weapons().GetWeaponTemplate(type)->GetDamageForLevel(level) *
                            Weapons().UIStatsMultiplier());
}

void WeaponDisplay::NameDamage(TranslateTMP& label, WeaponType type, int level) {
    const int projectiles = Weapons().GetWeaponTemplate(type)->GetProjectilesForLevel(level);
    // Any weapon other than the shotgun that fires several projectiles is described as firing
    // rockets.
    if (projectiles > 1)
        label.SetTextFast(type == WeaponType::SHOTGUN ? "ui_x_pellets_of" : "ui_x_rockets_of", projectiles);
    else
        label.SetTextFast("ui_damage");
}

int WeaponDisplay::FireRate(WeaponType type, int level) {
    return Math::RoundToInt(Weapons().GetWeaponTemplate(type)->GetFireRateForLevel(level) *
                            Weapons().UIStatsMultiplier());
}

Ref<Object> WeaponDisplay::Placeholder(WeaponType type) {
    const bool golden = Shortcuts::SaveData().AllWeaponData[type].IsGolden;
    return (golden ? Weapons().WeaponGoldenPlaceholders : Weapons().WeaponPlaceholders).at(type);
}

std::string WeaponDisplay::PictureKey(int level) {
    // The clamp lets further stars keep the last model. If a star took 5 levels, level 4 would
    // give "default", level 12 "level3", and level 17, with index 3, "level3" as well.
    return kPictureKeys[std::clamp<int>(level / WeaponManager::kLevelsPerStar, 0, kPictureKeys.size() - 1)];
}

Ref<Texture> WeaponDisplay::Picture(WeaponType type) {
    const int level = Shortcuts::SaveData().AllWeaponData[type].Level;
    if (level >= WeaponManager::kMaxLevel)
        Log::Info("Weapon Level MAX");
    const std::string key = PictureKey(level);
    if (const Ref<Texture> picture = UI3DImage::BakedTexture(Placeholder(type), key))
        return picture;
    Log::Error("Could not find specified texture of name: {}\n Using default texture...", key);
    // The fallback uses the plain placeholder even for a golden weapon, and may itself be empty if
    // that picture is absent too.
    return UI3DImage::BakedTexture(Weapons().WeaponPlaceholders.at(type), "default");
}

void WeaponDisplay::PopStar(Object& star, int order) {
    // A pop that is cut short must not leave its size as the one to return to.
    Tween::CompleteAll(star);
    // The present scale is the target, so it is read before the tween sets the star to 0. A star
    // of order 2 waits 0.4 seconds and is done at 0.7.
    Tween::Scale(star, star.LocalScale(), kStarSeconds)
        .From(0)
        .Delay(kSecondsBetweenStars * static_cast<float>(order))
        .Ease(Ease::OutBack)
        .Unscaled();
}

bool WeaponSale::CanAfford(Payment payment, int cost) {
    // Having exactly the price is enough.
    return Shortcuts::Inventory().GetMoney(CurrencyOf(payment)) >= static_cast<float>(cost);
}

// On true the money is already gone, so the caller must deliver what was bought.
bool WeaponSale::PayOrOfferVideo(Payment payment, int cost) {
    if (!CanAfford(payment, cost)) {
        payment == Payment::Gems ? Offer<GemsRVPopup>() : Offer<CoinsRVPopup>();
        return false;
    }
    Shortcuts::Inventory().RemoveMoney(CurrencyOf(payment), static_cast<float>(cost));
    return true;
}

void WeaponSale::Report(Payment payment, int cost, const std::string& itemType, WeaponType type) {
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(
        AnalyticManager::ResourceEventFlowType::Sink, payment == Payment::Gems ? "hard_currency" : "soft_currency",
        static_cast<float>(cost), itemType, Strings::ToLower(EnumName(type)));
}
