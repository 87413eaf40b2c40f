/*
 * Exercises how crowd zombies take damage, die, pay out, explode and show health bars. Damage runs
 * in two stages: ShotLaunched takes the health and may doom the zombie, and a later Hit settles
 * the death and names the killer. The tests read the outcome from the zombie record, the level and
 * save counters and the killed event. Blast tests place zombies by exact distance, so positions
 * and the health set beforehand decide who is reached. Bar tests must let frames run before they
 * read what was drawn.
 */
#include "combat/player/kill_zone.h"
#include "combat/player/player_movement.h"
#include "combat/zombies/instanced_health_bar.h"
#include "core/pools/master_pool.h"
#include "core/save/game_save_data.h"
#include "engine/audio/audio.h"
#include "support/crowd_test.h"
#include "world/game_logic.h"
#include "world/worlds/world_manager.h"

using enum EZombieType;
using testing::Contains;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

class ZombieDamage : public CrowdTest {
protected:
    // Copies the drawn values into a vector of its own, one entry per bar, so a test can match
    // both the number of bars and how full each is: 0.5 is a bar at half.
    static std::vector<float> Bars() {
        const auto bars = Shortcuts::Get<InstancedHealthBar>()->DrawnProgress();
        return {bars.begin(), bars.end()};
    }
};

// Health 10 drops to 4 after the first shot and below zero after the second, so the zombie is
// doomed while still alive. Hit is called twice on purpose: the second one must not raise the
// event or the counters again.
TEST_F(ZombieDamage, DoomsAtLaunchAndDiesOnceAtImpact) {
    const ZombiePtr zombie = AddStanding(FAT, {0, 0, 4});
    zombie->Health = 10;
    int doomed = 0, killed = 0;
    Player().OnEnemyWillDie.Add(this, [&] { ++doomed; });
    Crowd().OnZombieKilledEvent.Add(this, [&](ZombieInfo& dead, const Ref<IZombieKiller>& killer) {
        ++killed;
        // The event comes before the object is switched off, so listeners can still use it; once
        // Hit has returned it is inactive.
        EXPECT_TRUE(dead.ZombieObject->IsActive());
        EXPECT_EQ(killer.Get(), &Player());
    });

    zombie->ShotLaunched(6);
    EXPECT_FALSE(zombie->WillDie());
    zombie->ShotLaunched(6);
    EXPECT_TRUE(zombie->WillDie());
    EXPECT_FALSE(zombie->IsDead());
    zombie->Hit(Player());
    zombie->Hit(Player());

    EXPECT_EQ(doomed, 1);
    EXPECT_EQ(killed, 1);
    EXPECT_TRUE(Crowd().Zombies().empty());
    EXPECT_FALSE(zombie->ZombieObject->IsActive());
    EXPECT_EQ(Shortcuts::SaveData().KillCount, 1);
    EXPECT_EQ(Shortcuts::SaveData().ZombieTypeKillCount.at(2), 1);
    EXPECT_EQ(Shortcuts::Get<WorldManager>()->CurrentWorldData().KillCount, 1);
    EXPECT_THAT(Audio::TakePlayedNames(), Contains("Zombie_Death_Fat"));
}

TEST_F(ZombieDamage, ABotWeakensEveryShot) {
    const ZombiePtr zombie = AddStanding(NORMAL, {0, 0, 4});
    zombie->Health = 20;
    // One entry in ActiveBots is enough to weaken the shot: 10 takes only 6, which leaves 14 of
    // 20.
    Shortcuts::Get<GameLogic>()->ActiveBots.emplace_back();
    zombie->ShotLaunched(10);
    EXPECT_FLOAT_EQ(zombie->Health, 14);
}

TEST_F(ZombieDamage, ABotDoesNotSaveAZombieFromARevive) {
    Shortcuts::Get<GameLogic>()->ActiveBots.emplace_back();
    const ZombiePtr zombie = AddStanding(NORMAL, {3, 0, 0});
    zombie->Health = 100;
    // The health of 100 has to go within one second even though a bot is active, so the weakening
    // of shots must not let a zombie outlive this explosion.
    Player().GetComponentInChildren<KillZone>()->StartExplosion();
    EXPECT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 1));
}

TEST_F(ZombieDamage, AKillWithoutAKillerIsReportedButCounts) {
    const ZombiePtr zombie = AddStanding(NORMAL, {0, 0, 4});
    // Far more damage than the zombie has health, so it is doomed and only the Hit is missing.
    zombie->ShotLaunched(1e9f);
    zombie->Hit(nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre("No killer found"));
    EXPECT_EQ(Level().KilledZombies, 1);
}

TEST_F(ZombieDamage, AShotStillInTheAirCannotKillWhatTheLobbyCleared) {
    const ZombiePtr zombie = AddStanding(NORMAL, {0, 0, 4});
    zombie->ShotLaunched(1e9f);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    // The crowd must be empty before the late Hit, otherwise the zombie would still be a
    // legitimate target. A doomed zombie that was cleared away must neither turn dead nor reach
    // the save data.
    ASSERT_TRUE(RunUntil([] { return Crowd().Zombies().empty(); }));

    zombie->Hit(Player());
    EXPECT_FALSE(zombie->IsDead());
    EXPECT_EQ(Shortcuts::SaveData().KillCount, 0);
}

TEST_F(ZombieDamage, ADeadRecordLeavesTheNextOwnerOfItsObjectAlone) {
    const ZombiePtr dead = AddStanding(GOLD, {1, 0, 4});
    Kill(dead);
    ZombiePtr next;
    // Keeps adding zombies of the same type until one is given the object that the dead record
    // still points to. From then on two records share one object, and only the newer one may act
    // on it.
    while (!next || next->ZombieObject != dead->ZombieObject)
        next = AddStanding(GOLD, {-2, 0, 3});

    // Both calls go through the stale record. It must keep its own last position, while the crowd
    // still maps the object to its new owner and the object stays active.
    dead->ChangeState(State::IDLE);
    Kill(dead);
    EXPECT_EQ(dead->Position(), Vec3(1, 0, 4));
    EXPECT_EQ(Crowd().Find(*next->ZombieObject), next);
    EXPECT_TRUE(next->ZombieObject->IsActive());
}

TEST_F(ZombieDamage, StatsFollowTheLevelTheWorldAndTheType) {
    Crowd().InitLevel(11, 2.0f);
    WorldDefinition& world = *Shortcuts::Get<WorldManager>()->CurrentWorldDefinition();
    // Evaluates the world's own formula for level 11, so the boss check below holds whatever that
    // formula contains.
    const float health = Formula(world.ZombieHealthFormula).Set("zombie_level", 11).EvaluateFloat();
    EXPECT_FLOAT_EQ(Crowd().BaseZombieCoin(), 6.5f);
    EXPECT_FLOAT_EQ(Crowd().GetKamikazeDamage(11), 27);

    Level().BossInLevel = 3;
    const ZombiePtr boss = AddZombie(BOSS, {0, 0, 4});
    EXPECT_FLOAT_EQ(boss->MaxHealth, 27 * health);
    EXPECT_FLOAT_EQ(boss->Coins, 25 * 6.5f);
    EXPECT_EQ(boss->Gems, 3);
    // Compares a ratio with 1, so the allowed 0.2 is a fifth of the expected speed and not a fixed
    // amount.
    EXPECT_NEAR(boss->Speed() / (world.MaxZombieSpeed * 2 * 0.33f), 1, 0.2f);

    // world refers to the current definition itself, so the next InitLevel sees the new formula:
    // 11 + 4 = 15.
    world.ZombieHealthFormula = "[zombie_level] + 4";
    Crowd().InitLevel(11, 1.0f);
    EXPECT_EQ(Crowd().BaseZombieHealth(), 15);
}

TEST_F(ZombieDamage, ABossPaysOnlyOnceInALevelAndTheLastZombieAddsGems) {
    Kill(AddStanding(BOSS, {0, 0, 4}));
    const int paid = Level().CoinEarnedThisLevel;
    EXPECT_GT(paid, 0);
    // Clearing this counter must not make a second boss pay: the earned coins stay at the amount
    // stored in paid.
    Level().BossKilledThisLevelAttempt = 0;
    Kill(AddStanding(BOSS, {0, 0, 4}));
    EXPECT_EQ(Level().CoinEarnedThisLevel, paid);

    // With the spawn count at the total nobody else is due, so the last zombie alive ends the
    // level. The first kill leaves one standing and gets no gems; the second gets 2 or 3.
    Level().SpawnedZombies = Level().TotalZombies;
    const ZombiePtr first = AddStanding(NORMAL, {1, 0, 4}), last = AddStanding(NORMAL, {-1, 0, 4});
    Kill(first);
    Kill(last);
    EXPECT_EQ(first->Gems, 0);
    EXPECT_THAT(last->Gems, testing::AnyOf(2, 3));

    Level().ForceSetLevelBonus(true);
    const ZombiePtr alone = AddStanding(GEM, {1, 0, 4});
    // Read before the kill, since a GEM zombie may carry gems of its own; the test is that none
    // are added.
    const float gems = alone->Gems;
    Kill(alone);
    EXPECT_EQ(alone->Gems, gems) << "the arena has no last zombie";
}

TEST_F(ZombieDamage, KamikazesGoOffInAChainAndTakeTheCredit) {
    const ZombiePtr first = AddStanding(KAMIKAZE, {0, 0, 14}), second = AddStanding(KAMIKAZE, {2, 0, 14});
    const ZombiePtr victim = AddStanding(NORMAL, {4, 0, 14});
    // One point of health lets any blast kill them, so the outcome depends only on reach and
    // timing.
    second->Health = victim->Health = 1;
    std::vector<IZombieKiller*> killers;
    Crowd().OnZombieKilledEvent.Add(this,
                                    [&](ZombieInfo&, const Ref<IZombieKiller>& by) { killers.push_back(by.Get()); });

    Kill(first);
    // The second bomb does not go off together with the first: it is still alive after 0.15 s, and
    // the whole chain is over by 0.25 s.
    RunSeconds(0.15);
    EXPECT_FALSE(second->IsDead());
    RunSeconds(0.1);
    // Each kill is credited to whatever set it off: the player for the first, the first for the
    // second, and the second for the victim 2 units further on.
    EXPECT_THAT(killers, ElementsAre(&Player(), first.get(), second.get()));
    EXPECT_EQ(DamageTaken(), 0);

    // The same blast much closer, at z 2.5 instead of 14, costs the player one point.
    Kill(AddStanding(KAMIKAZE, {0, 0, 2.5f}));
    EXPECT_EQ(DamageTaken(), 1);
}

TEST_F(ZombieDamage, ABlastInsideABlastDoesNotChangeWhomTheFirstOneHits) {
    // The frozen zombie dies first, and its own blast reaches the bystanders.
    const ZombiePtr bomb = AddStanding(KAMIKAZE, {0, 0, 14});
    // These stand 1.5, 2 and about 2.1 units from the bomb. The bystanders are 3.8 away from it,
    // but only 2.3 to 2.4 from the frozen zombie, so the inner blast reaches them and the outer
    // one does not.
    const std::vector victims{AddStanding(FROZEN, {1.5f, 0, 14}), AddStanding(NORMAL, {-2, 0, 14}),
                              AddStanding(NORMAL, {-1.8f, 0, 15})};
    const std::vector bystanders{AddStanding(NORMAL, {3.8f, 0, 14}), AddStanding(NORMAL, {3.7f, 0, 15})};
    for (const ZombiePtr& zombie : Crowd().Zombies())
        zombie->Health = 1;

    Kill(bomb);
    for (const ZombiePtr& zombie : victims)
        EXPECT_TRUE(zombie->IsDead());
    // If the inner blast's targets replaced those of the outer one, these would be doomed or the
    // two normal victims would live. With 1 health left, a deep chill and no doom show that only
    // the frost arrived.
    for (const ZombiePtr& zombie : bystanders) {
        EXPECT_FALSE(zombie->WillDie());
        EXPECT_GT(zombie->FreezePercentage(), 0.9f);
    }
}

TEST_F(ZombieDamage, AFrozenBlastChillsByDistance) {
    // The first stands 1 unit from the blast and freezes fully; the other is the square root of 8,
    // about 2.83 units away, and gets 0.8.
    const ZombiePtr near = AddStanding(NORMAL, {1, 0, 1.5f}), edge = AddStanding(NORMAL, {std::sqrt(8.0f), 0, 1.5f});
    Kill(AddStanding(FROZEN, {0, 0, 1.5f}));
    EXPECT_EQ(near->FreezePercentage(), 1);
    EXPECT_NEAR(edge->FreezePercentage(), 0.8f, 1e-3f);
    EXPECT_EQ(Player().PlayerMovement()->FreezePercentage(), 0.5f);
}

// Remote tuning may hold 50 for a half.
TEST_F(ZombieDamage, WhateverNumberTheFrostIsGivenItOnlySlows) {
    // The tuned value, followed by the freeze expected on the zombie and on the player.
    struct Case {
        float parameter, zombie, player;
    };
    // 50 is cut to a full 1, while a negative value and NaN both come out as 0. The player must
    // read 0 in the second round although the first left 1.
    for (const auto& [parameter, zombie, player] :
         {Case{50, 1, 1}, Case{-1, 0, 0}, Case{std::numeric_limits<float>::quiet_NaN(), 0, 0}}) {
        Parameters().FrozenZombieExplosionFreezePercentageZombie.SetValueFromABTest(parameter);
        Parameters().FrozenZombieExplosionFreezePercentagePlayer.SetValueFromABTest(parameter);
        const ZombiePtr near = AddStanding(NORMAL, {1, 0, 1.5f});
        Kill(AddStanding(FROZEN, {0, 0, 1.5f}));
        EXPECT_EQ(near->FreezePercentage(), zombie) << parameter;
        EXPECT_EQ(Player().PlayerMovement()->FreezePercentage(), player) << parameter;
        // Removes the bystander so the next round's blast meets only its own.
        Kill(near);
    }
}

TEST_F(ZombieDamage, AWoundShowsOneBarThatDrainsFromFull) {
    const ZombiePtr boss = AddStanding(BOSS, {0, 0, 4});
    // A zombie killed outright must not leave a bar beside the boss's, since the matchers below
    // accept exactly one.
    Kill(AddStanding(NORMAL, {2, 0, 4}));
    Shoot(boss, boss->MaxHealth / 4);
    Shoot(boss, boss->MaxHealth / 4);
    RunFrames();
    // Two quarter hits share one bar. It starts near full and drains, reaching 1 - 2/4 = 0.5
    // within the second that follows.
    EXPECT_THAT(Bars(), ElementsAre(FloatNear(0.98f, 0.02f)));
    RunSeconds(1);
    EXPECT_THAT(Bars(), ElementsAre(FloatNear(0.5f, 0.01f)));
    Kill(boss);
    RunFrames();
    EXPECT_THAT(Bars(), ElementsAre());
}

TEST_F(ZombieDamage, ABossesBarIsGoneUnderTheCountersAndOnceItHasRunOut) {
    const ZombiePtr boss = AddStanding(BOSS, {0, 0, 12});
    Shoot(boss, boss->MaxHealth / 2);
    // Gives the bar time to settle at a half, so that once the boss has moved nearer the only
    // change is that it appears.
    RunSeconds(1);
    EXPECT_THAT(Bars(), ElementsAre());

    boss->ZombieObject->SetPosition({0, 0, 4});
    RunFrames();
    EXPECT_THAT(Bars(), ElementsAre(FloatNear(0.5f, 0.01f)));

    // The last shot is still in the air.
    boss->ShotLaunched(boss->MaxHealth);
    RunSeconds(1);
    // The health is spent but no Hit has come, so the boss lives on while its drained bar is
    // already gone.
    EXPECT_FALSE(boss->IsDead());
    EXPECT_THAT(Bars(), ElementsAre());
}

TEST_F(ZombieDamage, WithoutInstancingABarComesFromThePoolAndHidesUnderground) {
    Shortcuts::Get<InstancedHealthBar>()->SetInstancingSupported(false);
    MasterPool::RegisterObject(Pools().ZombieHealthBar, false, 1);
    // Fetched before any wound, so the test can watch this very object being switched on and off.
    const Ref<Object> bar = MasterPool::GetAllObjectsInPool(Pools().ZombieHealthBar).front();
    const ZombiePtr digger = AddZombie(DIGGER, {0, 0, 20});
    Shoot(digger, 0.1f);
    EXPECT_TRUE(bar->IsActive());
    // The bar goes off while NoTarget is set and returns when it clears, without another wound.
    // The instanced list stays empty throughout.
    ASSERT_TRUE(RunUntil([&] { return digger->NoTarget; }));
    EXPECT_FALSE(bar->IsActive());
    ASSERT_TRUE(RunUntil([&] { return !digger->NoTarget; }));
    EXPECT_TRUE(bar->IsActive());
    EXPECT_THAT(Bars(), ElementsAre());
    Kill(digger);
    EXPECT_FALSE(bar->IsActive());
}

TEST_F(ZombieDamage, BarsBeyondThreeHundredAreNotDrawn) {
    // Places 16 rows of 20, with z from 12 to 27, and wounds each zombie slightly: 320 bars are
    // wanted and 300 are drawn.
    for (int i = 0; i < 320; ++i)
        Shoot(AddStanding(NORMAL, {i % 20, 0, 12 + i / 20}), 0.1f);
    RunFrames();
    EXPECT_EQ(Bars().size(), 300);
}

} // namespace
