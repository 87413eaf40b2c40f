#include "world/traps/trap.h"

#include "combat/zombies/ragdoll.h"
#include "core/save/game_save_data.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "support/crowd_test.h"

namespace {

class Traps : public CrowdTest {
protected:
    using enum Trap::TrapState;

    void Lay(std::string_view kind) {
        m_trap = Spawn(fmt::format(R"({{"template": "defences/{}_trap", "position": [200, 0, 200]}})", kind))
                     ->GetComponent<Trap>();
        m_trap->OnStateChanged.Add(this, [this](Trap&, Trap::TrapState state) { m_reported.push_back(state); });
        RunSeconds(0.6);
    }

    /// Its health is that many times the level's base.
    ZombiePtr AddVictim(float x, float health) {
        const ZombiePtr zombie = AddStanding(EZombieType::NORMAL, m_trap->Position() + Math::kRight * x);
        zombie->Health = zombie->MaxHealth = health * Crowd().BaseZombieHealth();
        return zombie;
    }

    float SecondsUntil(Trap::TrapState state) {
        const double start = Time::Now();
        EXPECT_TRUE(RunUntil([&] { return m_trap->State == state; }, 15));
        return static_cast<float>(Time::Now() - start);
    }

    Ref<Trap> m_trap;
    std::vector<Trap::TrapState> m_reported;
};

TEST_F(Traps, SpikesStrikeAllInTheBoxOnceAndThenCoolDown) {
    Lay("spike");
    const ZombiePtr weak = AddVictim(-0.8f, 2.9f);
    const ZombiePtr strong = AddVictim(0.8f, 4);
    const ZombiePtr outside = AddVictim(3, 1);
    EXPECT_NEAR(SecondsUntil(ACTIVATED), 1, 0.07f);
    EXPECT_TRUE(weak->IsDead());
    EXPECT_NEAR(strong->GetHealthPercent(), 0.25f, 0.001f);
    EXPECT_EQ(outside->GetHealthPercent(), 1);
    EXPECT_EQ(Shortcuts::SaveData().TrapKillCount, 1);

    EXPECT_NEAR(SecondsUntil(COOLING_DOWN), 0.3f, 0.05f);
    EXPECT_NEAR(m_trap->GetCooldownRatio(), 1, 0.01f);
    EXPECT_NEAR(SecondsUntil(READY), 10, 0.05f);
    EXPECT_EQ(m_trap->GetCooldownRatio(), 0);
    // Whoever is still standing on it sets it off again.
    SecondsUntil(ACTIVATED);
    EXPECT_TRUE(strong->IsDead());
}

TEST_F(Traps, AStrikeThatFindsNobodyIsReadyAgainAtOnce) {
    Lay("spike");
    const ZombiePtr zombie = AddVictim(0, 1);
    SecondsUntil(ABOUT_TO_ACTIVATE);
    Kill(zombie);
    RunSeconds(1.2);
    EXPECT_EQ(m_reported, (std::vector{ABOUT_TO_ACTIVATE, READY, READY}));
}

TEST_F(Traps, FireBurnsOnceASecondAndTheUpgradeShortensTheCooldown) {
    Lay("fire");
    UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
    upgrades.SetUpgradeLevel(EUpgradeType::TRAP, 10);
    upgrades.OnUpgrade(EUpgradeType::TRAP);
    const ZombiePtr zombie = AddVictim(0, 10);
    EXPECT_NEAR(SecondsUntil(ACTIVATED), 0.5f, 0.07f);
    EXPECT_NEAR(zombie->GetHealthPercent(), 0.98f, 0.001f);
    EXPECT_NEAR(SecondsUntil(COOLING_DOWN), 5, 0.05f);
    EXPECT_NEAR(zombie->GetHealthPercent(), 0.9f, 0.001f);
    EXPECT_EQ(Audio::PlayingCount("Trap_Fire"), 0);
    EXPECT_NEAR(SecondsUntil(READY), 5, 0.05f);
}

TEST_F(Traps, WhoeverBurnsToDeathLeavesACharredBody) {
    Lay("fire");
    const ZombiePtr weak = AddVictim(0, 0.1f);
    ASSERT_TRUE(RunUntil([&] { return weak->IsDead(); }, 2));
    const auto bodies = InPlay<Ragdoll>();
    ASSERT_EQ(bodies.size(), 1);
    EXPECT_EQ(bodies[0]->GetComponentInChildren<Renderer>()->GetMaterial(), Assets::Load<Material>("zombies/burnt"));
}

TEST_F(Traps, TheLobbyPutsAFireOutForGood) {
    Lay("fire");
    AddVictim(0, 10);
    SecondsUntil(ACTIVATED);
    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    EXPECT_LT(SecondsUntil(READY), 4);
    EXPECT_EQ(Audio::PlayingCount("Trap_Fire"), 0);
    RunSeconds(6);
    EXPECT_EQ(m_trap->State, READY);
}

} // namespace
