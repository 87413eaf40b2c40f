#include "combat/player/player_movement.h"
#include "combat/zombies/acid.h"
#include "engine/animation/crowd_animator.h"
#include "engine/particles/particle_system.h"
#include "engine/render/renderer.h"
#include "support/crowd_test.h"

using enum EZombieType;

namespace {

class SpecialAttacks : public CrowdTest {
protected:
    static bool Warns(const ZombiePtr& zombie) {
        return zombie->ZombieObject->Find("Warning")->GetComponent<Renderer>()->IsEnabled();
    }
    /// Moves the player round the zombie as fast as he runs.
    void CircleAround(const ZombiePtr& zombie, double seconds) {
        for (double time = 0; time < seconds; time += Engine::kFrameSeconds) {
            const Vec3 offset = Math::Flat(Player().Position() - zombie->Position());
            const float degrees = Player().PlayerMovement()->MaxSpeed / glm::length(offset) * Math::kRadToDeg / 60;
            Player().Teleport(zombie->Position() + Math::AngleAxis(degrees, Math::kUp) * offset);
            RunFrames();
        }
    }
};

TEST_F(SpecialAttacks, AcidLandsWhereThePlayerStoodAndBurnsOnceASecond) {
    Parameters().InvicibilityCooldown.SetValueFromABTest(0.0f);
    const ZombiePtr spitter = AddZombie(SPITTER, {0, 0, 4});
    RunSeconds(0.95);
    EXPECT_EQ(InPlay<AcidBall>().size(), 0);
    RunSeconds(0.15);
    ASSERT_EQ(InPlay<AcidBall>().size(), 1);
    Kill(spitter);

    ASSERT_TRUE(RunUntil([] { return !InPlay<AcidPuddle>().empty(); }, 1));
    EXPECT_LT(glm::length(Math::Flat(InPlay<AcidPuddle>()[0]->Position())), 0.01f);
    RunSeconds(2.5);
    EXPECT_EQ(DamageTaken(), 3);
    Player().Teleport({2, 0, 0});
    RunSeconds(7.6);
    EXPECT_EQ(DamageTaken(), 3);
    EXPECT_EQ(InPlay<AcidPuddle>().size() + InPlay<AcidBall>().size(), 0);
}

TEST_F(SpecialAttacks, TheBossSpitsThreeLinesAndThenACircle) {
    AddZombie(BOSS_SPITTER, {0, 0, 4.5f});
    RunSeconds(6.9);
    std::map<int, int> alongTheLine;
    for (const auto& puddle : InPlay<AcidPuddle>())
        ++alongTheLine[Math::RoundToInt(puddle->Position().z)];
    EXPECT_EQ(alongTheLine, (std::map<int, int>{{-3, 3}, {0, 3}, {3, 3}}));

    RunSeconds(2);
    const auto puddles = InPlay<AcidPuddle>();
    EXPECT_EQ(puddles.size(), 15);
    EXPECT_EQ(std::ranges::count_if(puddles, [](const auto& puddle) { return std::abs(puddle->Position().x) > 2.5f; }),
              4);
}

TEST_F(SpecialAttacks, TheButcherMarksHisLaneAndHitsWhoeverStaysInIt) {
    const ZombiePtr butcher = AddZombie(BUTCHER, {0, 0, 1.8f});
    RunSeconds(1);
    EXPECT_TRUE(Warns(butcher));
    EXPECT_EQ(DamageTaken(), 0);
    RunSeconds(0.3);
    EXPECT_FALSE(Warns(butcher));
    EXPECT_EQ(DamageTaken(), 1);
}

// A player at a gate stands on its trap.
TEST_F(SpecialAttacks, NoTrapHidesWhereABlowLands) {
    const Ref<Object> trap = Instantiate(Assets::Template("defences/spike_trap"), {9, 0, 0});
    RunSeconds(1); // It pops up.
    const float top = trap->Find("Plate")->GetComponent<Renderer>()->WorldBounds().Max().y;
    ASSERT_GT(top, 0.1f);

    AddZombie(SPITTER, {0, 0, 4});
    ASSERT_TRUE(RunUntil([] { return !InPlay<AcidBall>().empty(); }, 2));
    const std::vector<Ref<ParticleSystem>> particles = Scenes::FindAll<ParticleSystem>();
    EXPECT_TRUE(std::ranges::any_of(particles, [top](const Ref<ParticleSystem>& system) {
        return system->Owner().Name() == "Mark" && system->Position().y > top;
    }));
    ASSERT_TRUE(RunUntil([] { return !InPlay<AcidPuddle>().empty(); }, 1));
    EXPECT_GT(InPlay<AcidPuddle>()[0]->Owner().Find("Pool")->Position().y, top);

    for (const EZombieType type : {BUTCHER, BOSS_FROZEN})
        EXPECT_GT(AddZombie(type, {0, 0, 8})->ZombieObject->Find("Warning")->Position().y, top) << EnumName(type);
}

TEST_F(SpecialAttacks, RunningSidewaysDodgesTheSmashAndTheBreath) {
    for (const EZombieType type : {BUTCHER, BOSS_FROZEN}) {
        Player().Teleport({0, 0, 3.5f});
        const ZombiePtr zombie = AddZombie(type, Vec3(0));
        CircleAround(zombie, 5);
        EXPECT_EQ(DamageTaken(), 0) << EnumName(type);
        Kill(zombie);
    }
}

TEST_F(SpecialAttacks, AnAttackThatReachesFartherThanItsZombieFollowsStillComes) {
    Parameters().SpitterFollowRange.SetValueFromABTest(3.0f);
    Parameters().BossFrozenFollowRange.SetValueFromABTest(3.0f);
    for (const EZombieType type : {SPITTER, BOSS_SPITTER, BOSS_FROZEN}) {
        const float before = DamageTaken();
        const ZombiePtr zombie = AddStanding(type, {0, 0, 4.5f});
        EXPECT_TRUE(RunUntil([&] { return DamageTaken() > before; }, 3)) << EnumName(type);
        Kill(zombie);
        RunSeconds(1);
    }
}

TEST_F(SpecialAttacks, TheBreathChillsWhatIsInItsConeEvenFromAStunnedBoss) {
    const ZombiePtr boss = AddZombie(BOSS_FROZEN, {0, 0, 4.5f});
    const ZombiePtr ahead = AddStanding(NORMAL, {0.2f, 0, 2.5f}), aside = AddStanding(NORMAL, {2, 0, 2.5f});
    RunSeconds(0.5);
    EXPECT_TRUE(Warns(boss));
    boss->SetStunDuration(5);
    RunSeconds(0.3);
    EXPECT_EQ(DamageTaken(), 1);
    EXPECT_NEAR(Player().PlayerMovement()->FreezePercentage(), 0.7f * (1.3f - 4.5f / 7), 0.11f);
    EXPECT_GT(ahead->FreezePercentage(), 0.9f);
    EXPECT_EQ(aside->FreezePercentage() + boss->FreezePercentage(), 0);
}

TEST_F(SpecialAttacks, AFrozenAttackerStillSpitsAndBreathesInTimeWithItsClip) {
    const std::pair<EZombieType, float> landings[] = {{SPITTER, 1.0f}, {BOSS_FROZEN, 0.7f}};
    for (const auto& [type, clipSeconds] : landings) {
        const ZombiePtr zombie = AddZombie(type, {0, 0, 4.5f});
        RunFrames(3);
        zombie->SetFreezePercentage(1);
        ASSERT_TRUE(RunUntil([&] { return zombie->SpecialAttackCooldown > 1.5f; }, 2)) << EnumName(type);
        EXPECT_NEAR(zombie->CrowdAnimation->CurrentFrame() / CrowdAnimator::kFramesPerSecond, clipSeconds, 0.05f)
            << EnumName(type);
        Kill(zombie);
    }
}

TEST_F(SpecialAttacks, NothingThatLandsAfterTheVictoryHurts) {
    AddZombie(BUTCHER, {0, 0, 4});
    AddZombie(BOSS_FROZEN, {4, 0, 0});
    AddZombie(SPITTER, {-4, 0, 0});
    RunSeconds(0.5);
    Shortcuts::GameStateManager().SetState(EGameState::VICTORY);
    RunSeconds(2);
    EXPECT_EQ(DamageTaken(), 0);
    EXPECT_EQ(Player().PlayerMovement()->FreezePercentage(), 0);
}

TEST_F(SpecialAttacks, TheDiggerTravelsUnseenAndComesUpNearWhereThePlayerWas) {
    const ZombiePtr digger = AddZombie(DIGGER, {0, 0, 20});
    ASSERT_TRUE(RunUntil([&] { return digger->ZombieState() == State::DIG_IN; }, 2.1));
    EXPECT_TRUE(digger->NoTarget);
    Player().Teleport({3.5f, 0, -4});

    ASSERT_TRUE(RunUntil([&] { return digger->ZombieState() == State::DIG_OUT; }, 4.4));
    RunSeconds(0.4);
    EXPECT_LE(glm::length(digger->Position()), 2.01f);
    EXPECT_TRUE(digger->NoTarget);
    RunSeconds(0.2);
    EXPECT_FALSE(digger->NoTarget);
    EXPECT_TRUE(RunUntil([] { return DamageTaken() > 0; }, 5));
}

TEST_F(SpecialAttacks, NoDiggerComesUpBehindAWall) {
    Player().Teleport({4.2f, 0, -5.2f}); // In a corner of the room, which is 10 m by 12.
    std::vector<ZombiePtr> diggers;
    for (int i = 0; i < 20; ++i)
        diggers.push_back(AddZombie(DIGGER, {0, 0, 12.0f + static_cast<float>(i)}));
    ASSERT_TRUE(RunUntil(
        [&] { return std::ranges::all_of(diggers, [](const ZombiePtr& digger) { return digger->NoTarget; }); }, 3));
    for (const ZombiePtr& digger : diggers) {
        EXPECT_LT(digger->DigTarget.x, 5);
        EXPECT_GT(digger->DigTarget.z, -6);
    }
}

TEST_F(SpecialAttacks, AcidIsGoneAfterAReviveAndAtTheNextLevel) {
    using enum EGameState;
    for (const std::vector<EGameState>& way : {std::vector{GAMEOVER, INGAME}, {VICTORY, LOBBY, INGAME}}) {
        const ZombiePtr spitter = AddZombie(SPITTER, {0, 0, 4});
        ASSERT_TRUE(RunUntil([] { return !InPlay<AcidPuddle>().empty(); }, 3));
        Kill(spitter);
        for (const EGameState state : way) {
            Shortcuts::GameStateManager().SetState(state);
            ASSERT_TRUE(RunUntil([state] { return Shortcuts::GameStateManager().State() == state; }, 3));
        }
        EXPECT_EQ(InPlay<AcidPuddle>().size(), 0);
    }
}

} // namespace
