#pragma once

#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/base/date_time.h"
#include "engine/base/ref.h"
#include "engine/math/math.h"

#include <memory>
#include <string>
#include <variant>
#include <vector>

class Fields;
class Reader;
class RewardBase;
class Writer;
template <class T>
struct Codec;

/// A section of the base.
struct SectionData {
    bool Unlocked = false;
    int CoinSpent = 0;

    void Describe(Fields& fields);
};

/// The trap chosen for a trap spot.
struct TrapSectionData {
    ::TrapType TrapType = ::TrapType::SPIKES;

    void Describe(Fields& fields);
};

/// Progress with one weapon.
struct WeaponData {
    bool Discovered = false;
    bool Unlocked = false;
    int Level = 0;
    int LastUpgradeWorldIndex = 0;
    bool IsGolden = false;
    int KillCount = 0;
    int RVWatchedToGold = 0;

    void Describe(Fields& fields);
};

/// What the player owns of one drone module.
struct DroneModuleData {
    static constexpr int MAX_DRONE_MODULE_LEVEL = 3;

    int Quantity = 0;
    int Level = 0;
    bool Seen = false;
    int KillCount = 0;

    void Describe(Fields& fields);
};

/// A chest's timer, and the ads watched to open it.
struct ChestData {
    bool IsChestTimerStarted = false;
    DateTime ChestOpenEndTime;
    int TotalRv = 0;
    int RvWatched = 0;

    void Describe(Fields& fields);
};

/// The player's drone.
struct DroneData {
    bool IsUnlocked = false;
    EDroneModuleType EquippedModule = EDroneModuleType::RIFLE;

    void Describe(Fields& fields);
};

/// Statistics of one world.
struct WorldData {
    int KillCount = 0;
    int MoneyEarned = 0;
    int GemEarned = 0;
    int GameOverCount = 0;

    void Describe(Fields& fields);
};

/// One of today's deals.
struct DealSaveData {
    std::string Id;
    bool Taken = false;

    void Describe(Fields& fields);
};

/// The drone modules that a random reward has drawn.
struct DroneLoot {
    EDroneModuleType ModuleType = EDroneModuleType::RIFLE;
    int Quantity = 0;

    void Describe(Fields& fields);
};

/// The random part of a reward, drawn once and kept by its owner: nothing, an amount, or drone modules.
using RewardRandomData = std::variant<std::monostate, int, DroneLoot>;

template <>
struct Codec<RewardRandomData> {
    static void Read(RewardRandomData& value, const Reader& reader);
    static void Write(const RewardRandomData& value, Writer writer);
};

/// Progress with a mission or an achievement.
struct MissionData {
    std::string MissionId;
    int Progress = 0;
    bool Claimed = false;
    bool Completed = false;
    bool NotificationShown = false;
    RewardRandomData RandomData;

    void Describe(Fields& fields);
};

/// A day of the daily reward calendar.
struct DailyRewardDayData {
    std::string RewardStandardId;
    std::string RewardVIPId;
    bool ClaimedStandard = false;
    bool ClaimedVIP = false;
    RewardRandomData RandomDataStandard;
    RewardRandomData RandomDataVIP;

    void Describe(Fields& fields);
};

/// One skin.
struct PlayerSkinData {
    bool Unlocked = false;
    bool Seen = false;

    void Describe(Fields& fields);
};

/// The tuning that the player's segment gets.
struct PlayerSegmentationTreatment {
    float ZombieHealthMultiplier = 1;
    float InterstitialCoolDown = 90;
    int RVCooldown = 0;
    float BubbleRvCoolDown = 90;
    int StarterPackVariant = 0;
    int StarterPackCoolDown = 8;
    int PremiumPackVariant = 0;
    int VipPopupCoolDown = 12;

    void Describe(Fields& fields);
};

/// The zombie-hunt race.
struct ZombieHuntData {
    bool IsZombieHuntStarted = false;
    int CurrentZombieHuntLevel = 0;
    bool IsRaceCompleted = false;
    bool IsRewardClaimed = false;
    bool FirstZombieHuntIterationDone = false;
    int NextZombieHuntStartLevel = 0;

    void Describe(Fields& fields);
};

/// The live-ops offer in progress.
struct AdaptiveIAPUserWiseData {
    int OfferTime = 0;
    DateTime PopupEndTime;
    bool IsIAPPopupShown = false;
    ::UserWiseEventType UserWiseEventType = ::UserWiseEventType::AdaptiveRV;
    int TotalRVsNeededForFreeUnlock = 0;
    int RVSwatched = 0;
    std::string AndroidID;
    std::string IOSID;
    float discountPercentage = 0;
    std::vector<std::shared_ptr<RewardBase>> rewards;

    void Describe(Fields& fields);
};

/// When and how often a popup has appeared.
struct PopupSaveData {
    DateTime LastAppearance;
    int TodayAppearanceCount = 0;
    int AppearanceCount = 0;

    void Describe(Fields& fields);
};

/// A camera set-up kept by the debug menu.
struct CameraPreset {
    std::string Name;
    Vec3 LocalPosition;
    Vec3 LocalRotation;
    float FieldOfView = 0;

    void Describe(Fields& fields);
};

/// An offer of the drone module merchant.
struct DroneModuleSellableInfo {
    EDroneModuleType ModuleType = EDroneModuleType::RIFLE;
    int Quantity = 0;
    int Price = 0;
    Ref<GCurrency> Currency;
    bool Sold = false;

    void Describe(Fields& fields);
};
