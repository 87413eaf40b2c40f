#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/rewards/currency_rewards.h"
#include "economy/rewards/drone_module_rewards.h"
#include "economy/rewards/free_use_rewards.h"
#include "economy/rewards/unlock_rewards.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/serial.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/i18n.h"

#include <set>

namespace {

class RewardsTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }

    /// Claims a kind that ends at once.
    void Claim(RewardBase&& reward) {
        int ends = 0;
        EXPECT_TRUE(reward.CanBeRewarded(m_data));
        reward.Claim(m_data, [&ends] { ++ends; });
        EXPECT_EQ(ends, 1);
    }

    RewardBase::OverrideData m_data;
};

TEST_F(RewardsTest, CurrenciesTakeTheirOwnFactorAndRoundTiesToEven) {
    m_data.MainCurrencyFactor = 1.5f;
    m_data.GemCurrencyFactor = 2;
    EXPECT_EQ(RewardCurrency(Shortcuts::MainCurrency(), 5).GetAmount(m_data), 8);
    EXPECT_EQ(RewardCurrency(Shortcuts::MainCurrency(), 7).GetAmount(m_data), 10);
    EXPECT_EQ(RewardCurrency(Shortcuts::WeaponTokenCurrency(), 7).GetAmount(m_data), 14);

    const RewardCurrencyRandom random(Shortcuts::HardCurrency(), 10, 13);
    EXPECT_EQ(random.GetAmount(m_data), 20);
    std::set<int> amounts;
    for (int draw = 0; draw < 100 && random.GenerateRandomValue(m_data.RandomData); ++draw)
        amounts.insert(random.GetAmount(m_data));
    EXPECT_THAT(amounts, testing::ElementsAre(20, 22, 24));
}

TEST_F(RewardsTest, ACurrencyIsPaidByItsFlyInAndEndsAfterIt) {
    WriteAsset("templates/payer.json", R"({"template": "ui/view", "with": {"nameless": true, "startsHidden": false},
        "children": [{"template": "ui/fly_in", "with": {"currency": "gems", "effect": "ui/gem_fly"}}]})");
    m_data.HcCurrencyFX = Instantiate(Assets::Template("payer"))->GetComponentInChildren<CurrencyFXUI>();
    RunFrames(2);
    m_data.Origin = "achievement";
    m_data.CurrencyType = Shortcuts::HardCurrency();
    RewardCurrency reward(Shortcuts::MainCurrency(), 25);
    reward.SetOther(m_data);

    ResourceEvents events;
    const float before = Gems();
    std::vector<float> gainedAtEnd;
    reward.Claim(m_data, [&] { gainedAtEnd.push_back(Gems() - before); });
    EXPECT_EQ(Gems(), before);
    RunSeconds(5);
    EXPECT_THAT(gainedAtEnd, testing::ElementsAre(25));
    EXPECT_THAT(events.Take(), testing::ElementsAre("Source hard_currency 25 reward achievement"));
}

TEST_F(RewardsTest, UnlocksAreGrantedAtOnceAndOnlyOnce) {
    Claim(RewardSkin(EPlayerSkinType::LAVA));
    EXPECT_FALSE(RewardSkin(EPlayerSkinType::LAVA).CanBeRewarded(m_data));
    EXPECT_EQ(Save().CurrentPlayerSkin, EPlayerSkinType::DEFAULT);

    Claim(RewardWeapon(WeaponType::UZI));
    EXPECT_FALSE(RewardWeapon(WeaponType::UZI).CanBeRewarded(m_data));
    EXPECT_FALSE(RewardTryWeapon(WeaponType::UZI, 2).CanBeRewarded(m_data));

    Claim(RewardTryWeapon(WeaponType::CROSSBOW, 2));
    EXPECT_EQ(Save().CurrentWeapon, WeaponType::CROSSBOW);
    EXPECT_FALSE(Save().AllWeaponData[WeaponType::CROSSBOW].Unlocked);
    EXPECT_EQ(Shortcuts::Get<TryGunPopupButton>()->RemainingGames, 3);

    const auto upgrades = Shortcuts::Get<UpgradeSystem>();
    const auto health = EUpgradeType::PLAYER_HEALTH;
    const float coins = Coins();
    Claim(RewardPlayerUpgrade(health));
    EXPECT_EQ(upgrades->GetUpgradeLevel(health), 1);
    EXPECT_EQ(Coins(), coins);
    upgrades->SetUpgradeLevel(health, upgrades->GetUpgradeMaxLevel(health));
    EXPECT_FALSE(RewardPlayerUpgrade(health).CanBeRewarded(m_data));
}

TEST_F(RewardsTest, FreeUsesAreCountedOrMadeFreeForGood) {
    Save().IsPowerupFree = Save().IsBotFree = false;
    Claim(RewardArenaLevel(2));
    Claim(RewardWheelOfFortuneSpins(3));
    Claim(RewardPowerUps(100));
    EXPECT_FALSE(Save().IsPowerupFree);
    Claim(RewardPowerUps(101));
    EXPECT_EQ(std::tuple(Save().ArenaFreeAccessCount, Save().FreeWheelOfFortuneSpins, Save().FreePowerups),
              std::tuple(2, 3, 100));
    EXPECT_FALSE(RewardPowerUps(1).CanBeRewarded(m_data));

    Referable listener;
    bool freeWhenTold = false;
    AdaptiveIAPPopup::OnBotPurchased.Add(&listener, [&] { freeWhenTold = Save().IsBotFree; });
    Claim(RewardP2Bot());
    EXPECT_TRUE(freeWhenTold);
    EXPECT_FALSE(RewardP2Bot().CanBeRewarded(m_data));
    EXPECT_FALSE(RewardNoAds().CanBeRewarded(m_data));
    EXPECT_THROW(RewardPowerUps(1).GenerateRandomValue(m_data.RandomData), std::logic_error);
}

TEST_F(RewardsTest, RandomDronePartsFollowTheirLoot) {
    const RewardDroneModuleRandom reward(EDroneModuleType::SHIELD);
    EXPECT_EQ(std::pair(reward.GetName(m_data, false), reward.GetAmount(m_data)), std::pair(std::string("SHIELD"), 5));
    EXPECT_FALSE(reward.CanBeRewarded(m_data)) << "No module has parts to find yet";
    Shortcuts::LevelManager().SetCurrentLevelIndex(20);
    std::set<std::string> modules;
    for (int draw = 0; draw < 50 && reward.GenerateRandomValue(m_data.RandomData); ++draw)
        modules.insert(reward.GetName(m_data, false));
    EXPECT_THAT(modules, testing::ElementsAre("GRENADE_LAUNCHER", "RIFLE")) << "The others come later";
    m_data.RandomData = DroneLoot{EDroneModuleType::TESLA, 2};
    EXPECT_EQ(std::pair(reward.GetName(m_data, false), reward.GetAmount(m_data)), std::pair(std::string("TESLA"), 2));
    EXPECT_TRUE(reward.CanBeRewarded(m_data));
    Save().DroneModulesData[EDroneModuleType::TESLA].Level = DroneModuleData::MAX_DRONE_MODULE_LEVEL;
    EXPECT_FALSE(reward.CanBeRewarded(m_data));
}

TEST_F(RewardsTest, EveryKindHasAnIconAndATranslatedNameAndSurvivesASave) {
    const std::vector<std::shared_ptr<RewardBase>> rewards = {
        std::make_shared<RewardCurrency>(Shortcuts::WeaponTokenCurrency(), 4),
        std::make_shared<RewardCurrencyRandom>(Shortcuts::HardCurrency(), 3, 9),
        std::make_shared<RewardDroneModule>(EDroneModuleType::GRENADE_LAUNCHER, 4),
        std::make_shared<RewardDroneModuleRandom>(EDroneModuleType::TESLA),
        std::make_shared<RewardSkin>(EPlayerSkinType::GALAXY),
        std::make_shared<RewardWeapon>(WeaponType::UZI),
        std::make_shared<RewardTryWeapon>(WeaponType::MINIGUN, 2),
        std::make_shared<RewardPlayerUpgrade>(EUpgradeType::FIRE_RATE),
        std::make_shared<RewardArenaLevel>(2),
        std::make_shared<RewardPowerUps>(3),
        std::make_shared<RewardWheelOfFortuneSpins>(4),
        std::make_shared<RewardNoAds>(),
        std::make_shared<RewardP2Bot>(),
    };
    std::vector<std::shared_ptr<RewardBase>> loaded;
    Serial::FromJson(Serial::ToJson(rewards), loaded);
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        const std::string key = rewards[i]->GetName(m_data, true);
        EXPECT_TRUE(I18n::HasKey(key)) << key;
        EXPECT_TRUE(rewards[i]->GetTexture(m_data)) << key;
        EXPECT_EQ(loaded.at(i)->GetName(m_data, true), key);
        EXPECT_EQ(loaded.at(i)->GetAmount(m_data), rewards[i]->GetAmount(m_data)) << key;
    }
    EXPECT_EQ(RewardSkin(EPlayerSkinType::GALAXY).GetTexture(m_data).GetKind(), Sprite::Kind::Model);
}

} // namespace
