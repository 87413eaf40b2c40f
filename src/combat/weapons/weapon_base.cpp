#include "combat/weapons/weapon_base.h"

// TODO: there are no weapons yet.

void WeaponBase::Describe(Fields& /*fields*/) {}
void WeaponBase::Setup(const Ref<IWeaponWielder>& /*weaponWielder*/, const Ref<IZombieKiller>& /*owner*/) {}
void WeaponBase::ApplyLevelStats() {}
void WeaponBase::ApplyLevelStats(int /*level*/) {}
void WeaponBase::SwitchInfiniteMode(bool /*isInfiniteMode*/) {}
void WeaponBase::UpgradeFireDamage() {}
void WeaponBase::UpgradeFireRate() {}
void WeaponBase::TryMakeGolden() {}
void WeaponBase::MakeGolden() {}
void WeaponBase::MakeNotGolden() {}
