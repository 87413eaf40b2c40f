/*
 * Checks the weapon figures, the saved progress of each weapon and how the weapon in hand follows
 * both. The first tests read the configuration as shipped and then damage its text to see what is
 * reported. The later ones unlock, upgrade and switch weapons through the manager and the player,
 * and read the results from the save records, the events and the held weapon.
 */
#include "economy/weapons/weapon_manager.h"

#include "combat/weapons/weapon_base.h"
#include "support/player_test.h"

using enum WeaponType;
using testing::ElementsAre;

class WeaponManagerTest : public PlayerTest {
protected:
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    static WeaponData& Record(WeaponType type) { return Save().AllWeaponData.at(type); }
    static WeaponType Held() { return Player().CurrentWeapon()->WeaponType(); }
};

TEST_F(WeaponManagerTest, EveryHandWeaponHasPricesAndStatsForAllItsLevels) {
    for (const WeaponType type : EnumValues<WeaponType>()) {
        const WeaponConfiguration::Weapon* weapon = Weapons().Configuration().Find(type);
        // Runs both ways: each hand weapon needs a configuration, and no other type may have one.
        ASSERT_EQ(weapon != nullptr, HandWeapon::Find(type) != nullptr) << EnumName(type);
        if (!weapon)
            continue;
        // Levels run from 0 to 15. That makes 16 sets of figures but only 15 steps to pay for.
        EXPECT_EQ(weapon->upgradeCosts.size(), 15u);
        EXPECT_EQ(weapon->damages.size(), 16u);
        EXPECT_EQ(weapon->fireRates.size(), 16u);
    }
    // The text does not list them in the order of the enumeration.
    for (const auto& [type, cost] :
         {std::pair{RIFLE, 10}, {UZI, 50}, {DESERT_EAGLE, 65}, {BANANA, 325}, {DYNAMITE, 350}})
        EXPECT_EQ(Weapons().GetUpgradeCost(type), cost) << EnumName(type);
    EXPECT_EQ(Weapons().GetGoldenCost(BANANA), 50);
    EXPECT_THROW(Weapons().GetGoldenCost(DYNAMITE), std::out_of_range);

    // Costs exist for levels 0 to 14, so these two lie just outside on either side. Both get 500
    // and one warning instead of an exception.
    for (const int level : {-1, 15}) {
        Record(RIFLE).Level = level;
        // Drops earlier warnings, so that the count below belongs to this level alone.
        TakeWarnings();
        EXPECT_EQ(Weapons().GetUpgradeCost(RIFLE), 500);
        EXPECT_EQ(TakeWarnings().size(), 1u);
    }
}

TEST_F(WeaponManagerTest, ABrokenConfigurationHasNoRecordsAtAll) {
    // The rifle's entry is an object as it should be, but the number given for the uzi spoils the
    // whole text.
    Parameters().WeaponConfiguration.SetValueFromABTest(R"({"rifle": {"goldCost": 1}, "uzi": 7})");
    // Asking twice with a single error expected shows that the failure is remembered and not
    // reported at each call.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Weapons().Configuration().Find(RIFLE), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("WeaponConfiguration")));
}

TEST_F(WeaponManagerTest, AWeaponWithoutItsFiguresIsNamedAtStart) {
    std::string text = Parameters().WeaponConfiguration.DefaultValue();
    // The new key is as long as the old one and leaves the text valid, so the only fault is that
    // the uzi has no entry.
    text.replace(text.find("\"uzi\""), 5, "\"uzy\"");
    Parameters().WeaponConfiguration.SetDefaultValue(text);
    EXPECT_THAT(WeaponConfiguration::Shipped, testing::ThrowsMessage<AssetError>(testing::HasSubstr("\"uzi\" needs")));
}

TEST_F(WeaponManagerTest, ProgressIsAnnouncedOnceAndStarsComeEveryFifthLevel) {
    EXPECT_TRUE(Record(RIFLE).Unlocked && Record(RIFLE).Discovered);
    EXPECT_FALSE(Record(SHOTGUN).Unlocked);
    int announcements = 0;
    Weapons().OnWeaponUnlocked.Add(this, [&] { ++announcements; });
    Weapons().OnDiscoverWeapon.Add(this, [&] { ++announcements; });
    for (int i = 0; i < 2; ++i) {
        Weapons().DiscoverWeapon(MINIGUN);
        Weapons().UnlockWeapon(MINIGUN);
    }
    // One for the discovery and one for the unlocking; the second round adds none.
    EXPECT_EQ(announcements, 2);

    std::vector<int> stars;
    // Notes the level found in the record, which must already be raised when the event comes.
    Weapons().OnWeaponStarChanged.Add(this, [&] { stars.push_back(Record(MINIGUN).Level); });
    for (int i = 0; i < 15; ++i)
        Weapons().UpgradeWeapon(MINIGUN);
    EXPECT_THAT(stars, ElementsAre(5, 10, 15));
}

TEST_F(WeaponManagerTest, OnlyItsOwnUpgradeChangesTheWeaponInHand) {
    Weapons().UpgradeWeapon(SHOTGUN);
    EXPECT_FLOAT_EQ(Player().CurrentWeapon()->GetBaseDamage(), 1);
    Weapons().UpgradeWeapon(RIFLE);
    // The rifle goes from 1 to 1.3 with its first level, and taking the level back restores 1
    // exactly.
    EXPECT_FLOAT_EQ(Player().CurrentWeapon()->GetBaseDamage(), 1.3f);
    Weapons().DowngradeWeapon(RIFLE);
    EXPECT_FLOAT_EQ(Player().CurrentWeapon()->GetBaseDamage(), 1);
}

TEST_F(WeaponManagerTest, SwitchesInQuickSuccessionLeaveOneWeapon) {
    std::vector<std::pair<WeaponType, WeaponType>> switches;
    Player().OnSwitchWeapon.Add(this, [&](WeaponType from, WeaponType to) { switches.emplace_back(from, to); });
    Player().RequestSwitch(UZI);
    // Three frames are too few for the uzi to reach his hand.
    RunFrames(3);
    Player().RequestSwitch(SHOTGUN);
    RunSeconds(1);
    // Both switches start from the rifle, since the first was overtaken before it was done.
    EXPECT_THAT(switches, ElementsAre(std::pair{RIFLE, UZI}, std::pair{RIFLE, SHOTGUN}));
    EXPECT_EQ(Held(), SHOTGUN);
    EXPECT_EQ(Player().GetComponentsInChildren<WeaponBase>().size(), 1u);
    // A switch cut short must not leave the new weapon at a scale from the middle of the motion.
    EXPECT_EQ(Player().CurrentWeapon()->WeaponObject().LocalScale(),
              Weapons().GetWeaponTemplate(SHOTGUN)->WeaponObject().LocalScale());
}

TEST_F(WeaponManagerTest, AWeaponOnTrialEarnsKillsButIsGoneAfterARestart) {
    Weapons().UnlockWeapon(SHOTGUN);
    Player().SwitchToWeapon(SHOTGUN, true);
    // The uzi was never unlocked, so it is only lent to him. The shotgun before it is his own.
    Player().SwitchToWeapon(UZI, true);
    const ZombiePtr zombie = AddZombie({0, 0, 4}, EZombieType::NORMAL, 1);
    ASSERT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 5));
    // The kill is recorded although the weapon is not his.
    EXPECT_EQ(Record(UZI).KillCount, 1);

    RestartGame();
    BootGame();
    // The restart falls back to the weapon he owned before the trial.
    EXPECT_EQ(Held(), SHOTGUN);

    Shortcuts::LevelManager().SetCurrentLevelIndex(0);
    RestartGame();
    BootGame();
    EXPECT_EQ(Held(), RIFLE) << "the first level is always played with the rifle";
}
