#include "combat/player/player_helper.h"

#include "support/player_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

class TargetScanTest : public PlayerTest {
protected:
    ZombiePtr Scan(float range) {
        return PlayerHelper::UpdateZombiesInRange(kField, inRange, inSight, detonated, Obstacles(), range * range);
    }
    static LayerMask Obstacles() { return LayerMask::Named({"Obstacle"}); }

    std::vector<ZombiePtr> inRange;
    std::vector<ZombiePtr> inSight;
    std::vector<ZombiePtr> detonated;
};

TEST_F(TargetScanTest, TheNearestZombieInSightIsTheTarget) {
    const ZombiePtr far = AddZombie({0, 0, 6});
    const ZombiePtr hidden = AddZombie({3, 0, 0});
    const ZombiePtr near = AddZombie({0, 0, -4});
    AddZombie({0, 0, 11});
    AddWall({2, 0, 0});

    EXPECT_EQ(Scan(10), near);
    EXPECT_THAT(inRange, ElementsAre(hidden, near, far));
    EXPECT_THAT(inSight, ElementsAre(near, far));
    EXPECT_EQ(PlayerHelper::FindClosestZombieInRange(kField, Obstacles(), 100), near);
    EXPECT_EQ(Scan(0), nullptr);
    EXPECT_THAT(inRange, IsEmpty());
}

TEST_F(TargetScanTest, ACrowdAtOneDistanceYieldsFourTargets) {
    for (int i = 0; i < 60; ++i)
        AddZombie({5, 0, 0});
    EXPECT_NE(Scan(10), nullptr);
    EXPECT_EQ(inRange.size(), 60u);
    EXPECT_EQ(inSight.size(), 4u);
}

TEST_F(TargetScanTest, TheDoomedAreIgnoredAndOnlyPowerupsSeeADigger) {
    AddZombie({2, 0, 0}, EZombieType::NORMAL, 1)->ShotLaunched(5);
    const ZombiePtr digger = AddZombie({0, 0, 4}, EZombieType::DIGGER);
    digger->NoTarget = true;
    EXPECT_EQ(Scan(10), nullptr);
    EXPECT_EQ(PlayerHelper::FindClosestZombieInRange(kField, Obstacles(), 100), digger);
}

TEST_F(TargetScanTest, ABombWithinAMetreGoesOffUnlessAWallIsBetween) {
    AddWall({0.5f, 0, 0});
    const ZombiePtr walled = AddZombie({0.9f, 0, 0}, EZombieType::KAMIKAZE);
    const ZombiePtr atTheEdge = AddZombie({0, 0, 1.05f}, EZombieType::FROZEN);
    EXPECT_EQ(Scan(10), atTheEdge);
    EXPECT_THAT(inRange, ElementsAre(atTheEdge));
    EXPECT_FALSE(walled->WillDie());

    const ZombiePtr close = AddZombie({-0.7f, 0, 0}, EZombieType::KAMIKAZE);
    Scan(10);
    EXPECT_THAT(detonated, ElementsAre(close));
    EXPECT_TRUE(close->IsDead());
    EXPECT_THAT(inRange, testing::Not(testing::Contains(close)));
}
