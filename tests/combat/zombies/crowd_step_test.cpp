#include "engine/animation/crowd_animator.h"
#include "engine/audio/audio.h"
#include "support/crowd_test.h"
#include "world/base/barricade.h"
#include "world/base/section.h"
#include "world/defences/defender.h"

using enum EZombieType;

namespace {

class CrowdStep : public CrowdTest {
protected:
    /// How far the zombie gets in that time.
    float Travel(const ZombiePtr& zombie, double seconds) {
        const Vec3 start = zombie->Position();
        RunSeconds(seconds);
        return glm::distance(start, zombie->Position());
    }
};

TEST_F(CrowdStep, AZombieTearsDownItsBarricadeAndGoesForThePlayer) {
    const ZombiePtr zombie = AddZombie(NORMAL, Gate()->Position() + Vec3(0, 0, 8));
    ASSERT_TRUE(RunUntil([&] { return zombie->ZombieState() == State::ATTACK; }));
    RunSeconds(1);
    EXPECT_EQ(Gate()->GetHealthPercent(), 1);
    RunSeconds(0.15);
    const float afterOneBlow = Gate()->GetHealthPercent();
    EXPECT_LT(afterOneBlow, 1);
    RunSeconds(2.5);
    EXPECT_EQ(Gate()->GetHealthPercent(), afterOneBlow);
    RunSeconds(0.2);
    EXPECT_LT(Gate()->GetHealthPercent(), afterOneBlow);

    EXPECT_TRUE(RunUntil([] { return DamageTaken() > 0; }, 40));
    EXPECT_EQ(zombie->TargetType, ZombieInfo::ETargetType::PLAYER);
}

TEST_F(CrowdStep, TheNearestKamikazeIsHeardAllTheWay) {
    for (int i = 0; i < 30; ++i)
        AddStanding(NORMAL, {i % 6, 0, 6 + i / 6});
    AddStanding(KAMIKAZE, {0, 0, 5});
    RunSeconds(0.1);
    for (int i = 0; i < 200; ++i) {
        RunFrames();
        ASSERT_GT(Audio::PlayingCount("Kamikaze_Fuse"), 0) << i;
    }
}

TEST_F(CrowdStep, AZombieFollowsThePlayerThroughTheRooms) {
    for (const char* id : {"Z1-2", "Z1-4"})
        Section::Find(id)->UnlockSection();
    RunSeconds(3);
    for (const Ref<Defender>& shooter : InPlay<Defender>())
        shooter->Owner().SetActive(false);
    const ZombiePtr zombie = AddZombie(NORMAL, {0, 0, 4});
    RunFrames(5);
    Player().Teleport(InWorld("FromZ1-4ToZ1-2")->Position() + Vec3(2, 0, -4));
    EXPECT_TRUE(RunUntil([] { return DamageTaken() > 0; }, 30));
}

TEST_F(CrowdStep, AZombieThatWasPushedOutOfTheBaseTurnsToThePlayerAgain) {
    const ZombiePtr zombie = AddZombie(NORMAL, {0, 0, 4});
    ASSERT_TRUE(RunUntil([&] { return zombie->TargetType == ZombieInfo::ETargetType::PLAYER; }, 1));
    const auto rooms = std::exchange(zombie->CurrentRooms, {});
    ASSERT_TRUE(zombie->RefreshTarget(0)) << "outside, and next to the player, it heads for the way in";
    zombie->CurrentRooms = rooms;
    zombie->RefreshTarget();
    EXPECT_EQ(zombie->TargetType, ZombieInfo::ETargetType::PLAYER);
}

TEST_F(CrowdStep, StragglersAreWrittenOffOnlyWhenFewAreLeft) {
    for (int i = 0; i < 9; ++i)
        AddStanding(NORMAL, {i, 0, 20});
    const ZombiePtr boss = AddStanding(BOSS, {-3, 0, 20});
    RunSeconds(18);
    ASSERT_EQ(Crowd().Zombies().size(), 10);

    Kill(ZombiePtr(Crowd().Zombies().front()));
    RunSeconds(16.9);
    EXPECT_EQ(Crowd().Zombies().size(), 9);
    RunSeconds(0.2);
    EXPECT_THAT(Crowd().Zombies(), testing::ElementsAre(boss));
    RunSeconds(8);
    EXPECT_EQ(Level().KilledZombies, 10);
}

TEST_F(CrowdStep, ClosingAGateRemovesThoseStillOutsideIt) {
    const ZombiePtr outside = AddStanding(NORMAL, {0, 0, 20}), inside = AddStanding(NORMAL, {0, 0, 4});
    RunFrames(3);
    Gate()->Owner().SetActive(false);
    RunFrames(3);
    EXPECT_TRUE(outside->IsDead());
    EXPECT_FALSE(inside->IsDead());
}

TEST_F(CrowdStep, ZombiesFeastAndCheerOverTheDeadPlayerUntilHeRises) {
    const ZombiePtr near = AddZombie(NORMAL, {0, 0, 3}), far = AddStanding(NORMAL, {0, 0, 20});
    Player().Die(NORMAL, 1);
    EXPECT_TRUE(RunUntil([&] { return near->ZombieState() == State::FEAST; }, 2));
    RunSeconds(3);
    EXPECT_EQ(far->ZombieState(), State::RUN);
    RunSeconds(5);
    EXPECT_EQ(near->ZombieState(), State::VICTORY);
    EXPECT_EQ(far->ZombieState(), State::VICTORY);

    Player().Respawn(false);
    RunFrames(3);
    EXPECT_EQ(near->ZombieState(), State::RUN);
    EXPECT_EQ(far->ZombieState(), State::RUN);
}

TEST_F(CrowdStep, FreezeAndBothStunsHoldAZombieAndWearOff) {
    const ZombiePtr zombie = AddZombie(NORMAL, {0, 0, 40});
    zombie->SetSpeed(2);
    RunFrames(3);
    EXPECT_NEAR(Travel(zombie, 1), 2, 0.1f);

    zombie->SetFreezePercentage(1);
    zombie->Stun(1);
    EXPECT_NEAR(Travel(zombie, 0.9), 0, 0.06f);
    EXPECT_EQ(zombie->FreezePercentage(), 1) << "A hard stun stops the thaw";
    EXPECT_NEAR(Travel(zombie, 3.1), 3, 0.15f);

    zombie->SetStunDuration(1);
    EXPECT_NEAR(Travel(zombie, 1), 0, 0.1f);
    EXPECT_NEAR(Travel(zombie, 1), 2, 0.1f);
}

TEST_F(CrowdStep, ABlowFallsWithItsClipWhateverHeldTheZombie) {
    const struct {
        EZombieType type;
        Vec3 position;
        float (*harm)();
        float landing; ///< Seconds into its clip.
    } cases[] = {{BUTCHER, {0, 0, 1.8f}, [] { return DamageTaken(); }, 1.1f},
                 {NORMAL, Gate()->Position() + Vec3(0, 0, 2), [] { return -Gate()->GetHealthPercent(); }, 1.05f}};
    for (const auto& attacker : cases) {
        const ZombiePtr zombie = AddZombie(attacker.type, attacker.position);
        const auto expectBlowInTime = [&](const char* after) {
            const float before = attacker.harm();
            float clipSeconds = 0;
            EXPECT_TRUE(RunUntil(
                [&] {
                    if (attacker.harm() > before)
                        return true;
                    clipSeconds = zombie->CrowdAnimation->CurrentFrame() / CrowdAnimator::kFramesPerSecond;
                    return false;
                },
                5));
            EXPECT_NEAR(clipSeconds, attacker.landing, 0.07f) << EnumName(attacker.type) << after;
        };
        expectBlowInTime(" at first");
        zombie->SetStunDuration(1);
        expectBlowInTime(" after a stun");
        for (int bullet = 0; bullet < 8; ++bullet) {
            zombie->Stun(0.1f);
            RunSeconds(0.2);
        }
        expectBlowInTime(" under a rifle's fire");
        zombie->SetFreezePercentage(1);
        RunSeconds(6);
        expectBlowInTime(" after a freeze");
        Kill(zombie);
    }
}

TEST_F(CrowdStep, UnderFireAWalkerTreadsOnAndADiggerComesOutOfHisHole) {
    const ZombiePtr walker = AddStanding(NORMAL, {0, 0, 20}), digger = AddZombie(DIGGER, {0, 0, 30});
    ASSERT_TRUE(RunUntil([&] { return digger->ZombieState() == State::DIG_OUT && !digger->NoTarget; }, 8));
    for (const ZombiePtr& zombie : {walker, digger}) {
        const float frame = zombie->CrowdAnimation->CurrentFrame();
        zombie->Stun(1);
        RunSeconds(0.2);
        EXPECT_NE(zombie->CrowdAnimation->CurrentFrame(), frame) << EnumName(zombie->ZombieType);
    }
}

TEST_F(CrowdStep, APushWaitsUntilTheZombieRuns) {
    const ZombiePtr zombie = AddZombie(NORMAL, {0, 0, 30});
    zombie->SetSpeed(2);
    Crowd().SetAllZombiesToIdle();
    zombie->AddKnockbackForce({5, 3, 0}, 25);
    EXPECT_EQ(Travel(zombie, 0.5), 0);
    Crowd().ResetAllZombiesState();
    RunSeconds(0.1);
    EXPECT_NEAR(zombie->Position().x, 1, 0.05f);
}

} // namespace
