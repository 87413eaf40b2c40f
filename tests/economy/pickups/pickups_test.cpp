#include "core/items/inventory.h"
#include "core/pools/master_pool.h"
#include "economy/pickups/coin_object.h"
#include "economy/pickups/timed_pickups.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/audio/audio.h"
#include "engine/physics/rigidbody.h"
#include "support/crowd_test.h"
#include "world/game_logic.h"
#include "world/worlds/world_manager.h"

using testing::Contains;

namespace {

class Pickups : public CrowdTest {
protected:
    static void KillWorth(float coins, float gems, Vec3 position) {
        const ZombiePtr zombie = AddStanding(EZombieType::NORMAL, position);
        zombie->Coins = coins;
        zombie->Gems = gems;
        Kill(zombie);
    }
    static float Wallet() { return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()); }
};

TEST_F(Pickups, AKillIsBookedAtOnceAndItsCoinsBounceAndFlyToThePlayer) {
    Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->CoinMultiplier = 1.5f;
    const float wallet = Wallet();
    KillWorth(3.5f, 0, {0, 0, 12});
    KillWorth(2.5f, 1, {2, 0, 12});
    EXPECT_EQ(Level().CoinEarnedThisLevel, (4 + 2) * 3);
    EXPECT_EQ(Shortcuts::Get<PiggyBankManager>()->GetEarnedGemsThisLevelRaw(), 2);

    RunSeconds(0.58);
    EXPECT_EQ(InPlay<CoinObject>().size(), 4 + 2 + 2);
    EXPECT_THAT(Audio::TakePlayedNames(), Contains("Coin_Drop"));
    RunSeconds(1.3);
    EXPECT_EQ(InPlay<CoinObject>().size(), 0);
    EXPECT_THAT(Audio::TakePlayedNames(), testing::IsSupersetOf({"Coin_Pickup", "Gem_Pickup"}));
    EXPECT_EQ(Wallet(), wallet);
}

TEST_F(Pickups, ACoinOutOfReachFreezesAndTimesOutUnlessItIsSweptUp) {
    Shortcuts::Get<GameLogic>()->EnableGlobalCoinMagnetThisLevel();
    KillWorth(1, 0, {0, 0, 40});
    RunSeconds(44.5);
    ASSERT_EQ(InPlay<CoinObject>().size(), 1);
    EXPECT_TRUE(InPlay<CoinObject>()[0]->Rigidbody()->IsKinematic());
    RunSeconds(1);
    EXPECT_EQ(InPlay<CoinObject>().size(), 0);

    KillWorth(1, 0, {0, 0, 40});
    Shortcuts::GameStateManager().SetState(EGameState::VICTORY);
    EXPECT_TRUE(RunUntil([] { return InPlay<CoinObject>().empty(); }, 5));
}

TEST_F(Pickups, AFirstAidCaseHealsOnTouchOrGoesAfterAMinute) {
    Player().TakeDamage(EZombieType::NORMAL, 40, 1);
    MasterPool::SpawnObject(Pools().HealthPickup, {0, 0, 0.5f});
    MasterPool::SpawnObject(Pools().HealthPickup, {0, 0, 4});
    RunSeconds(59.5);
    EXPECT_NEAR(DamageTaken(), 40 - 0.3f * Player().MaxHealth(), 1);
    EXPECT_EQ(InPlay<HealthPickup>().size(), 1);
    RunSeconds(1);
    EXPECT_EQ(InPlay<HealthPickup>().size(), 0);
}

TEST_F(Pickups, PlacedDynamiteWaitsForThePlayerAndArmsHim) {
    const Ref<Object> pickup = Spawn(
        R"({"template": "pickups/dynamite", "position": [3, 0, 0], "DynamitePickup": {"m_preventRecycle": true}})");
    std::optional<WeaponType> asked;
    Player().OnSwitchWeapon.Add(this, [&](WeaponType, WeaponType next) { asked = next; });
    RunSeconds(61);
    Player().Teleport({3, 0, 0});
    RunFrames(3);
    EXPECT_EQ(asked, WeaponType::DYNAMITE);
    EXPECT_FALSE(pickup);
}

TEST_F(Pickups, ASceneCoinPaysStraightIntoTheWalletOnce) {
    const float wallet = Wallet();
    const Ref<Object> coin = Spawn(fmt::format(R"({{"layer": "Trigger", "SphereCollider": {{"isTrigger": true}},
        "Coin": {{"m_currency": "{}", "m_coinSound": "Coin_Pickup", "m_coinFX": "@pickups/coin_collected"}}}})",
                                               Shortcuts::MainCurrency()->AssetName()));
    RunSeconds(0.3);
    EXPECT_EQ(Wallet(), wallet + 1);
    EXPECT_FALSE(coin->IsActive());
}

} // namespace
