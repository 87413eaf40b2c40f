#pragma once

/// How a weapon is held. It chooses the wielder's animation controller.
enum class WeaponAnimationType { TWO_HANDED_GUN, ONE_HANDED_GUN, MELEE, THROWABLE, TURRET };

enum class WeaponHand { LEFT, RIGHT };

enum class EWeaponRarity { COMMON, RARE, EPIC, LEGENDARY, NONE };
