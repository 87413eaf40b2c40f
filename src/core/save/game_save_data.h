#pragma once

#include "core/save/save_records.h"
#include "engine/assets/described.h"

#include <map>

/// The player's whole progress, reached through `Shortcuts::SaveData()`. Features read and write its fields directly;
/// the changes reach the disk with the next save. Dates are local time.
struct GameSaveData final : Described {
    // Progress
    DateTime FirstGameStartDateTime = DateTime::Now();
    std::map<EUpgradeType, int> UpgradeLevels;
    std::map<std::string, ::SectionData> SectionData; ///< By section id.
    std::map<std::string, ::TrapSectionData> TrapSectionData;
    std::map<std::string, int> NPCShooterLevel; ///< By holder id.
    std::map<std::string, int> TurretLevel;
    std::map<EDroneModuleType, DroneModuleData> DroneModulesData;
    std::map<WeaponType, WeaponData> AllWeaponData;
    std::vector<std::string> OpenedChest;
    std::vector<std::string> TurretSectionData; ///< Sections whose turret spot is set up.
    std::map<std::string, ChestData> AllChestData;

    // Weapons, lives and energy
    WeaponType CurrentWeapon = WeaponType::RIFLE;
    WeaponType LastEquippedUnlockedWeapon = WeaponType::RIFLE; ///< Never one on trial.
    int AvailableLife = -1;                                    ///< -1 until first filled.
    float LifeRefillCooldown = 0;                              ///< Seconds.
    int AvailableEnergy = -1;                                  ///< -1 until first filled.
    float EnergyRefillCooldown = 0;                            ///< Seconds.
    DateTime LastRecordedTime = DateTime::Now();               ///< Of the last life and energy bookkeeping.

    // The drone, the tutorial and timers
    ::DroneData DroneData;
    std::vector<std::string> FTUETags; ///< Tutorial steps reached.
    int BossKilledThisLevel = 0;
    bool DefaultSkinSet = false;
    DateTime LastTankUseTime;
    DateTime LastFirstFreeGemsRVTime;
    int TotalFreeGemsRV = 0;

    // Statistics
    int KillCount = 0;
    int ArenaKillCount = 0;
    int DroneKillCount = 0;
    int NPCKillCount = 0;
    int TrapKillCount = 0;
    std::vector<int> ZombieTypeKillCount; ///< Indexed by `EZombieType`.
    std::vector<WorldData> WorldsData;    ///< Indexed by world.

    // Deals, missions and daily rewards
    std::vector<std::shared_ptr<DealSaveData>> ActiveDailyDeals;
    DateTime LastDailyDealRefreshTime;
    std::vector<std::shared_ptr<MissionData>> ActiveMissions;
    std::vector<DateTime> NextMissionTimes; ///< When each mission slot refills.
    int MissionIndex = 0;
    DateTime LastDailyMissionTodayTime = DateTime::Now();
    int MissionFinishedToday = 0;
    bool MissionFTUEShown = false;
    std::map<std::string, std::shared_ptr<MissionData>> AchievementsData;
    int DailyRewardDay = 0;
    int DailyRewardWeek = 0;
    std::vector<std::shared_ptr<DailyRewardDayData>> DailyRewardData;
    DateTime LastDailyRewardClaim;

    // Popups and offers
    std::map<std::string, PopupSaveData> PopupData;
    int TryWeaponShowCount = 0;
    DateTime NextTryTankIG = DateTime::Now();

    // Settings
    bool SoundEnabled = true;
    bool HapticEnabled = true;

    // Win streak
    int StreakCount = 0;
    bool hasStreakBeenRecorded = false;
    DateTime LastStreakRefreshTime = DateTime::Now();

    // Shop
    bool FixedStarterPack = false; ///< The starter pack's coins and gems were paid.
    int NetworkReminderClaimCount = 0;
    DateTime LastShopOpenTime;

    // Debug
    std::vector<CameraPreset> CameraPresets;

    // Skins
    std::map<EPlayerSkinType, ::PlayerSkinData> PlayerSkinData;
    EPlayerSkinType CurrentPlayerSkin = EPlayerSkinType::DEFAULT;

    // The drone module merchant
    std::vector<std::shared_ptr<DroneModuleSellableInfo>> LastDroneModuleSellableInfos;
    DateTime LastDroneModuleSellableRefresh = DateTime::Now();
    int LastDroneModuleSellableWorldIndexRefresh = 0;

    // Game modes, the piggy bank and the wheel of fortune
    bool FirstBonusLevelPlayed = false;
    bool FirstInfiniteLevelPlayed = false;
    int ArenaEnterCount = 0;
    int ArenaWaveFinishedCount = 0;
    bool WofBestRewardClaimed = false;
    int PiggyBankGemAmount = 0;
    int PiggyBankStageIndex = 0;
    bool FirstTimePiggyBankScreenShown = false;
    bool PiggyBankScreenShownForCurrentLevel = false;
    bool PiggyBankDefaultGemsSet = false;
    int BotUseCount = 0;
    int InfiniteModePlayCount = 0;
    int InfiniteWaveFinishedCount = 0;
    int WheelSpinCountTotal = 0;
    int WheelSpinCountToday = 0;
    DateTime LastWheelSpinTime = DateTime::Now().Date();

    // Things shown once, and counters
    bool FirstInventoryFTUE = false;
    bool SecondInventoryFTUE = false;
    int DeathCount = 0;
    bool IsSkilledPlayer = false;
    std::vector<std::string> RoomsShown; ///< By the camera, after a last kill.
    bool ShownSurvey = false;
    bool ShownWheelOfFortune = false;
    int RVBubbleCoinWatched = 0;
    int RVBubbleGemWatched = 0;
    int PowerupUsedCount = 0;
    bool FirstWeaponUpgraded = false;
    bool FirstTimeWeaponUIClosed = false;

    // Segmentation and dynamic difficulty
    float PlayerSkillFactor = 1; ///< Scales zombie strength.
    int FailureRate = 0;
    int RVWatched = 0;              ///< Between the last two measures.
    int RVWatchedAtLastMeasure = 0; ///< The lifetime count then.
    int LastCalibrationLevel = 0;
    int RVBubbleClaimedCount = 0;
    int RetentionDay = 0;
    int Playtime = 0; ///< Seconds.
    int PlayerSegmentationIterationsDone = 0;
    int IAPsBought = 0;
    PlayerSegmentationTreatment SegmentationTreatment;

    // Adaptive offers, free uses and live-ops
    int LevelFailTimes = 0;
    bool IsRvPopupShown = false;
    int ArenaFreeAccessCount = 0;
    int FreeWheelOfFortuneSpins = 0;
    int FreePowerups = 0;
    ZombieHuntData ZombieHuntSaveData;
    int BotRvWatched = 0;
    int PowerupRvWatched = 0;
    bool IsPowerupFree = false;
    bool IsBotFree = false;
    std::shared_ptr<AdaptiveIAPUserWiseData> IAPUserWiseData; ///< Empty without an offer.
    std::shared_ptr<AdaptiveIAPUserWiseData> NextOffer;       ///< Waits for an offer that the player is earning.
    int LiveOpsEventWaiting = 0; ///< The level of the event that has loaded and not been shown; 0 for none.
    int LiveOpsEventTaken = 0;   ///< That of one that was taken while the player was still at its level.
    bool IsMerchantWeaponUnlockSuggested = false;
    int RVChestOpenedCount = 0;

    void Describe(Fields& fields) override;
};
