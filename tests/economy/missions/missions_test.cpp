/*
 * Follows missions and achievements from their definition to the payout: which become active, what
 * their handlers count and how the menu pays them. A definition holds a handler prototype and a
 * reward, and the manager pairs each active record in the save with a running handler. The lists
 * are read from assets at the start, so a test that wants its own writes them and restarts. Other
 * tests run a single handler by itself or tap through the daily menu, and some end the game in the
 * middle of a claim to see that nothing is lost.
 */
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/missions/mission_manager.h"
#include "economy/rewards/currency_rewards.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/serial.h"
#include "engine/assets/type_registry.h"
#include "engine/base/strings.h"
#include "engine/platform/preferences.h"
#include "screens/missions/mission_screen.h"
#include "screens/screen_test.h"
#include "services/notifications/notification_manager.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

#include <deque>
#include <fmt/ranges.h>
#include <set>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* kCoins = R"({"$type": "RewardCurrency", "m_currency": "coins", "m_quantity": 40})";
constexpr const char* kKill = R"("$type": "MissionHandlerKillZombie", "m_goal": 2)";

// The type is placed inside braces added here, so it is passed as bare fields, while the reward is
// a whole object. By default the mission asks for two kills.
std::string Mission(std::string_view id, std::string_view type = kKill, std::string_view reward = kCoins) {
    return fmt::format(R"({{"UniqueId": "{}", "MissionDifficulty": "Hard", "Type": {{{}}}, "Reward": {}}})", id, type,
                       reward);
}

// A killer other than the player, for kills that must not be credited to the player.
struct Bystander : Referable, IZombieKiller {
    void OnKillZombie(ZombieInfo&) override {}
};

class MissionsTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static MissionManager& Missions() { return *Shortcuts::Get<MissionManager>(); }
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    // The record in the save is the key to its handler. An index beyond the active missions throws
    // instead of returning a wrong one.
    static MissionHandlerPtr Active(std::size_t index) {
        return Missions().MissionDataToHandler().Find(*Save().ActiveMissions.at(index));
    }
    static std::vector<std::string> ActiveIds() {
        std::vector<std::string> ids;
        for (const auto& data : Save().ActiveMissions)
            ids.push_back(data->MissionId);
        return ids;
    }

    void Restart() {
        RestartGame();
        Boot();
    }

    /// Begins again with these lists, in both modes.
    void UseLists(const std::vector<std::string>& main, const std::vector<std::string>& repeatable = {}) {
        const auto file = [](const auto& list) {
            return fmt::format(R"({{"MissionDefinitions": [{}]}})", fmt::join(list, ","));
        };
        for (const std::string mode : {"daily", "sets"}) {
            WriteAsset("missions/" + mode + "_main.json", file(main));
            WriteAsset("missions/" + mode + "_repeatable.json", file(repeatable));
        }
        // Old records and pending waits would otherwise occupy the places meant for the new lists.
        Save().ActiveMissions.clear();
        Save().NextMissionTimes.clear();
        // A positive index goes back to the start of the list, but a negative one is kept, so that
        // a test can begin with a broken save such as -7.
        Save().MissionIndex = std::min(Save().MissionIndex, 0);
        Restart();
    }

    /// A running handler outside any manager.
    MissionHandlerPtr Goal(std::string_view kind, std::string_view fields = R"("m_goal": 9)") {
        auto& definition = m_definitions.emplace_back();
        Serial::FromJson(Mission("goal", fmt::format(R"("$type": "MissionHandler{}", {})", kind, fields)), definition);
        // Works on a clone with a new record, which leaves the prototype in the definition
        // untouched.
        const MissionHandlerPtr handler = definition.Type->Clone();
        handler->Setup(definition, MissionHandler::NewRecord(definition));
        handler->Start();
        return handler;
    }

    // Passing the whole goal as progress completes a mission in one step.
    static void Finish(const MissionHandlerPtr& handler) { handler->UpdateMissionProgress(handler->Goal()); }

    void OpenMenu() {
        UIViewManager::ShowView("DailyMenu");
        RunSeconds(0.5);
    }

    // A deque, because adding at its end leaves references to earlier definitions valid, and the
    // handlers are set up with such references. A vector would move its elements as it grows.
    std::deque<MissionList::MissionDefinition> m_definitions;
};

TEST_F(MissionsTest, MissionsComeInOrderThenRepeatAndWaitLongerEachTime) {
    // The crossbow is not unlocked yet, so this mission cannot be started and is passed over.
    const auto lockedWeapon = R"("$type": "MissionHandlerKillZombieWeapon", "m_weaponType": "CROSSBOW")";
    UseLists({Mission("a"), Mission("skipped", lockedWeapon), Mission("b")}, {Mission("again")});
    // There are three places. The main list fills them first and the repeatable one supplies the
    // rest.
    EXPECT_THAT(ActiveIds(), ElementsAre("a", "b", "again"));

    // The wait grows from 5 minutes to 60 and 360 and then stays at its last value. Each one is
    // probed 0.1 minutes before its end and 0.1 after.
    for (const int minutes : {5, 60, 360, 360}) {
        Missions().FinishQuest(Active(0));
        Calendar::Advance(TimeSpan::FromMinutes(minutes - 0.1));
        RunFrames();
        EXPECT_EQ(ActiveIds().size(), 2u) << minutes;
        Calendar::Advance(TimeSpan::FromMinutes(0.2));
        RunFrames();
        ASSERT_EQ(ActiveIds().size(), 3u) << minutes;
    }
    // Three of one id count apart.
    Finish(Active(1));
    EXPECT_THAT(Missions().GetFinishedQuests(), ElementsAre(Active(1)));
    // Without a last day on record the restart counts as a new day. That clears today's tally but
    // must not lose the finished mission.
    Save().LastDailyMissionTodayTime = {};
    Restart();
    EXPECT_EQ(Save().MissionFinishedToday, 0);
    EXPECT_THAT(Missions().GetFinishedQuests(), ElementsAre(Active(1)));
}

TEST_F(MissionsTest, OddSettingsAndSavesStillGiveMissionsOrQuietlyNone) {
    // Both the choice of list and the index are out of range here, and the missions still have to
    // come from the start of the main list.
    Parameters().MissionList.SetValue("MissionList", -3, true);
    Save().MissionIndex = -7;
    UseLists({Mission("a"), Mission("b")});
    EXPECT_THAT(ActiveIds(), ElementsAre("a", "b"));

    // With no waits configured, five minutes are used.
    Set(Parameters().DailyMissionCooldown, {});
    Missions().FinishQuest(Active(0));
    EXPECT_NEAR((Save().NextMissionTimes.at(0) - DateTime::Now()).TotalMinutes(), 5, 0.1);

    // The other mission has moved up to place 0. No list knows its new id, so the restart drops
    // it, and with the main list used up and no repeatable ones nothing takes its place.
    Save().ActiveMissions.at(0)->MissionId = "gone";
    Restart();
    EXPECT_THAT(ActiveIds(), IsEmpty());
}

TEST_F(MissionsTest, OneThatIsNoLongerOfferedCanBeClaimedIfItIsDone) {
    Save().ActiveMissions.clear();
    for (const char* id : {"shotgun_60", "infinite_waves_6"})
        Save().ActiveMissions.push_back(std::make_shared<MissionData>(MissionData{.MissionId = id}));
    // Only the first record is complete. That is what keeps it for claiming, while the unfinished
    // one is removed on the restart.
    Save().ActiveMissions.front()->Progress = 60;
    Save().ActiveMissions.front()->Completed = true;
    Restart();
    EXPECT_THAT(ActiveIds(), testing::Contains("shotgun_60"));
    EXPECT_THAT(ActiveIds(), testing::Not(testing::Contains("infinite_waves_6")));
    EXPECT_TRUE(Active(0)->IsWaitingToBeClaimed());
}

TEST_F(MissionsTest, APrizeIsTheSameAfterARestart) {
    UseLists({Mission("a")});
    // Restarts between the two rounds, so a conversion of the authored 40 coins into 20 gems that
    // was applied again on loading would show up.
    for (int run = 0; run < 2; ++run, Restart()) {
        const auto& reward = dynamic_cast<const RewardCurrency&>(*Active(0)->MissionDefinition().Reward);
        EXPECT_EQ(reward.Currency(), Shortcuts::HardCurrency()) << run;
        EXPECT_EQ(reward.Quantity(), 20) << run;
    }
    Set(Parameters().MissionsRewards, "2_3");
    EXPECT_EQ(Active(0)->MissionDefinition().GetRewardAmount(), 5);
    // Zeros switch the replacement off, and after a restart the authored 40 is back.
    Parameters().MissionsRewards.SetValue("MissionsRewards", std::string("0_0_0"), true);
    Restart();
    EXPECT_EQ(Active(0)->MissionDefinition().Reward->GetAmount({}), 40);
}

TEST_F(MissionsTest, EachKindOfKillCountsOnlyItsOwn) {
    // The expected counts below follow the order of this list.
    const std::vector<MissionHandlerPtr> goals = {
        Goal("KillZombie"),
        Goal("KillSpecificZombie", R"("m_zombieType": "FAT")"),
        Goal("KillZombieWeapon", R"("m_weaponType": "RIFLE")"),
        Goal("KillZombieWeapon", R"("m_weaponType": "UZI")"),
        Goal("KillDynamiteInfinite"),
        Goal("KillZombieByTrap"),
        Goal("KillZombieByDrone"),
        Goal("KillZombieInArena"),
        Goal("FinishLevel"),
        Goal("FinishArenaWaves"),
    };
    // The fat zombie goes to the ally and the two normal ones to the player, which separates goals
    // that count anybody's kills from those that count only the player's.
    Bystander ally;
    StartWaves("2:nor_1:fat_A");
    // All three have to be present before the loop, or a late one would escape the counting.
    ASSERT_TRUE(RunUntil([] { return Zombies().size() == 3; }));
    for (const ZombiePtr& zombie : Zombies()) {
        const bool fat = zombie->ZombieType == EZombieType::FAT;
        zombie->KilledByDynamite = true;
        zombie->ShotLaunched(std::numeric_limits<float>::max());
        zombie->Hit(fat ? Ref<IZombieKiller>(&ally) : &Player());
    }
    ASSERT_TRUE(RunUntil([] { return State() == VICTORY; }));
    std::vector<int> counts;
    for (const MissionHandlerPtr& goal : goals)
        counts.push_back(goal->MissionData().Progress);
    // Any kill counts 3 and the fat kind 1, the ally's included. Rifle and dynamite give 2, as the
    // ally's kill is left out. The other weapon, trap, drone and arena goals stay at 0, and the
    // victory adds one finished level.
    EXPECT_THAT(counts, ElementsAre(3, 1, 2, 0, 2, 0, 0, 0, 1, 0));
}

TEST_F(MissionsTest, AWaveIsReachedByTheEndOfARunThatBeganIt) {
    // The index counts from zero, so the wave now running has the number one higher.
    const int wave = Shortcuts::Get<InfiniteModeWaveLogic>()->WaveIndex() + 1;
    const auto reached = Goal("InfiniteReachWave", fmt::format(R"("m_waveToReach": {})", wave));
    const auto beyond = Goal("InfiniteReachWave", fmt::format(R"("m_waveToReach": {})", wave + 1));
    EXPECT_FALSE(reached->IsFinished());
    // Ending the run is enough: the wave that had begun counts without being cleared, and the one
    // after it does not.
    Shortcuts::Get<InfiniteMode>()->OnEndInfiniteMode();
    EXPECT_TRUE(reached->IsFinished());
    EXPECT_FALSE(beyond->IsFinished());
}

TEST_F(MissionsTest, AWorldIsFinishedByItsLastVictory) {
    const MissionHandlerPtr goal = Goal("FinishWorld", R"("m_goal": 5, "m_targetWorld": "one")");
    // The world ends with index 9. The checks at the top of the second round show that the victory
    // at index 8 has not finished it yet.
    for (const int index : {8, 9}) {
        EXPECT_TRUE(goal->CanStartQuest());
        EXPECT_FALSE(goal->IsFinished());
        StartLevel(index);
        Enter(VICTORY);
        Enter(LOBBY);
    }
    EXPECT_TRUE(goal->IsFinished());
    EXPECT_FALSE(goal->CanStartQuest());
    // A goal made after the victory is finished from the outset, so it reads the state of the
    // world and does not depend on having seen the event.
    EXPECT_TRUE(Goal("FinishWorld", R"("m_targetWorld": "one")")->IsFinished());
}

TEST_F(MissionsTest, ImpossibleMissionsAreNotOffered) {
    // Turret and trap spots are sections too.
    EXPECT_TRUE(Goal("UnlockSection", R"("m_goal": 4)")->CanStartQuest());
    // Four sections are left to unlock, so a goal of 4 can be met and one of 5 cannot.
    EXPECT_FALSE(Goal("UnlockSection", R"("m_goal": 5)")->CanStartQuest());

    const auto unlock = Goal("UnlockWeapon", R"("m_anyWeapon": true)");
    const auto upgrade = Goal("UpgradeWeapon", R"("m_anyWeapon": true)");
    for (const WeaponType type : Weapons().InventoryWeaponOrder) {
        // Dynamite has no part in these goals: they end as soon as the other weapons are unlocked
        // and at the top.
        if (type == WeaponType::DYNAMITE)
            continue;
        EXPECT_TRUE(upgrade->CanStartQuest());
        Weapons().UnlockWeapon(type);
        // Level 3 is the last one. Until the final weapon has reached it, the check above still
        // finds something to upgrade.
        Save().AllWeaponData[type].Level = 3;
    }
    EXPECT_TRUE(unlock->IsFinished());
    EXPECT_FALSE(unlock->CanStartQuest());
    EXPECT_FALSE(upgrade->CanStartQuest());

    const auto upgrades = Shortcuts::Get<UpgradeSystem>();
    upgrades->SetUpgradeLevel(EUpgradeType::PLAYER_HEALTH,
                              upgrades->GetUpgradeMaxLevel(EUpgradeType::PLAYER_HEALTH) - 3);
    const auto health = Goal("Upgrade", R"("m_goal": 2, "m_upgradeType": "PLAYER_HEALTH")");
    EXPECT_TRUE(health->CanStartQuest());
    // The speed upgrade is there to be ignored; after one of each the progress is 1.
    upgrades->Upgrade(EUpgradeType::PLAYER_SPEED, true);
    upgrades->Upgrade(EUpgradeType::PLAYER_HEALTH, true);
    EXPECT_EQ(health->MissionData().Progress, 1);
    EXPECT_FALSE(health->CanStartQuest());
}

TEST_F(MissionsTest, AWeaponUpgradeGoalIsCappedOnceAndNeverNegative) {
    Save().AllWeaponData[WeaponType::RIFLE].Level = 1;
    UseLists({Mission("a", R"("$type": "MissionHandlerUpgradeWeapon", "m_goal": 5, "m_weaponType": "RIFLE")")});
    // From level 1 to the top at 3 there are two steps, so the authored goal of 5 is cut to 2.
    EXPECT_EQ(Active(0)->Goal(), 2);
    Weapons().UpgradeWeapon(WeaponType::RIFLE);
    // One step is left now. Cutting the goal anew on loading would make it 1, which the progress
    // already equals, and the mission would finish too early.
    Restart();
    EXPECT_EQ(Active(0)->Goal(), 2);
    EXPECT_FALSE(Active(0)->IsFinished());

    // A level beyond the top leaves a negative number of steps, which has to end as a goal of
    // zero.
    Save().AllWeaponData[WeaponType::RIFLE].Level = 9;
    EXPECT_EQ(Goal("UpgradeWeapon", R"("m_goal": 2, "m_anyWeapon": true)")->Goal(), 0);
}

TEST_F(MissionsTest, LoadingTheBaseCountsAsNeitherRepairsNorNewRooms) {
    UseLists({Mission("a", R"("$type": "MissionHandlerRepairBarricade", "m_goal": 50)"),
              Mission("b", R"("$type": "MissionHandlerUnlockSection", "m_goal": 3)")});
    Section::Find("Z1-2")->UnlockSection();
    Player().OnSectionUnlocked(*Section::Find("T1-1"));
    RunSeconds(1);
    // Taken before the restart. Loading puts the rooms and barricades back in place, and if that
    // raised the usual events both numbers would grow.
    const int repairs = Active(0)->MissionData().Progress;
    const int rooms = Active(1)->MissionData().Progress;
    // Two unlocks were reported above, and at most one of them may count as a new room.
    EXPECT_LE(rooms, 1);
    Restart();
    RunSeconds(1);
    EXPECT_EQ(Active(0)->MissionData().Progress, repairs);
    EXPECT_EQ(Active(1)->MissionData().Progress, rooms);
    // A real repair still has to count; otherwise the equal numbers above could come from a
    // handler that had stopped listening.
    Shortcuts::Get<BarricadeManager>()->RepairAll();
    EXPECT_GT(Active(0)->MissionData().Progress, repairs);
}

TEST_F(MissionsTest, AchievementsStartFromLifetimeCountsAndKeepTheirPowerups) {
    Save().KillCount = 120;
    // An achievement that no definition knows, which the restart must survive.
    Save().AchievementsData["retired"] = std::make_shared<MissionData>();
    Player().OnPowerupUsed();
    Player().OnPowerupUsed();
    Restart();
    EXPECT_EQ(Save().AchievementsData.at("hunter_1")->Progress, 120);
    // These two uses were counted before the restart and must not be reset by it.
    EXPECT_EQ(Save().AchievementsData.at("powered_1")->Progress, 2);

    // The cards are in the authored order, but for the finished and the claimed.
    Save().AchievementsData.at("forest")->Progress = 1;
    Save().AchievementsData.at("hunter_1")->Claimed = true;
    OpenMenu();
    Tap("AchievementsTab");
    std::vector<std::string> expected;
    for (const auto& definition : Shortcuts::Get<AchievementList>()->AchievementsDefinitions)
        expected.push_back(definition.UniqueId);
    // Repeats the expected sorting with stable partitions, so the rest keep their authored order:
    // first the finished "forest" moves to the front, then the claimed "hunter_1" to the end.
    std::ranges::stable_partition(expected, [](const auto& id) { return id == "forest"; });
    std::ranges::stable_partition(expected, [](const auto& id) { return id != "hunter_1"; });
    std::vector<std::string> cards;
    for (const Ref<Object>& card : Part("DailyMenu", "List")->Children())
        cards.push_back(card->Name());
    EXPECT_EQ(cards, expected);
}

TEST_F(MissionsTest, TheShippedGoalsUseEveryKindAndReadWellInBothLanguages) {
    std::vector<const std::vector<MissionList::MissionDefinition>*> lists = {
        &Shortcuts::Get<AchievementList>()->AchievementsDefinitions};
    for (const char* name : {"daily_main", "daily_repeatable", "sets_main", "sets_repeatable"})
        lists.push_back(&Assets::Load<MissionList>(name)->MissionDefinitions);
    std::set<std::string> registered;
    // Creates one object of each registered record type and keeps those that are mission handlers,
    // so a newly added kind is covered without a change here.
    for (const TypeInfo* type : TypeRegistry::All()) {
        if (type->kind == TypeInfo::Kind::Record && dynamic_cast<MissionHandler*>(type->create().get()))
            registered.insert(type->type->name());
    }
    std::set<std::string> kinds;
    for (const auto* list : lists) {
        for (const auto& definition : *list) {
            const MissionHandler& prototype = *definition.Type;
            kinds.insert(typeid(prototype).name());
            // A brace left in the text would be a placeholder that was never filled in.
            EXPECT_THAT(prototype.GetDescription(), testing::Not(testing::HasSubstr("{"))) << definition.UniqueId;
            EXPECT_NO_THROW(MissionHandler::NewRecord(definition)) << definition.UniqueId;
        }
    }
    // Equality works in both directions: a registered kind that no list uses fails just like a
    // used one that is not registered.
    EXPECT_EQ(kinds, registered);

    // The language update picks up this preference, so it has to be set first. The ending then
    // shows that the weapon's name inside the sentence is translated too.
    Preferences::SetString(I18n::kOverrideLanguageKey, "French");
    I18n::UpdateLanguage();
    EXPECT_THAT(Goal("UnlockWeapon", R"("m_weaponType": "CROSSBOW")")->GetDescription(), testing::EndsWith("arbalète"));
}

TEST_F(MissionsTest, ThreeThatAPlayerLeavesAloneNeverFillAllThePlaces) {
    // With three places, two such missions still leave one free. The repeatable lists may hold
    // none, since a mission that comes again could end up in all three.
    for (const auto& [name, most] : {std::pair("daily_main", 2), {"daily_repeatable", 0}, {"sets_repeatable", 0}}) {
        const auto left =
            std::ranges::count_if(Assets::Load<MissionList>(name)->MissionDefinitions, [](const auto& definition) {
                const MissionHandler& goal = *definition.Type;
                const std::string kind = Strings::TypeName(typeid(goal));
                // The names are matched by their parts, so "Arena" covers both the kills and the
                // waves there, and "Infinite" covers the dynamite goal as well.
                return std::ranges::any_of(std::array{"Arena", "Infinite", "KillZombieWeapon"},
                                           [&](const char* part) { return Strings::Contains(kind, part); });
            });
        EXPECT_LE(left, most) << name;
    }
}

TEST_F(MissionsTest, AClaimPaysOnceOnASecondTapAndInFullWhenTheGameEndsInIt) {
    UseLists({Mission("a"), Mission("b")});
    Finish(Active(0));
    Finish(Active(1));
    const float gems = Gems();
    OpenMenu();
    const auto card = Part("DailyMenu", "a")->GetComponent<MissionWidget>();
    // Two direct calls within one frame, which no block on touches can keep apart. Only the first
    // may pay.
    card->CollectReward();
    card->CollectReward();
    ASSERT_TRUE(RunUntil([] { return ActiveIds().size() == 1; }));
    // It is shrinking now, and input is free again before it has gone.
    RunSeconds(0.25);
    card->CollectReward();
    RunSeconds(3);
    // Three calls on one card have paid its 20 gems once.
    EXPECT_EQ(Gems(), gems + 20);

    Tap("Collect");
    // The restart comes 0.2 seconds into the payout. The full 20 must still arrive, and the
    // mission must not come back to be claimed again.
    RunSeconds(0.2);
    Restart();
    EXPECT_EQ(Gems(), gems + 40);
    EXPECT_THAT(ActiveIds(), IsEmpty());
}

TEST_F(MissionsTest, PartsOfAFullModuleArePaidInCoins) {
    UseLists({Mission("a", kKill, R"({"$type": "RewardDroneModule", "m_droneModuleType": "TESLA", "m_quantity": 6})")});
    Finish(Active(0));
    // The module becomes full only after the mission is done, so the prize has to be exchanged at
    // the time it is shown.
    Save().DroneModulesData[EDroneModuleType::TESLA].Level = DroneModuleData::MAX_DRONE_MODULE_LEVEL;
    const float coins = Coins();
    OpenMenu();
    // Taken before the tap, so that the card's promise can be held against the coins really paid.
    const std::vector<std::string> shown = Canvases::VisibleTexts();
    Tap("Collect");
    RunSeconds(4);
    ASSERT_GT(Coins(), coins);
    EXPECT_THAT(shown, testing::Contains(fmt::format("x{}", Coins() - coins)));
}

TEST_F(MissionsTest, DronePartsArePaidInFullWhenTheGameEndsInMidCount) {
    UseLists({Mission("a", kKill, R"({"$type": "RewardDroneModule", "m_droneModuleType": "TESLA", "m_quantity": 6})")});
    Finish(Active(0));
    OpenMenu();
    Tap("Collect");
    // Straight after the tap the parts are still being counted in, so fewer than 6 are there. The
    // restart has to make up the difference.
    EXPECT_LT(Save().DroneModulesData[EDroneModuleType::TESLA].Quantity, 6);
    Restart();
    EXPECT_EQ(Save().DroneModulesData[EDroneModuleType::TESLA].Quantity, 6);
    EXPECT_THAT(ActiveIds(), IsEmpty());
}

TEST_F(MissionsTest, APrizeThatEndsAtOnceFreesInputAndItsCardCanBeTakenInMidShrink) {
    // Without a wait the next mission arrives while the collected card is still shrinking, and the
    // card has to be ready for it.
    Parameters().DailyMissionCooldown.SetValue("DailyMissionCooldown", std::vector<int>{0}, true);
    UseLists({Mission("a", kKill, R"({"$type": "RewardSkin", "m_playerSkinType": "GALAXY"})")}, {Mission("again")});
    Finish(Active(0));
    OpenMenu();
    Tap("Collect");
    RunSeconds(1);
    EXPECT_TRUE(Save().PlayerSkinData[EPlayerSkinType::GALAXY].Unlocked);
    EXPECT_FALSE(Shortcuts::Get<InputBlocker>()->IsInputBlocked());
    // One repeatable mission was there from the beginning of the list's end and the collected
    // one's successor joins it, so three cards must stand at zero of two.
    EXPECT_EQ(std::ranges::count(Canvases::VisibleTexts(), "0 / 2"), 3);
}

TEST_F(MissionsTest, TheNextSetComesWhenTheLastCardHasGone) {
    Parameters().MissionList.SetValue("MissionList", 1, true);
    UseLists({Mission("a"), Mission("b"), Mission("c")}, {Mission("again")});
    for (std::size_t i = 0; i < 3; ++i)
        Finish(Active(i));
    OpenMenu();
    // In this mode a claimed place stays empty. Two and then one are left, and the last claim
    // brings the next three together.
    for (const std::size_t left : {2u, 1u, 3u}) {
        Tap("Collect");
        RunSeconds(3);
        EXPECT_EQ(ActiveIds().size(), left);
    }
    EXPECT_EQ(std::ranges::count(Canvases::VisibleTexts(), "0 / 2"), 3);
}

TEST_F(MissionsTest, TheGuidanceGivesWayToAScreenThatCoversItsButton) {
    Parameters().MissionList.SetValue("MissionList", 1, true);
    Shortcuts::LevelManager().SetCurrentLevelIndex(6);
    UseLists({Mission("a")});
    Finish(Active(0));
    Restart();
    const auto isHighlighted = [] { return Shortcuts::Get<FTUEHighlight>()->IsVisible(); };
    // The highlight follows the notice of the finished mission, hence the long wait.
    ASSERT_TRUE(RunUntil(isHighlighted, 6)) << "after the notice";
    UIViewManager::ShowView("Inventory");
    RunSeconds(1);
    // The inventory covers the button, so a highlight left standing would point at nothing the
    // player can reach. It has to return once the screen is closed.
    EXPECT_FALSE(isHighlighted());
    Tap("Close");
    EXPECT_TRUE(RunUntil(isHighlighted, 2));
}

TEST_F(MissionsTest, TheGuidanceLeavesTimeToTheEndOfALevelButNotToTheStart) {
    Parameters().MissionList.SetValue("MissionList", 1, true);
    Shortcuts::LevelManager().SetCurrentLevelIndex(kFreeLevelIndex);
    // Marks the other introductions as seen, so that none of them takes the lobby first and upsets
    // the timing.
    Save().ShownWheelOfFortune = Save().ShownSurvey = Save().FirstInventoryFTUE = true;
    UseLists({Mission("a")});
    Finish(Active(0));
    // The notice counts as shown, which keeps its duration out of the times measured below.
    Save().ActiveMissions.at(0)->NotificationShown = true;
    const auto isHighlighted = [] { return Shortcuts::Get<FTUEHighlight>()->IsVisible(); };
    StartLevel(kFreeLevelIndex);
    Enter(GAMEOVER);
    Enter(LOBBY);
    // After a level the highlight comes between 3.8 and 4.2 seconds into the lobby, whereas after
    // a restart it has to come within 0.8.
    EXPECT_FALSE(RunUntil(isHighlighted, 3.8));
    EXPECT_TRUE(RunUntil(isHighlighted, 0.4));
    Restart();
    EXPECT_TRUE(RunUntil(isHighlighted, 0.8));
}

TEST_F(MissionsTest, TheNoticeOfAFinishedMissionWaitsForAClearLobby) {
    Parameters().MissionList.SetValue("MissionList", 1, true);
    Shortcuts::LevelManager().SetCurrentLevelIndex(6);
    // With the guidance already seen, only the notice is left to appear.
    Save().MissionFTUEShown = true;
    UseLists({Mission("a")});
    UIViewManager::ShowView("RateScreen");
    RunFrames(2);
    Finish(Active(0));
    // Six seconds under an open screen are meant to outlast the usual delay. The notice must be
    // held back without being lost, as it is due within two seconds of the screen closing.
    RunSeconds(6);
    EXPECT_FALSE(Shows("MISSION COMPLETE!"));
    UIViewManager::HideView("RateScreen");
    EXPECT_TRUE(RunUntil([] { return Shows("MISSION COMPLETE!"); }, 2));
}

TEST_F(MissionsTest, ClosingTheMenuAfterAClaimAsksForNotificationsOnce) {
    // Creates and registers the manager where the start has not provided one, since the question
    // depends on it.
    if (!Shortcuts::Get<NotificationManager>())
        Shortcuts::InitSingleton(Object::Create("Notifications")->AddComponent<NotificationManager>().Get());
    // Only a day's first finished mission leads to the question; none or two do not.
    for (const auto& [finishedToday, asks] : {std::pair{0, false}, {1, true}, {2, false}}) {
        Save().MissionFinishedToday = finishedToday;
        OpenMenu();
        Tap("Close");
        RunSeconds(1);
        ASSERT_EQ(IsVisible("MissionNotificationPopup"), asks) << finishedToday;
        // Puts the popup away so that the next round starts from a clear lobby.
        if (asks)
            Tap("NoThanks");
    }
}

} // namespace
