#include "combat/effects/boss_vfx.h"
#include "combat/effects/custom_blood_particle.h"
#include "combat/effects/death_fx.h"
#include "combat/effects/return_to_pool.h"
#include "core/levels/base_level.h"
#include "core/levels/q_level_manager.h"
#include "core/pools/master_pool.h"
#include "engine/animation/animator.h"
#include "engine/particles/particle_system.h"
#include "support/crowd_test.h"

namespace {

using CombatEffects = CrowdTest;

TEST_F(CombatEffects, ABossLevelHasOneEffectThroughARevive) {
    const Object& effects = InPlay<BossVFX>().at(0)->Owner();
    EXPECT_EQ(effects.ChildCount(), 0);
    Shortcuts::LevelManager().SetCurrentLevel(Assets::Load<BaseLevel>("10"));
    GameStateManager& states = Shortcuts::GameStateManager();
    for (int revive = 0; revive < 2; ++revive) {
        states.SetState(EGameState::GAMEOVER);
        states.SetState(EGameState::INGAME);
        EXPECT_EQ(effects.ChildCount(), 1);
    }
    states.SetState(EGameState::LOBBY);
    EXPECT_TRUE(RunUntil([&] { return effects.ChildCount() == 0; }, 4));
}

TEST_F(CombatEffects, ADeathSpraysTheZombiesColourAndLeavesSplattersOnTheFloor) {
    Kill(AddStanding(EZombieType::FAST, {0, 0, 4}));
    EXPECT_EQ(InPlay<CustomBloodParticle>().at(0)->GetComponent<ParticleSystem>()->StartColor(),
              Parameters().FastZombieColor.Value());
    RunSeconds(1.2);
    const auto splatters = DeathFX::AllDeathFX.at(0)->Owner().Find("Splatter")->GetComponent<ParticleSystem>();
    ASSERT_EQ(splatters->ParticleCount(), 8);
    EXPECT_LT(splatters->Particles()[0].position.y, 0.1f);
    EXPECT_EQ(splatters->Particles()[0].color, Parameters().ZombieBloodColor.Value());
    DeathFX::AllDeathFX[0]->Clear();
    EXPECT_EQ(splatters->ParticleCount(), 0);
}

struct KoreanDevice {
    KoreanDevice() { setenv("LANG", "ko_KR.UTF-8", 1); }
};

/// The game asks for the region once, as it starts.
class RegionWithoutBlood : KoreanDevice, public CrowdTest {};

TEST_F(RegionWithoutBlood, ABossDoesNotBleedInHisColour) {
    for (const EZombieType boss : {EZombieType::BOSS, EZombieType::BOSS_SPITTER}) {
        const ZombiePtr zombie = AddStanding(boss, {0, 0, 4});
        Shoot(zombie, 1);
        const auto blood = InPlay<CustomBloodParticle>();
        ASSERT_FALSE(blood.empty());
        for (const Ref<CustomBloodParticle>& drops : blood)
            EXPECT_NE(drops->GetComponent<ParticleSystem>()->StartColor(), zombie->Color) << EnumName(boss);
    }
}

TEST_F(CombatEffects, ParticlesAndClipsSendTheirObjectBackEachTimeItIsUsed) {
    const Ref<Object> cracks = Pools().DiggerCracks, holes = Pools().DiggerHoleEffect;
    for (const Ref<Object>& source : {cracks, holes}) {
        MasterPool::DestroyPool(source);
        MasterPool::RegisterObject(source, false, 1);
    }
    for (int use = 0; use < 2; ++use) {
        const Ref<Object> crack = PlayPooledEffect(cracks, Vec3(0))->Owner();
        const Ref<Object> hole = MasterPool::SpawnObject(holes, Vec3(0));
        RunSeconds(1.5);
        EXPECT_TRUE(crack->IsActive() && hole->IsActive());
        RunSeconds(1.6);
        EXPECT_THAT(MasterPool::GetAllObjectsInPool(cracks), testing::ElementsAre(crack));
        EXPECT_THAT(MasterPool::GetAllObjectsInPool(holes), testing::ElementsAre(hole));
    }
}

using LoneZombie = EngineTest;

TEST_F(LoneZombie, PlaysItsClipAndThenDrawsAnIdle) {
    WriteAsset("animations/lone.json", R"({"include": ["zombies/common"], "layers": [{"states": [
        {"name": "Zombie_Run"}, {"name": "Zombie_Idle"},
        {"name": "Zombie_Scream", "behaviours": [{"$type": "ChooseRandomAnimOnExit", "m_idleNames": ["Zombie_Idle"]}]}]}]})");
    const auto animator =
        Spawn(R"({"model": "zombies/normal", "animator": "lone", "ZombieAnimator": {"clip": "Zombie_Scream"}})")
            ->GetComponent<Animator>();
    RunSeconds(1.9);
    EXPECT_EQ(animator->CurrentState().name, "Zombie_Scream");
    RunSeconds(0.2);
    EXPECT_EQ(animator->CurrentState().name, "Zombie_Idle");
}

} // namespace
