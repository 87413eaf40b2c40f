#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/audio/audio.h"
#include "engine/canvas/rect_transform.h"
#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"
#include "screens/end_of_level/gauge_swing.h"
#include "screens/held_interstitials.h"
#include "screens/screen_test.h"
#include "world/level/level_logic.h"

namespace {

class EndOfLevel : public ScreenTest {
protected:
    /// Wins at once, having picked up that many coins, and shows the view.
    void Win(int levelIndex, int coinsPickedUp = 0) {
        StartLevel(levelIndex);
        Logic().CoinEarnedThisLevel = coinsPickedUp;
        Enter(VICTORY);
        RunFrames();
        UIViewManager::ShowView("VictoryScreen");
    }

    void AwaitLobby() {
        ASSERT_TRUE(RunUntil([] { return State() == LOBBY; }, 6));
    }

    void Fall() {
        Player().Die(EZombieType::NORMAL, 0);
        ASSERT_TRUE(RunUntil([] { return State() == GAMEOVER; }, 5));
        RunSeconds(2);
    }

    static PiggyBankManager& Bank() { return *Shortcuts::Get<PiggyBankManager>(); }
    static Ref<EndLevelCoinMultiplierGauge> LobbyGauge() {
        return Part("RVCoins", "Gauge")->GetComponent<EndLevelCoinMultiplierGauge>();
    }
};

TEST(GaugeSwingSectors, ABorderBelongsToTheSectorBeforeIt) {
    const std::pair<float, int> cases[] = {{0, 0},     {0.23f, 0}, {0.24f, 1}, {0.42f, 1}, {0.5f, 2},
                                           {0.58f, 2}, {0.77f, 3}, {0.78f, 4}, {1, 4}};
    for (const auto& [position, sector] : cases)
        EXPECT_EQ(GaugeSwing::SectorAt(position), sector) << position;
}

TEST_F(EndOfLevel, VictoryShowsWhatTheLobbyThenPaysAndLeavesByItself) {
    Win(0);
    const float coins = Coins(), gems = Gems();
    RunSeconds(1.5);
    const std::vector<std::string> shown = Canvases::VisibleTexts();
    EXPECT_FALSE(IsVisible("IngameScreen"));
    EXPECT_FALSE(Part("VictoryScreen", "Piggy")->IsActive());
    AwaitLobby();
    ASSERT_GT(Coins(), coins);
    EXPECT_THAT(shown, testing::IsSupersetOf({fmt::format("{}", Coins() - coins), fmt::format("{}", Gems() - gems)}));
    RunSeconds(1);
    EXPECT_FALSE(IsVisible("VictoryScreen"));
    EXPECT_FALSE(IsVisible("RVCoins") || IsVisible("RVCoinsOffer")) << "too early in the game";
}

TEST_F(EndOfLevel, GemsAreShownExactlyWhenTheLobbyWillPayThem) {
    Set(Parameters().RemoveGemLevelRewards, 3);
    for (const auto& [levelIndex, paid] : {std::pair{0, true}, {1, false}}) {
        const float gems = Gems();
        Win(levelIndex);
        EXPECT_EQ(Part("VictoryScreen", "Gems")->IsActive(), paid) << levelIndex;
        AwaitLobby();
        EXPECT_EQ(Gems() > gems, paid) << levelIndex;
        RunSeconds(1);
    }
}

TEST_F(EndOfLevel, ContinuingEarlyDoesNotLetTheTimerEndTheNextLevel) {
    Win(0);
    RunSeconds(2);
    Tap("Continue");
    EXPECT_EQ(State(), LOBBY);
    StartLevel(1);
    RunSeconds(4);
    EXPECT_EQ(State(), INGAME);
}

TEST_F(EndOfLevel, ThePiggyBankGetsOnlyTheGemsThatLand) {
    Set(Parameters().PiggyBankMaxEarnedGems, 12);
    int stored = Bank().GetStoredGems();
    Win(6);
    Bank().AddGemsEarnedInThisLevel(100);
    AwaitLobby();
    EXPECT_EQ(Bank().GetStoredGems(), stored + 12);

    RunSeconds(1);
    stored = Bank().GetStoredGems();
    Win(7);
    Bank().AddGemsEarnedInThisLevel(100);
    ASSERT_TRUE(RunUntil([&] { return Bank().GetStoredGems() > stored; }, 3));
    UIViewManager::HideView("VictoryScreen", true);
    RunSeconds(3);
    EXPECT_EQ(Bank().GetStoredGems(), stored + 1);
}

TEST_F(EndOfLevel, TheVictoryGaugeOutlivesAFailedVideoPaysOnceAndLeadsOn) {
    Set(Parameters().CoinsMultiplierInEOL, true);
    Win(4);
    const float coins = Coins();
    const auto earned = static_cast<float>(Logic().GetCurrentLevelCoinsEarned(true));
    // Four crossings and a half: the middle of the dial.
    RunSeconds(5.6);
    ASSERT_EQ(State(), VICTORY);
    EXPECT_FALSE(PressablePoint("Continue"));
    const auto isOverTheTop = [] { return Part("VictoryScreen", "Cursor")->LocalPosition().y > 300; };
    EXPECT_TRUE(isOverTheTop());

    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.RewardedAdsDisabled = false;
    ads.OnNetworkReachabilityEvent(Reachability::NotReachable);
    Tap("Multiply");
    ads.RewardedAdsDisabled = true;
    EXPECT_EQ(Coins(), coins);
    ASSERT_TRUE(RunUntil([&] { return PressablePoint("Multiply") && isOverTheTop(); }, 4));

    const Vec2 button = PressablePoint("Multiply").value();
    for (int frames = 0; State() == VICTORY && frames < 600; frames += 2)
        Touch(button);
    EXPECT_EQ(State(), LOBBY);
    EXPECT_EQ(Coins(), coins + 3 * earned + earned);
}

TEST_F(EndOfLevel, TheFixedOfferFollowsADefeatTooAndPaysTheExtraCoins) {
    Set(Parameters().EnableCoinMultiplierGauge, false);
    StartLevel(3);
    Logic().CoinEarnedThisLevel = 21;
    Fall();
    Tap("NoThanks");
    RunSeconds(1);
    EXPECT_TRUE(Shows("+21") && Shows("x2"));
    const float coins = Coins();
    Tap("Multiply");
    EXPECT_EQ(Coins(), coins + 21);
    EXPECT_FALSE(IsVisible("RVCoinsOffer"));
}

TEST_F(EndOfLevel, TheFixedOfferLapses) {
    Set(Parameters().EnableCoinMultiplierGauge, false);
    Win(2, 10);
    AwaitLobby();
    RunSeconds(4.8);
    EXPECT_TRUE(IsVisible("RVCoinsOffer"));
    RunSeconds(0.6);
    EXPECT_FALSE(IsVisible("RVCoinsOffer"));
}

TEST_F(EndOfLevel, TheLobbyGaugeSwingsResumesAfterAFailedVideoAndPaysItsSector) {
    Win(2, 10);
    ASSERT_TRUE(RunUntil([] { return IsVisible("RVCoins"); }));
    EXPECT_FALSE(IsVisible("RVCoinsOffer"));
    for (const auto& [earned, extra] : {std::pair{5, 2}, {7, 4}}) {
        Logic().CoinEarnedThisLevel = earned;
        EXPECT_EQ(LobbyGauge()->GetCoinReward(1.5f), extra) << "ties go to the even neighbour";
    }

    const auto needle = [] { return Math::DeltaAngle(0, Part("RVCoins", "Needle")->LocalEulerAngles().z); };
    const auto isLit = [](const char* sector) { return Part("RVCoins", sector)->Find("Light")->IsActive(); };
    RunSeconds(1.25);
    EXPECT_NEAR(needle(), -88, 3);
    EXPECT_TRUE(isLit("Sector5") && !isLit("Sector3"));

    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.RewardedAdsDisabled = false;
    ads.OnNetworkReachabilityEvent(Reachability::NotReachable);
    LobbyGauge()->OnClick();
    RunSeconds(0.62);
    EXPECT_NEAR(needle(), 0, 3);
    EXPECT_TRUE(isLit("Sector3") && !isLit("Sector5"));

    ads.RewardedAdsDisabled = true;
    const float coins = Coins();
    LobbyGauge()->OnClick();
    ASSERT_TRUE(RunUntil([] { return !IsVisible("RVCoins"); }, 5));
    EXPECT_EQ(Coins(), coins + 14);
    EXPECT_FALSE(LobbyGauge()->Owner().IsActive());
}

TEST_F(EndOfLevel, TheLobbyGaugeComesForASingleCoinThoughItsPoorestSectorsGiveNone) {
    Win(2, 1);
    ASSERT_TRUE(RunUntil([] { return IsVisible("RVCoins"); }));
    ASSERT_TRUE(RunUntil([] { return Shows("+1"); }, 2) && RunUntil([] { return Shows("+0"); }, 3));
    const float coins = Coins();
    LobbyGauge()->OnClick();
    ASSERT_TRUE(RunUntil([] { return !IsVisible("RVCoins"); }, 5));
    EXPECT_EQ(Coins(), coins);
}

TEST_F(EndOfLevel, TheLobbyGaugeKeepsItsOfferAsALevelStarts) {
    Win(2, 10);
    ASSERT_TRUE(RunUntil([] { return Shows("+20"); }, 6));
    // The needle is about to leave that sector, and the level to come has earned nothing yet.
    RunSeconds(0.15);
    Enter(INGAME);
    EXPECT_FALSE(RunUntil([] { return Shows("+0"); }, 1));
    EXPECT_FALSE(IsVisible("RVCoins"));
}

TEST_F(EndOfLevel, TheLobbyGaugeWaitsForAMerchantsPanel) {
    Win(2, 10);
    ASSERT_TRUE(RunUntil([] { return IsVisible("RVCoins"); }));
    for (const char* panel : {"UpgradeScreen", "NewWeaponUpgrades"}) {
        UIViewManager::ShowView(panel);
        RunSeconds(8);
        EXPECT_FALSE(PressablePoint("Multiply")) << panel;
        UIViewManager::HideView(panel);
        RunSeconds(0.7f);
        EXPECT_TRUE(PressablePoint("Multiply")) << panel;
    }
}

TEST_F(EndOfLevel, TheLobbyGaugeIsNotOfferedOnTopOfTheVictoryScreens) {
    Set(Parameters().CoinsMultiplierInEOL, true);
    Win(2, 10);
    Enter(LOBBY);
    EXPECT_FALSE(IsVisible("RVCoins"));
}

TEST_F(EndOfLevel, TheLobbyGaugeIsNotOfferedAfterTheArena) {
    Set(Parameters().EnableBonusLevel, true);
    Shortcuts::LevelManager().SetCurrentLevelIndex(2);
    Logic().ForceSetLevelBonus(true);
    Enter(INGAME);
    Enter(VICTORY);
    Logic().ForceSetLevelBonus(false);
    Enter(LOBBY);
    LobbyGauge()->TryShow();
    EXPECT_FALSE(IsVisible("RVCoins"));
}

TEST_F(EndOfLevel, ThereIsOneReviveAnAttemptAndOnlyGivingUpBreaksTheStreak) {
    Set(Parameters().WinStreakEnabled, true);
    Shortcuts::SaveData().StreakCount = 4;
    StartLevel(1);
    Fall();
    EXPECT_FALSE(IsVisible("IngameScreen"));
    Tap("Revive");
    EXPECT_EQ(Audio::PlayingCount("Defeat"), 0);
    RunSeconds(1);
    EXPECT_EQ(State(), INGAME);
    EXPECT_FALSE(Player().IsDead());
    EXPECT_TRUE(IsVisible("IngameScreen") && !IsVisible("GameOverScreen"));
    EXPECT_EQ(Shortcuts::SaveData().StreakCount, 4);

    Fall();
    EXPECT_EQ(Audio::PlayingCount("Defeat"), 1);
    EXPECT_FALSE(PressablePoint("Revive"));
    Tap("Continue");
    EXPECT_EQ(State(), LOBBY);
    EXPECT_EQ(Shortcuts::SaveData().StreakCount, 0);
}

TEST_F(EndOfLevel, TheVictoryInterstitialDoesNotInterruptTheNextLevel) {
    HeldInterstitials network;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.SetAdHandler(&network);
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    Set(Parameters().EnableInterstitialOnLevelVictory, true);
    for (const bool hurry : {true, false}) {
        StartWaves("1:nor_A");
        KillUpTo(1);
        ASSERT_TRUE(RunUntil([] { return State() == VICTORY; }, 1));
        RunSeconds(1);
        ads.InterstitialAdsDisabled = false;
        ads.ResetInterstitialTimer(-1000);
        if (hurry) {
            Enter(LOBBY);
            Enter(INGAME);
        }
        RunSeconds(3);
        EXPECT_EQ(network.shown, hurry ? 0 : 1);
        if (hurry)
            Enter(LOBBY);
    }
    network.Close();
}

TEST_F(EndOfLevel, FromTheThirdLevelGivingUpWaitsForAnInterstitial) {
    HeldInterstitials network;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.SetAdHandler(&network);
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    Set(Parameters().EnableInterstitialOnLevelGameOver, true);
    const auto giveUpAt = [&](int levelIndex) {
        StartLevel(levelIndex);
        Fall();
        ads.InterstitialAdsDisabled = false;
        ads.ResetInterstitialTimer(-1000);
        ASSERT_EQ(ads.GetInterstitialState(false, false), AdManager::EInterstitialAdResult::DASKO_SUCCESS);
        Tap("NoThanks");
    };
    giveUpAt(1);
    EXPECT_EQ(State(), LOBBY);
    EXPECT_EQ(network.shown, 0);

    RunSeconds(1);
    giveUpAt(2);
    EXPECT_EQ(State(), GAMEOVER);
    EXPECT_EQ(network.shown, 1);
    network.Close();
    AwaitLobby();
}

TEST_F(EndOfLevel, TappingContinueOverAndOverStartsNoLevel) {
    Win(0);
    RunSeconds(2.5);
    const Vec2 point = PressablePoint("Continue").value();
    const Rect button = RectTransform::Of(*Part("VictoryScreen", "Continue")).ScreenRect();
    Touch(point);
    for (int tap = 0; tap < 10; ++tap) {
        RunSeconds(0.1);
        Touch({point.x, button.min.y + 1});
    }
    EXPECT_EQ(State(), LOBBY);
}

} // namespace
