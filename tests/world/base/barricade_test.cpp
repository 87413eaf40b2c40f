#include "world/base/barricade.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "economy/upgrades/upgrade_system.h"
#include "support/level_test.h"
#include "world/base/barricade_manager.h"
#include "world/base/shatter_plank.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"

using enum EGameState;
using EZombieState = ZombieInfo::EZombieState;

namespace {

class Barricades : public LevelTest {
protected:
    static Barricade& Gate() { return *Logic().ActiveSpawners().front()->GetBarricade(); }
    static BarricadeManager& Manager() { return *Shortcuts::Get<BarricadeManager>(); }

    static auto BrokenPlanks() {
        return std::ranges::count_if(Gate().GetComponentsInChildren<ShatterPlank>(),
                                     [](const Ref<ShatterPlank>& plank) { return plank->IsShattered(); });
    }
};

TEST_F(Barricades, BreakOnePlankAtATimeAndGrowBackInTheLobby) {
    Manager().BarricadeVisualsTemplates = {Assets::Template("base/planks")};
    Shortcuts::Get<UpgradeSystem>()->OnUpgrade(EUpgradeType::BARRICADE_HEALTH);
    RunSeconds(1);
    ASSERT_EQ(Gate().GetComponentsInChildren<ShatterPlank>().size(), 4);
    ASSERT_EQ(Gate().GetHealthSegmentToDisplay(), 6);
    Gate().TakeDamage(100);
    EXPECT_EQ(Gate().GetHealthPercent(), 1) << "outside a level";

    StartLevel(1);
    for (const auto& [damage, broken] : {std::pair{1.6f, 1}, {0.4f, 1}, {3.0f, 2}, {0.01f, 3}}) {
        Gate().TakeDamage(damage);
        EXPECT_EQ(BrokenPlanks(), broken) << damage;
    }
    EXPECT_FALSE(Gate().IsDestroyed());
    Gate().TakeDamage(1);
    EXPECT_TRUE(Gate().IsDestroyed());
    EXPECT_TRUE(Manager().BarricadeNeedFix());

    Enter(LOBBY);
    EXPECT_TRUE(RunUntil([&] { return !Gate().IsDestroyed(); }, 6));
    RunSeconds(1);
    EXPECT_EQ(BrokenPlanks(), 0);
}

TEST_F(Barricades, HoldForGoodOnTheFirstLevel) {
    StartLevel(0);
    RunSeconds(30);
    EXPECT_FALSE(Gate().CanBeRepaired());
    EXPECT_THAT(Zombies(), testing::Not(testing::IsEmpty()));
    for (const ZombiePtr& zombie : Zombies())
        EXPECT_TRUE(zombie->CurrentRooms.empty());
}

TEST_F(Barricades, SendOnlyTheirLivingAttackersIn) {
    StartWaves("1:nor_A_99_1:nor_A");
    ASSERT_TRUE(RunUntil([] { return !Zombies().empty() && Zombies()[0]->ZombieState() == EZombieState::ATTACK; }));
    const ZombiePtr dead = Zombies()[0];
    Kill(dead);
    // The pool hands the same object to the next one.
    Logic().ActiveSpawners().front()->SpawnZombie(EZombieType::NORMAL, 1);
    const ZombiePtr living = Zombies()[0];
    ASSERT_TRUE(RunUntil([&] { return living->ZombieState() == EZombieState::ATTACK; }));
    const EZombieState restingState = dead->ZombieState();

    Gate().TakeDamage(100);
    EXPECT_EQ(dead->ZombieState(), restingState);
    EXPECT_TRUE(RunUntil([&] { return !living->CurrentRooms.empty(); }, 3));
}

TEST_F(Barricades, AreRepairedByTouchForAPrice) {
    Set(Parameters().BarricadeRepairAuto, false);
    Set(Parameters().BarricadeRepairPrice, 10);
    const auto breakGate = [this] {
        StartLevel(1);
        Gate().TakeDamage(100);
        Enter(LOBBY);
    };
    breakGate();
    const float coins = Coins();
    const Vec3 away = Player().Position();
    const Vec3 before = Gate().Position() - Gate().Owner().Forward() * 0.9f;
    const auto touch = [&] {
        for (const auto& [place, seconds] : {std::pair{away, 0.1}, {before, 0.6}}) {
            Player().Teleport(place);
            RunSeconds(seconds);
        }
    };

    touch();
    touch();
    EXPECT_FALSE(Gate().IsDestroyed());
    EXPECT_EQ(Coins(), coins - 10);

    // One who only runs past pays nothing.
    breakGate();
    const float coinsLeft = Coins();
    const Vec3 aside = Gate().Owner().Right() * 2.0f;
    Player().Teleport(before - aside);
    Player().MoveTo(before + aside);
    ASSERT_TRUE(RunUntil([&] { return glm::distance(Player().Position(), before + aside) < 0.5f; }, 1));
    EXPECT_TRUE(Gate().IsDestroyed());
    EXPECT_EQ(Coins(), coinsLeft);

    RunSeconds(5); // Until the drone has mended it.
    breakGate();
    Set(Parameters().BarricadeRepairPrice, static_cast<int>(Coins()) + 1);
    touch();
    EXPECT_TRUE(Gate().IsDestroyed());
}

TEST_F(Barricades, WithoutInstantRepairEachDamagedOneGetsADroneThatGoesBackToItsPool) {
    const Ref<Object> drone = Shortcuts::Get<MasterPoolReference>()->RepairDroneTemplate;
    const auto flying = [&, all = MasterPool::GetAllObjectsInPool(drone).size()] {
        return all - MasterPool::GetAllObjectsInPool(drone).size();
    };
    struct Case {
        bool instant;
        std::size_t damaged, drones;
    };
    for (const Case& row : {Case{true, 2, 0}, {false, 0, 0}, {false, 1, 1}, {false, 2, 2}}) {
        Set(Parameters().BarricadeRepairAuto, row.instant);
        StartLevel(1);
        for (std::size_t i = 0; i < row.damaged; ++i)
            Manager().Barricades.at(i)->TakeDamage(100);
        Enter(LOBBY);
        const float coins = Coins();
        RunSeconds(0.8);
        EXPECT_EQ(flying(), row.drones);
        EXPECT_EQ(Manager().BarricadeNeedFix(), row.drones > 0);
        EXPECT_TRUE(RunUntil([&] { return flying() == 0; }, 5));
        EXPECT_FALSE(Manager().BarricadeNeedFix());
        EXPECT_EQ(Coins(), coins);
    }
}

TEST_F(Barricades, ADroneLeavesAloneOneThatWasMendedBeforeItArrived) {
    Set(Parameters().BarricadeRepairAuto, false);
    StartLevel(1);
    Gate().TakeDamage(100);
    Enter(LOBBY);
    RunSeconds(0.8);
    int repairs = 0;
    Manager().OnRepairBarricade.Add(&Manager(), [&] { ++repairs; });
    Gate().Repair(true);
    RunSeconds(4);
    EXPECT_EQ(repairs, 1);
}

TEST_F(Barricades, AnUpgradeGivesOneNewLookAndMoreHealth) {
    const std::size_t planks = Gate().GetComponentsInChildren<ShatterPlank>().size();
    Manager().BarricadeVisualsTemplates.resize(1);
    for (const int level : {1, 2})
        Shortcuts::Get<UpgradeSystem>()->SetUpgradeLevel(EUpgradeType::BARRICADE_HEALTH, level);
    RunSeconds(1);
    EXPECT_EQ(Gate().GetHealthSegmentToDisplay(), 8);
    EXPECT_EQ(Gate().GetHealthPercent(), 1);
    EXPECT_EQ(Gate().GetComponentsInChildren<ShatterPlank>().size(), planks);
}

TEST_F(Barricades, TakeTheirSpawnerWithThem) {
    const Ref<ZombieSpawner> spawner = Logic().ActiveSpawners().front();
    ASSERT_EQ(Logic().ActiveSpawners().size(), 2) << "the first world walls up two of its four entrances";
    Gate().Owner().SetActive(false);
    EXPECT_THAT(Logic().ActiveSpawners(), testing::ElementsAre(testing::Ne(spawner)));
    EXPECT_EQ(Manager().Barricades.size(), 1);
}

} // namespace
