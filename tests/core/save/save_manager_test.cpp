#include "core/save/save_manager.h"

#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "economy/rewards/currency_rewards.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/assets/fields.h"
#include "engine/platform/files.h"
#include "support/game_test.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* kSlot = "SaveSlot_default";
constexpr const char* kBackup = "Backup_default";

struct Medal : Described {
    int rank = 0;
    void Describe(Fields& fields) override { fields.Optional("rank", rank); }
};
REGISTER_TYPE(Medal);

class SaveTest : public GameTest {
protected:
    static SaveManager& Saves() { return SaveManager::Instance(); }
    static SaveStore Store() { return SaveStore(Shortcuts::Get<SaveSettings>()->StoreSettings()); }
    static int& Kills() { return Shortcuts::SaveData().KillCount; }
    static std::string Bytes(const char* key) { return Files::Read(Store().PathOf(key)).value(); }
    static std::optional<std::string> KeptAside(const char* key) {
        return Files::Read(Store().PathOf(key).replace_extension(".unreadable-1"));
    }

    /// Leaves 1 kill in the backup and 2 in the slot.
    void SaveTwoGenerations() {
        Kills() = 1;
        RestartGame();
        Kills() = 2;
        Saves().SaveGame();
        Files::AwaitWrites();
    }
};

TEST_F(SaveTest, AFreshSlotHasItsDefaultsAndABackup) {
    const GameSaveData& save = Shortcuts::SaveData();
    EXPECT_EQ(save.AvailableLife, -1);
    EXPECT_TRUE(save.SoundEnabled);
    EXPECT_EQ(save.SegmentationTreatment.InterstitialCoolDown, 90);
    EXPECT_EQ(save.FirstGameStartDateTime, DateTime::FromParts(2026, 3, 2, 9));
    EXPECT_EQ(save.LastWheelSpinTime, DateTime::FromParts(2026, 3, 2));
    EXPECT_EQ(save.LastShopOpenTime, DateTime());
    EXPECT_FALSE(save.IAPUserWiseData);
    EXPECT_THAT(Store().Keys(), ElementsAre(kBackup, "CurrentSlot"));
    EXPECT_THAT(Bytes(kBackup), testing::Not(HasSubstr("KillCount"))) << "It is encrypted";
}

TEST_F(SaveTest, EveryKindOfValueSurvivesARestart) {
    GameSaveData& before = Shortcuts::SaveData();
    before.AllWeaponData[WeaponType::KATANA].Level = 3;
    before.SectionData["Z1-2"] = {true, 40};
    before.NextMissionTimes = {DateTime::Now().AddSeconds(0.25)};
    before.PlayerSkillFactor = 0.1f;
    before.ActiveMissions = {std::make_shared<MissionData>(), std::make_shared<MissionData>()};
    before.ActiveMissions[0]->RandomData = 17;
    before.ActiveMissions[1]->RandomData = DroneLoot{EDroneModuleType::TESLA, 4};
    before.LastDroneModuleSellableInfos = {std::make_shared<DroneModuleSellableInfo>()};
    before.LastDroneModuleSellableInfos[0]->Currency = Shortcuts::HardCurrency();
    before.IAPUserWiseData = std::make_shared<AdaptiveIAPUserWiseData>();
    before.IAPUserWiseData->rewards = {std::make_shared<RewardCurrency>(Shortcuts::HardCurrency(), 7)};
    LoadModuleRecord<Medal>()->rank = 2;
    Shortcuts::Inventory().AddMoney(Shortcuts::WeaponTokenCurrency(), 12);
    const std::string json = Saves().SaveSlotData()->ToJson();

    Options().virtualStart = DateTime::FromParts(2027, 1, 1);
    RestartGame();

    const GameSaveData& after = Shortcuts::SaveData();
    EXPECT_EQ(Saves().SaveSlotData()->ToJson(), json);
    EXPECT_EQ(after.FirstGameStartDateTime.Year(), 2026);
    EXPECT_EQ(after.AllWeaponData.at(WeaponType::KATANA).Level, 3);
    EXPECT_EQ(after.PlayerSkillFactor, 0.1f);
    EXPECT_EQ(std::get<int>(after.ActiveMissions.at(0)->RandomData), 17);
    EXPECT_EQ(std::get<DroneLoot>(after.ActiveMissions.at(1)->RandomData).ModuleType, EDroneModuleType::TESLA);
    EXPECT_EQ(after.LastDroneModuleSellableInfos.at(0)->Currency, Shortcuts::HardCurrency());
    const auto& reward = dynamic_cast<const RewardCurrency&>(*after.IAPUserWiseData->rewards.at(0));
    EXPECT_EQ(reward.rewardType, RewardBase::RewardType::GEM);
    EXPECT_EQ(reward.Currency(), Shortcuts::HardCurrency());
    EXPECT_EQ(reward.Quantity(), 7);
    EXPECT_EQ(LoadModuleRecord<Medal>()->rank, 2);
    EXPECT_EQ(Shortcuts::Inventory().GetMoney(Shortcuts::WeaponTokenCurrency()), 12);
}

TEST_F(SaveTest, ASaveOfAnotherVersionKeepsWhatIsUnderstood) {
    constexpr const char* kLater = R"("Later":{"$type":"Later","pets":[{"name":"Rex"}]})";
    Store().Write(kSlot, fmt::format(R"({{"GameSaveData": {{"$type": "GameSaveData", "KillCount": 5, "Pets": [1],
            "CurrentWeapon": "SLINGSHOT", "LastEquippedUnlockedWeapon": "KATANA",
            "IAPUserWiseData": {{"rewards": [{{"$type": "RewardPet"}}, {{"$type": "RewardP2Bot"}}]}}}},
        "QuillLibSaveData": {{"Preferences": {{"ItemSystemSaveData": {{"$type": "Medal"}}, "OwedPrizes": null, {}}}}}}})",
                                     kLater));
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 5);
    EXPECT_EQ(Shortcuts::SaveData().AvailableEnergy, -1);
    EXPECT_EQ(Shortcuts::SaveData().CurrentWeapon, WeaponType::RIFLE);
    EXPECT_EQ(Shortcuts::SaveData().LastEquippedUnlockedWeapon, WeaponType::KATANA);
    EXPECT_EQ(Shortcuts::SaveData().IAPUserWiseData->rewards.size(), 1);
    EXPECT_THAT(TakeWarnings(), ElementsAre(HasSubstr("CurrentWeapon")));
    EXPECT_EQ(Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()), 0);
    EXPECT_EQ(OwedPrizes::Load()->TrialGames, 0);
    EXPECT_THAT(Saves().SaveSlotData()->ToJson(), HasSubstr(kLater)) << "A later build wants it back";
}

TEST_F(SaveTest, CountersAreSafeToCountOnWhateverTheFileHolds) {
    Store().Write(kSlot, R"({"GameSaveData": {"$type": "GameSaveData", "KillCount": 2147483647, "DeathCount": -7}})");
    CrashAndRestartGame();
    EXPECT_GT(++Kills(), 1'000'000);
    EXPECT_EQ(Shortcuts::SaveData().DeathCount, -7);
}

TEST_F(SaveTest, ADamagedSlotGivesWayToItsBackupAndIsKeptAside) {
    SaveTwoGenerations();
    const std::string good = Bytes(kSlot);
    std::string altered = good;
    altered[good.size() / 2] ^= 1;
    const std::string damaged[] = {
        good.substr(0, good.size() / 2),
        altered,
        "",
        Store().Encode("[1]"),
        Store().Encode(std::string(100'000, '[')),
        Store().Encode(R"({"GameSaveData": {"$type": "Medal"}})"),
        Store().Encode(R"({"GameSaveData": {"KillCount": 2}})"),
        Store().Encode(R"({"GameSaveData": {"$type": "GameSaveData", "KillCount": 1e30}})"),
        Store().Encode(R"({"GameSaveData": {"$type": "GameSaveData", "CurrentWeapon": 99}})"),
    };
    for (const std::string& bytes : damaged) {
        Files::Write(Store().PathOf(kSlot), bytes);
        CrashAndRestartGame();
        EXPECT_EQ(Kills(), 1);
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(kSlot)));
        Saves().SaveGame();
        EXPECT_EQ(KeptAside(kSlot), bytes);
        Files::Remove(Store().PathOf(kSlot).replace_extension(".unreadable-1"));
    }
}

TEST_F(SaveTest, ASlotThatTheDiskCannotReadIsReplacedAllTheSame) {
    SaveTwoGenerations();
    // A folder can be opened and not read, as a file on a bad sector.
    Store().Remove(kSlot);
    std::filesystem::create_directory(Store().PathOf(kSlot));
    CrashAndRestartGame();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(kSlot)));
    Kills() = 3;
    Saves().SaveGame();
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 3);
}

TEST_F(SaveTest, AMissingSlotGivesWayToItsBackup) {
    SaveTwoGenerations();
    Store().Remove(kSlot);
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 1);
}

TEST_F(SaveTest, WithEverythingDamagedTheGameStartsFreshAndDestroysNothing) {
    SaveTwoGenerations();
    for (const char* key : {"CurrentSlot", kSlot, kBackup})
        Files::Write(Store().PathOf(key), key);
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("CurrentSlot"), HasSubstr(kBackup), HasSubstr(kSlot)));
    RestartGame();
    EXPECT_EQ(KeptAside(kSlot), kSlot);
    EXPECT_EQ(KeptAside(kBackup), kBackup);
}

TEST_F(SaveTest, AFailedWriteIsLoggedAndLeavesThePreviousSave) {
    SaveTwoGenerations();
    Kills() = 3;
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit diskFull{100, limit.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &diskFull);
    Saves().SaveGame();
    Files::AwaitWrites();
    setrlimit(RLIMIT_FSIZE, &limit);
    RunFrames();

    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(kSlot)));
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 2);
}

TEST_F(SaveTest, ASlowDiskHoldsUpNeitherALevelNorWhatIsSavedAfterIt) {
    BootGame();
    // Whoever opens a pipe to write waits for a reader.
    const std::filesystem::path disk = Store().PathOf(kSlot) += ".tmp";
    ASSERT_EQ(mkfifo(disk.c_str(), 0600), 0);
    Kills() = 1;
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    Kills() = 2;
    Saves().SaveGame();
    Kills() = 3;
    Saves().SaveGame();
    const std::string first = Files::Read(disk).value();
    EXPECT_THAT(Store().Decode(first), HasSubstr(R"("KillCount":1,)"));
    EXPECT_THAT(Store().Read(kSlot), testing::Optional(HasSubstr(R"("KillCount":3,)")));
    RunFrames();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(kSlot))) << "A pipe cannot be synced";
}

TEST_F(SaveTest, BeingKilledDuringASaveLeavesAWholeOne) {
    SaveTwoGenerations();
    for (int round = 0; round < 12; ++round) {
        const int before = Kills();
        int saved[2];
        ASSERT_EQ(pipe(saved), 0);
        Files::AwaitWrites();
        const pid_t saver = fork();
        ASSERT_NE(saver, -1);
        if (saver == 0) {
            for (;;) {
                Shortcuts::SaveData().DeathCount = ++Kills();
                Saves().SaveGame();
                Files::AwaitWrites();
                std::ignore = write(saved[1], "", 1);
            }
        }
        close(saved[1]);
        char note = 0;
        EXPECT_EQ(read(saved[0], &note, 1), 1);
        // Real time, to spread the kills over the moments of the saves that follow.
        std::this_thread::sleep_for(std::chrono::microseconds(700 * round));
        kill(saver, SIGKILL);
        waitpid(saver, nullptr, 0);
        close(saved[0]);

        Saves().LoadSaveSlot("default");
        EXPECT_GT(Kills(), before);
        EXPECT_EQ(Shortcuts::SaveData().DeathCount, Kills());
    }
}

TEST_F(SaveTest, LeavingTheGameSavesAndComingBackDoesNot) {
    const std::pair<void (*)(), bool> cases[] = {
        {[] { Engine::Get().NotifyFocus(false); }, true},
        {[] { Engine::Get().NotifyFocus(true); }, false},
        {[] { Engine::Get().NotifyPause(true); }, true},
        {[] { Engine::Get().NotifyPause(false); }, false},
        {[] { Engine::Get().Quit(); }, true},
    };
    for (const auto& [notify, saves] : cases) {
        Saves().OnBeforeSave.Add(this, [] { throw std::runtime_error("A faulty listener"); });
        const int unsaved = ++Kills();
        notify();
        EXPECT_EQ(!TakeErrors().empty(), saves);
        CrashAndRestartGame();
        EXPECT_EQ(Kills() == unsaved, saves);
    }
}

TEST_F(SaveTest, SlotsAreChosenForTheNextStartAndRemovedWithTheirBackups) {
    SaveTwoGenerations();
    Saves().AddSlot("../second");
    Saves().SetSlotToLoadOnNextBoot("../second");
    EXPECT_THAT(Saves().GetAllSaveSlots(), ElementsAre("../second", "default"));
    EXPECT_EQ(Saves().GetActiveSlot(), "default");
    EXPECT_THROW(Saves().RemoveSlot("../second"), std::invalid_argument);

    RestartGame();
    RestartGame();
    EXPECT_EQ(Saves().GetActiveSlot(), "../second");
    EXPECT_FALSE(Store().Has("NextSlotToLoad"));
    EXPECT_EQ(Kills(), 0);

    Saves().RemoveSlot("default");
    Saves().ChangeSlot("default");
    EXPECT_EQ(Kills(), 0);
}

TEST_F(SaveTest, StartingOverLeavesOldRecordsUsable) {
    SaveTwoGenerations();
    const int& oldKills = Kills();
    Saves().ResetData();
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 5);
    EXPECT_EQ(oldKills, 2);
    CrashAndRestartGame();
    EXPECT_EQ(Kills(), 0);

    SaveTwoGenerations();
    Store().Remove(kSlot);
    Saves().RemoveAllData();
    EXPECT_EQ(Kills(), 0);
}

} // namespace
