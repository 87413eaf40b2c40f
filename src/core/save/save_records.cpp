/*
 * Gives each plain save record a single Describe that names its fields, and the serialiser goes
 * through it both to load and to store. The quoted names are the keys in the save text: a member
 * may be renamed freely, but a changed string no longer matches what existing saves hold. The
 * codec for RewardRandomData covers the one value here that has no fixed shape; MissionData and
 * DailyRewardDayData carry such values among their fields.
 */
#include "core/save/save_records.h"

#include "core/items/currency.h"
#include "economy/rewards/reward_base.h"
#include "engine/assets/fields.h"

// No tag is stored, so the kind of JSON value alone picks the alternative: null gives monostate,
// 250 gives an int of 250, and whatever is left is read as DroneLoot. A further alternative would
// need a shape that these tests can tell from the others.
void Codec<RewardRandomData>::Read(RewardRandomData& value, const Reader& reader) {
    if (reader.IsNull())
        value = std::monostate();
    else if (reader.IsNumber())
        value = reader.As<int>();
    else
        value = reader.As<DroneLoot>();
}

// Has to mirror the tests in Read. An amount of 0 is written as the number 0 and not as null, so a
// draw of zero stays distinct from no draw at all.
void Codec<RewardRandomData>::Write(const RewardRandomData& value, Writer writer) {
    if (const int* amount = std::get_if<int>(&value))
        writer.Integer(*amount);
    else if (const DroneLoot* loot = std::get_if<DroneLoot>(&value))
        WriteValue(*loot, writer);
    else
        writer.Null();
}

void SectionData::Describe(Fields& fields) {
    fields.Optional("Unlocked", Unlocked);
    fields.Optional("CoinSpent", CoinSpent);
}

void TrapSectionData::Describe(Fields& fields) {
    fields.Optional("TrapType", TrapType);
}

void WeaponData::Describe(Fields& fields) {
    fields.Optional("Discovered", Discovered);
    fields.Optional("Unlocked", Unlocked);
    fields.Optional("Level", Level);
    fields.Optional("LastUpgradeWorldIndex", LastUpgradeWorldIndex);
    fields.Optional("IsGolden", IsGolden);
    fields.Optional("KillCount", KillCount);
    fields.Optional("RVWatchedToGold", RVWatchedToGold);
}

void DroneModuleData::Describe(Fields& fields) {
    fields.Optional("Quantity", Quantity);
    fields.Optional("Level", Level);
    fields.Optional("Seen", Seen);
    fields.Optional("KillCount", KillCount);
}

// ChestOpenEndTime is stored as a point in time and not as time left, so nothing has to be updated
// while the game is closed.
void ChestData::Describe(Fields& fields) {
    fields.Optional("IsChestTimerStarted", IsChestTimerStarted);
    fields.Optional("ChestOpenEndTime", ChestOpenEndTime);
    fields.Optional("TotalRv", TotalRv);
    fields.Optional("RvWatched", RvWatched);
}

// EquippedModule holds RIFLE from the start, also while IsUnlocked is false, so its value alone
// does not tell whether there is a drone.
void DroneData::Describe(Fields& fields) {
    fields.Optional("IsUnlocked", IsUnlocked);
    fields.Optional("EquippedModule", EquippedModule);
}

// When these totals are read as part of a slot, MakeFit has already limited them: a stored
// 3000000000 arrives as 1000000000, which fits an int.
void WorldData::Describe(Fields& fields) {
    fields.Optional("KillCount", KillCount);
    fields.Optional("MoneyEarned", MoneyEarned);
    fields.Optional("GemEarned", GemEarned);
    fields.Optional("GameOverCount", GameOverCount);
}

void DealSaveData::Describe(Fields& fields) {
    fields.Optional("Id", Id);
    fields.Optional("Taken", Taken);
}

// The codec sends here what is neither null nor a number, so this record must never be stored as a
// bare number.
void DroneLoot::Describe(Fields& fields) {
    fields.Optional("ModuleType", ModuleType);
    fields.Optional("Quantity", Quantity);
}

void MissionData::Describe(Fields& fields) {
    fields.Optional("MissionId", MissionId);
    fields.Optional("Progress", Progress);
    fields.Optional("Claimed", Claimed);
    fields.Optional("Completed", Completed);
    fields.Optional("NotificationShown", NotificationShown);
    fields.Optional("RandomData", RandomData);
}

// The standard and the VIP reward each have their own id, claimed flag and draw, so that claiming
// one leaves the other as it was.
void DailyRewardDayData::Describe(Fields& fields) {
    fields.Optional("RewardStandardId", RewardStandardId);
    fields.Optional("RewardVIPId", RewardVIPId);
    fields.Optional("ClaimedStandard", ClaimedStandard);
    fields.Optional("ClaimedVIP", ClaimedVIP);
    fields.Optional("RandomDataStandard", RandomDataStandard);
    fields.Optional("RandomDataVIP", RandomDataVIP);
}

void PlayerSkinData::Describe(Fields& fields) {
    fields.Optional("Unlocked", Unlocked);
    fields.Optional("Seen", Seen);
}

// Several defaults are not zero, such as a health multiplier of 1: a record that is merely
// default-constructed is already usable tuning, whereas one filled with zeros is not.
void PlayerSegmentationTreatment::Describe(Fields& fields) {
    fields.Optional("ZombieHealthMultiplier", ZombieHealthMultiplier);
    fields.Optional("InterstitialCoolDown", InterstitialCoolDown);
    fields.Optional("RVCooldown", RVCooldown);
    fields.Optional("BubbleRvCoolDown", BubbleRvCoolDown);
    fields.Optional("StarterPackVariant", StarterPackVariant);
    fields.Optional("StarterPackCoolDown", StarterPackCoolDown);
    fields.Optional("PremiumPackVariant", PremiumPackVariant);
    fields.Optional("VipPopupCoolDown", VipPopupCoolDown);
}

void ZombieHuntData::Describe(Fields& fields) {
    fields.Optional("IsZombieHuntStarted", IsZombieHuntStarted);
    fields.Optional("CurrentZombieHuntLevel", CurrentZombieHuntLevel);
    fields.Optional("IsRaceCompleted", IsRaceCompleted);
    fields.Optional("IsRewardClaimed", IsRewardClaimed);
    fields.Optional("FirstZombieHuntIterationDone", FirstZombieHuntIterationDone);
    fields.Optional("NextZombieHuntStartLevel", NextZombieHuntStartLevel);
}

void AdaptiveIAPUserWiseData::Describe(Fields& fields) {
    fields.Optional("OfferTime", OfferTime);
    fields.Optional("PopupEndTime", PopupEndTime);
    fields.Optional("IsIAPPopupShown", IsIAPPopupShown);
    fields.Optional("UserWiseEventType", UserWiseEventType);
    fields.Optional("TotalRVsNeededForFreeUnlock", TotalRVsNeededForFreeUnlock);
    fields.Optional("RVSwatched", RVSwatched);
    fields.Optional("AndroidID", AndroidID);
    fields.Optional("IOSID", IOSID);
    // This key and the next start in lower case, unlike their neighbours. JSON keys are
    // case-sensitive, so evening them out would cut the link to stored offers.
    fields.Optional("discountPercentage", discountPercentage);
    fields.Optional("rewards", rewards);
}

void PopupSaveData::Describe(Fields& fields) {
    fields.Optional("LastAppearance", LastAppearance);
    fields.Optional("TodayAppearanceCount", TodayAppearanceCount);
    fields.Optional("AppearanceCount", AppearanceCount);
}

void CameraPreset::Describe(Fields& fields) {
    fields.Optional("Name", Name);
    fields.Optional("LocalPosition", LocalPosition);
    fields.Optional("LocalRotation", LocalRotation);
    fields.Optional("FieldOfView", FieldOfView);
}

void DroneModuleSellableInfo::Describe(Fields& fields) {
    fields.Optional("ModuleType", ModuleType);
    fields.Optional("Quantity", Quantity);
    fields.Optional("Price", Price);
    fields.Optional("Currency", Currency);
    fields.Optional("Sold", Sold);
}
