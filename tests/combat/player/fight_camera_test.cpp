#include "engine/render/camera.h"
#include "support/crowd_test.h"

namespace {

class FightCameraTest : public CrowdTest {
protected:
    float LeanWith(std::initializer_list<std::pair<EZombieType, float>> zombies) {
        std::vector<ZombiePtr> added;
        for (const auto& [type, x] : zombies)
            added.push_back(AddStanding(type, Player().Position() + Vec3(x, 0, 0)));
        RunSeconds(4);
        const float lean = Camera::Main()->Position().x - Player().Position().x;
        for (const ZombiePtr& zombie : added)
            Crowd().UnregisterZombie(*zombie, true);
        return lean;
    }
};

TEST_F(FightCameraTest, TheViewLeansTowardTheAttackAndMostOfAllTowardABoss) {
    using enum EZombieType;
    const float lone = LeanWith({{NORMAL, 5}});
    EXPECT_GT(lone, 0.2f);
    EXPECT_NEAR(LeanWith({{NORMAL, 5}, {NORMAL, -5}}), 0, 0.05f);
    EXPECT_LT(LeanWith({{NORMAL, 5}, {BOSS, -5}}), -lone);

    LeanWith({{BOSS, 5}});
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    RunSeconds(2);
    EXPECT_NEAR(Camera::Main()->Position().x, Player().Position().x, 0.05f);
}

} // namespace
