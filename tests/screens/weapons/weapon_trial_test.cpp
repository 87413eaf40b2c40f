#include "combat/weapons/weapon_base.h"
#include "screens/weapons/weapon_screen_test.h"

namespace {

class WeaponTrial : public WeaponScreenTest {
protected:
    /// Whether an offer came with the start of the level.
    bool StartAgain(int levelIndex = 5) {
        if (State() != LOBBY)
            Enter(LOBBY);
        Wait(0.5f);
        StartLevel(levelIndex);
        return IsVisible("TryGunPopupButton");
    }
};

TEST_F(WeaponTrial, PremiumOffersComeAtEveryThirdEligibleStart) {
    EXPECT_FALSE(StartAgain(3));
    std::vector<int> offers;
    for (int start = 1; start <= 8; ++start) {
        if (StartAgain(4)) {
            offers.push_back(start);
            Wait(3.5f);
        }
    }
    EXPECT_THAT(offers, testing::ElementsAre(2, 5, 8));
    EXPECT_EQ(Save().TryWeaponShowCount, 3);
    EXPECT_EQ(Save().CurrentWeapon, RIFLE);
}

TEST_F(WeaponTrial, AnAcceptedOfferLastsALevelCanBeKeptAndThenLapses) {
    Set(Parameters().TryWeaponOrderWeaponName, {"NO_SUCH_GUN", "RIFLE", "BULLETTURRET", "LIGHT_SABER"});
    StartAgain();
    ASSERT_TRUE(StartAgain());
    Wait(0.5f);
    Tap("TryWeapon");
    EXPECT_EQ(Save().CurrentWeapon, LIGHT_SABER);

    ASSERT_TRUE(StartAgain());
    Wait(0.5f);
    EXPECT_TRUE(Shows("KEEP IT"));
    Tap("TryWeapon");
    EXPECT_FALSE(StartAgain());
    EXPECT_FALSE(StartAgain());
    ASSERT_TRUE(StartAgain());
    Wait(4.5f);
    EXPECT_EQ(Save().CurrentWeapon, LIGHT_SABER);
    Wait(1);
    EXPECT_EQ(Save().CurrentWeapon, RIFLE);
}

TEST_F(WeaponTrial, AnIgnoredOfferLeavesATrialThatWasPutAside) {
    TryGunPopupButton& trials = *Shortcuts::Get<TryGunPopupButton>();
    trials.SetTrialWeapon(SHOTGUN);
    trials.RemainingGames = 2;
    StartAgain();
    ASSERT_TRUE(StartAgain());
    Wait(3.5f);
    EXPECT_EQ(trials.GetTrialWeapon(), SHOTGUN);
    EXPECT_EQ(trials.RemainingGames, 2);
}

TEST_F(WeaponTrial, OnlyAPrizeOutlastsTheGameAndOnlyWhatIsLeftOfIt) {
    const auto trials = [] { return Shortcuts::Get<TryGunPopupButton>(); };
    trials()->StartPrizeTrial(KATANA, 3);
    StartAgain();
    RestartGame();
    BootGame();
    EXPECT_EQ(Save().CurrentWeapon, KATANA);
    EXPECT_EQ(trials()->GetTrialWeapon(), KATANA);
    EXPECT_EQ(trials()->RemainingGames, 2);

    trials()->StartTrial(SHOTGUN, 2);
    RestartGame();
    BootGame();
    EXPECT_EQ(Save().CurrentWeapon, RIFLE);
    EXPECT_EQ(trials()->RemainingGames, 0);
}

TEST_F(WeaponTrial, TheRandomPickIsALockedPremiumWeaponButNeverTheLightSaber) {
    int picks = 0;
    while (const std::optional<WeaponType> pick = TryGunPopupButton::GetNonUnlockedPremiumWeapon()) {
        ASSERT_FALSE(Record(*pick).Unlocked);
        Weapons().UnlockWeapon(*pick);
        ++picks;
    }
    EXPECT_GT(picks, 0);
    EXPECT_FALSE(Record(LIGHT_SABER).Unlocked);
    EXPECT_FALSE(Record(SHOTGUN).Unlocked);
}

TEST_F(WeaponTrial, ALoanIsAsFarUpgradedAsThePlayersBestWeaponUntilItIsBought) {
    Record(RIFLE).Level = 7;
    Shortcuts::Get<PlayerController>()->SwitchToWeapon(QUAD_ROCKET_LAUNCHER, true);
    Trial().StartTrial(SHOTGUN, 2);
    Wait(0.5f);
    const Ref<WeaponBase> loan = Shortcuts::Get<PlayerController>()->CurrentWeapon();
    EXPECT_EQ(loan->GetBaseDamage(), loan->GetUpgradeDamage(7));
    Weapons().UpgradeWeapon(RIFLE);
    EXPECT_EQ(loan->GetBaseDamage(), loan->GetUpgradeDamage(8));
    Weapons().UnlockWeapon(SHOTGUN);
    EXPECT_EQ(loan->GetBaseDamage(), loan->GetUpgradeDamage(0));
}

} // namespace
