#pragma once

#include "core/save/game_enums.h"
#include "engine/base/ref.h"

#include <string>

class Object;
class Texture;

inline namespace QuillLib {
class TranslateTMP;
}

/// How the merchant, the pedestals and the inventory all present a weapon.
namespace WeaponDisplay {

/// The whole numbers that screens show.
int Damage(WeaponType type, int level);
int FireRate(WeaponType type, int level);
/// Names the damage. Where a shot is several pellets or rockets, it says how many of them do it each.
void NameDamage(TranslateTMP& label, WeaponType type, int level);

/// The template of its display model; the golden one once it is golden.
Ref<Object> Placeholder(WeaponType type);
/// The preview's name for the model that a level has earned: "default", "level2" or "level3".
std::string PictureKey(int level);
/// A still of the weapon as it is now.
Ref<Texture> Picture(WeaponType type);

/// Grows a star from nothing. Stars that appear together are numbered from 0, and follow one another.
void PopStar(Object& star, int order = 0);

} // namespace WeaponDisplay

/// What those screens share in selling one.
namespace WeaponSale {

enum class Payment { Coins, Gems };

bool CanAfford(Payment payment, int cost);
/// Takes the price. A player who is short of it keeps everything and is offered a video instead.
bool PayOrOfferVideo(Payment payment, int cost);
/// `itemType` is "unlockWeapon", "weaponUpgrade" or "goldenWeapon".
void Report(Payment payment, int cost, const std::string& itemType, WeaponType type);

} // namespace WeaponSale
