#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "engine/audio/audio.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/laser_beam.h"
#include "support/crowd_test.h"
#include "world/base/manual_section_unlocker.h"
#include "world/base/section.h"
#include "world/defences/npc_shooter.h"
#include "world/defences/npc_shooter_holder.h"
#include "world/defences/turret.h"
#include "world/defences/turret_holder.h"
#include "world/defences/turret_stats.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"

namespace {

/// A running level, with the defender under test on open ground far from the base.
class Defences : public CrowdTest {
protected:
    static inline const Vec3 kPost{200, 0, 200};

    static GameSaveData& Save() { return Shortcuts::SaveData(); }

    static void UseBulletTable(const std::string& table) {
        Parameters().BulletTurretStats.SetValue("BulletTurretStats", table, true);
    }

    Ref<TurretHolder> BuildTurret(std::string_view type, int level) {
        Save().TurretLevel["X"] = level;
        Save().SectionData["X"].Unlocked = true;
        const Ref<Object> spot = Spawn(fmt::format(
            R"({{"template": "base/turret_spot", "position": [200, 0, 200], "with": {{"id": "X", "type": "{}"}}}})",
            type));
        RunSeconds(0.5);
        return spot->GetComponentInChildren<TurretHolder>();
    }

    Ref<NPCShooterHolder> HireShooter() {
        const Ref<Object> post =
            Spawn(R"({"template": "base/shooter", "position": [200, 0, 200], "with": {"id": "X"}})");
        RunSeconds(0.5);
        return post->GetComponent<NPCShooterHolder>();
    }

    static ZombiePtr AddTarget(Vec3 offset, float health = 1000) {
        const ZombiePtr zombie = AddStanding(EZombieType::NORMAL, kPost + offset);
        zombie->Health = zombie->MaxHealth = health;
        return zombie;
    }
};

TEST_F(Defences, ABrokenTableDisablesItsTurretAndKeepsWhatWasRead) {
    const struct {
        const char* table;
        bool enabled;
        std::array<std::size_t, 4> lengths;
    } cases[] = {
        {"anything_10,1,1,1_50,1.1,1.2,1.3", true, {2, 2, 2, 2}},
        {"0_10,1,1,1_dear,1,1,1_5,1,1,1", false, {1, 1, 1, 1}},
        {"0_10,1,1,1_50,1.1,1.1", false, {2, 2, 2, 1}},
        {"0_", false, {0, 0, 0, 0}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.table);
        UseBulletTable(row.table);
        const TurretStats stats = TurretStats::Of(TurretType::Bullet);
        EXPECT_EQ(TurretStats::IsTurretEnabled(TurretType::Bullet), row.enabled);
        EXPECT_EQ((std::array{stats.costs.size(), stats.damages.size(), stats.fireRates.size(), stats.ranges.size()}),
                  row.lengths);
    }
    EXPECT_TRUE(TurretStats::IsTurretEnabled(TurretType::Laser));
}

TEST_F(Defences, AnEditReachesTheSpotsOfTheBase) {
    UseBulletTable("0_77,1,1,1");
    EXPECT_EQ(Section::Find("T1-1")->Cost(), 77);

    EXPECT_FALSE(InWorld("Spot_T1-2L")->IsActive());
    Parameters().TurretsExtension.SetValue("TurretsExtension", true, true);
    EXPECT_TRUE(InWorld("Spot_T1-2L")->IsActive());
    EXPECT_FALSE(InWorld("Spot_T1-2")->IsActive());
}

TEST_F(Defences, AGuardSpotKeepsItsShooterWhenTheTableIsBroken) {
    UseBulletTable("0_dear");
    EXPECT_FALSE(BuildTurret("Bullet", 0));
    EXPECT_EQ(Section::Find("X")->GetComponentsInChildren<NPCShooter>().size(), 1u);
}

TEST_F(Defences, ASavedLevelBeyondTheTableStillFiresAndOutlivesItsCircle) {
    UseBulletTable("0_10,2,1,1");
    const Ref<TurretHolder> holder = BuildTurret("Bullet", 7);
    const ZombiePtr zombie = AddTarget({0, 0, 5});
    RunSeconds(1);
    EXPECT_LT(zombie->Health, 1000);
    EXPECT_FALSE(holder->GetComponent<Collider>()->IsEnabled());
    EXPECT_FALSE(holder->Owner().Find("Circle/Disc"));
    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    RunSeconds(2);
}

TEST_F(Defences, ABulletTurretsDamageFollowsTheGameAndItsRateItsOwnLevel) {
    Shortcuts::LevelManager().SetCurrentLevelIndex(9);
    const Ref<Turret> turret = BuildTurret("Bullet", 1)->GetComponentInChildren<Turret>();
    const ZombiePtr zombie = AddTarget({6, 0, 0});
    RunFrames(1);
    EXPECT_NEAR(1000 - zombie->Health, 6.05f, 0.001f);
    EXPECT_NEAR(turret->GetFireRate() * turret->CurrentWeapon()->FireRateFactor(), 3.63f, 0.001f);
    RunSeconds(3);
    EXPECT_NEAR((1000 - zombie->Health) / 6.05f, 11, 1.01f);
    EXPECT_GT((turret->GetRotation() * Math::kForward).x, 0.95f);

    zombie->Health = 1;
    ASSERT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 2));
    EXPECT_EQ(Save().NPCKillCount, 1);
}

TEST_F(Defences, ATurretPicksTheNearestThatItMayShootAndTheLaterOfEquals) {
    const Ref<Turret> turret = BuildTurret("Laser", 0)->GetComponentInChildren<Turret>();
    AddTarget({0, 0, 0.9f});
    AddTarget({0, 0, 11.5f});
    AddTarget({0, 0, -3})->NoTarget = true;
    AddTarget({2, 0, 2})->ShotLaunched(2000);
    EXPECT_FALSE(turret->Shoot());

    AddTarget({-5, 0, 0});
    const ZombiePtr later = AddTarget({5, 0, 0});
    AddTarget({0, 0, 7});
    EXPECT_TRUE(turret->Shoot());
    EXPECT_EQ(turret->Target(), later);
}

TEST_F(Defences, ALaserPassesOverTheNearChargesUpAndStopsWithTheLevel) {
    const Ref<Turret> turret = BuildTurret("Laser", 0)->GetComponentInChildren<Turret>();
    const ZombiePtr near = AddTarget({0, 0, 0.9f});
    const ZombiePtr far = AddTarget({0, 0, 6});
    const auto nextHit = [&] {
        const float before = far->Health;
        EXPECT_TRUE(RunUntil([&] { return far->Health < before; }, 1));
        return before - far->Health;
    };
    EXPECT_NEAR(nextHit(), 0.3f * 1.5f, 0.001f);
    RunSeconds(7);
    EXPECT_NEAR(nextHit(), 1.5f, 0.001f);
    EXPECT_EQ(near->Health, 1000);

    const Ref<LaserBeam> beam = turret->GetComponentInChildren<LaserBeam>();
    EXPECT_TRUE(beam->IsFiring());
    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    RunFrames(2);
    EXPECT_FALSE(beam->IsFiring());
    EXPECT_EQ(Audio::PlayingCount("Laser_Loop"), 0);
}

TEST_F(Defences, AnUpgradedLaserBurnsAsFarAsItAims) {
    BuildTurret("Laser", 2);
    const ZombiePtr zombie = AddTarget({0, 0, 12.3f});
    RunSeconds(1);
    EXPECT_LT(zombie->Health, 1000);
}

TEST_F(Defences, EachShooterLevelHurtsMoreThanTheLast) {
    const Ref<NPCShooterHolder> holder = HireShooter();
    float previous = 0;
    for (int level = 0; level <= 2; ++level) {
        // In a row, as some bullets go on through the first.
        const std::array row{AddTarget({0, 0, 4}), AddTarget({0, 0, 5}), AddTarget({0, 0, 6})};
        RunSeconds(10);
        float damage = 0;
        for (const ZombiePtr& zombie : row) {
            damage += 1000 - zombie->Health;
            Kill(zombie);
        }
        EXPECT_GT(damage, previous * 1.05f) << level;
        previous = damage;
        holder->UpgradeNPC(0);
        RunSeconds(1);
    }
}

TEST_F(Defences, OnlyAShooterWithARifleAimsPastAWall) {
    const Ref<NPCShooterHolder> holder = HireShooter();
    Spawn(R"({"layer": "Obstacle", "position": [203, 1, 200], "BoxCollider": {"size": [0.5, 2, 3]}})");
    const ZombiePtr hidden = AddTarget({4, 0, 0});
    const ZombiePtr inSight = AddTarget({0, 0, 5});
    const auto target = [&] { return holder->GetComponentInChildren<NPCShooter>()->Target(); };
    RunSeconds(1);
    EXPECT_EQ(target(), hidden);
    holder->UpgradeNPC(0);
    RunSeconds(2);
    EXPECT_EQ(target(), inSight);
    EXPECT_LT(inSight->Health, 1000);
}

TEST_F(Defences, TwoQuickUpgradesLeaveOneDefenderOfTheNewestLevel) {
    const Ref<NPCShooterHolder> holder = HireShooter();
    holder->UpgradeNPC(0);
    RunFrames(5);
    holder->UpgradeNPC(0);
    RunSeconds(1);
    const auto shooters = holder->GetComponentsInChildren<NPCShooter>();
    ASSERT_EQ(shooters.size(), 1u);
    EXPECT_EQ(shooters[0]->Level(), 2);
    EXPECT_EQ(shooters[0]->Owner().LocalScale(), Vec3(1));
}

TEST_F(Defences, AFreeShooterUpgradeIsDrawnOnlyFromTheFifthLevelAndBelowTheTop) {
    const Ref<NPCShooterHolder> holder = HireShooter();
    const auto offersIn500 = [&](int levelIndex) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        int offers = 0;
        for (int draw = 0; draw < 500; ++draw) {
            holder->UpdateFreeUpgradeProbability();
            offers += holder->CanGetFreeUpgrade();
        }
        return offers;
    };
    EXPECT_EQ(offersIn500(3), 0);
    EXPECT_NEAR(offersIn500(4), 200, 40);
    holder->UpgradeNPC(0);
    holder->UpgradeNPC(0);
    EXPECT_EQ(offersIn500(4), 0);
}

TEST_F(Defences, TwoShootersWithOneIdAreReported) {
    HireShooter();
    HireShooter();
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{"There are several NPC Shooter Holder with the same Unique ID: X"});
}

using DefenceLayout = GameTest;

TEST_F(DefenceLayout, EveryCircleLiesOnFreeFloorClearOfOtherPads) {
    for (const int levelIndex : {0, 10, 20, 30, 40, 50, 60}) {
        RestartGame();
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        BootGame();
        const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
        std::vector<Ref<Component>> spots;
        for (const Ref<Section>& section : world.GetComponentsInChildren<Section>(Inactive::Include)) {
            if (!section->GetComponentInParent<ManualSectionUnlocker>())
                section->UnlockSection();
        }
        RunSeconds(1.5);
        std::ranges::copy(world.GetComponentsInChildren<ManualSectionUnlocker>(), std::back_inserter(spots));
        std::ranges::copy(world.GetComponentsInChildren<NPCShooterHolder>(), std::back_inserter(spots));
        EXPECT_GE(spots.size(), 5u);

        const LayerMask inTheWay = LayerMask::Of(Layers::Index("Obstacle"))
                                       .With(Layers::Index("Window"))
                                       .With(Layers::Index("PlayerObstacle"))
                                       .With(Layers::Index("Trigger"));
        for (const Ref<Component>& spot : spots) {
            std::array<Ref<Collider>, 8> found;
            const Vec3 centre = spot->GetComponent<Collider>()->WorldCentre();
            for (const Ref<Collider>& other :
                 std::span(found).first(Physics::OverlapSphere(centre, 0.75f, found, inTheWay)))
                EXPECT_TRUE(other->Owner().IsChildOf(spot->Owner()) || &other->Owner() == &spot->Owner())
                    << spot->Owner().Name() << " touches " << other->Owner().Path();
        }
    }
}

} // namespace
