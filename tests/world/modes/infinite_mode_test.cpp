#include "combat/powerups/powerups_manager.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "economy/pickups/timed_pickups.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/serial.h"
#include "engine/audio/audio.h"
#include "engine/canvas/button.h"
#include "engine/physics/collider.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"
#include "engine/render/rendering.h"
#include "screens/modes/upgrade_screen_infinite.h"
#include "screens/resource_events.h"
#include "world/modes/away_mode.h"
#include "world/modes/infinite_wave.h"
#include "world/modes/infinite_world.h"
#include "world/modes/modes_test.h"
#include "world/worlds/game_color_manager.h"
#include "world/worlds/world_manager.h"
#include "world/worlds/world_theme.h"

#include <nlohmann/json.hpp>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

using enum EUpgradeType;

constexpr std::string_view kChoices = InfiniteModeWaveLogic::kUpgradeView;

class InfiniteRun : public ModesTest {
protected:
    static InfiniteWaveList& List() { return *Shortcuts::Get<InfiniteWaveList>(); }
    static UpgradeSystem& Upgrades() { return *Shortcuts::Get<UpgradeSystem>(); }
    static void Click(std::string_view view, std::string_view name) {
        Part(view, name)->GetComponent<Button>()->OnClick();
    }

    static std::vector<std::string> ThemeNames() {
        return nlohmann::json::parse(Serial::ToJson(Mode())).at("m_availableThemes");
    }
    static std::vector<Ref<WorldTheme>> Themes() {
        std::vector<Ref<WorldTheme>> themes;
        for (const std::string& name : ThemeNames())
            themes.push_back(Assets::Load<WorldTheme>(name));
        return themes;
    }
    static Ref<Object> LayGround(const WorldTheme& theme) {
        const Ref<Object> ground = Instantiate(Assets::Template("modes/infinite_ground"));
        ground->GetComponent<InfiniteWorld>()->Init(theme);
        return ground;
    }

    void HurryWaves() {
        for (const Ref<InfiniteWave>& wave : List().Waves)
            wave->ZombieSpawnTime = 0.2f;
    }
    void ReachChoice() {
        HurryWaves();
        EnterRun();
        ClearWave();
    }
    static std::vector<EUpgradeType> Offered(std::string_view row) {
        std::vector<EUpgradeType> types;
        for (const auto& card : Part(kChoices, row)->GetComponentsInChildren<UpgradeButtonInfinite>())
            types.push_back(card->UpgradeType());
        return types;
    }
};

TEST_F(InfiniteRun, TheCloseUpThatEndsAWaveShowsNoRoomOfTheBase) {
    HurryWaves();
    EnterRun();
    Player().NewLevelUnlocked = true;
    ClearWave();
    EXPECT_TRUE(IsInputBlocked());
    ASSERT_TRUE(RunUntil([] { return !IsInputBlocked(); }, 5));
    EXPECT_TRUE(Player().NewLevelUnlocked);
}

TEST_F(InfiniteRun, CanDrawTheThemeOfEveryWorld) {
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions)
        EXPECT_THAT(ThemeNames(), testing::Contains("wilds/" + world->WorldTheme->AssetName()));
}

TEST_F(InfiniteRun, ItsGroundTakesTheThemesLookAndTheBaseGetsItsOwnBack) {
    const GameColorManager& colors = *Shortcuts::Get<GameColorManager>();
    const Color home = colors.DecorationColor();
    const std::vector<MaterialValues::Entry> light = Rendering::Globals().Entries();
    for (const Ref<WorldTheme>& theme : Themes()) {
        const Ref<Object> ground = LayGround(*theme);
        EXPECT_EQ(colors.DecorationColor(), theme->DecorationColor);
        EXPECT_TRUE(ground->GetComponent<InfiniteWorld>()
                        ->GroundTransform()
                        ->GetComponentInChildren<ModelRenderer>()
                        ->GetMaterial()
                        ->Has("_PatchColor"))
            << theme->AssetName();
        ground->Destroy();
        RunFrames(1);
        EXPECT_EQ(colors.DecorationColor(), home);
        EXPECT_EQ(Rendering::Globals().Entries(), light);
    }
}

TEST_F(InfiniteRun, NobodyIsWedgedBetweenTwoTrees) {
    constexpr float kBody = 0.9f;
    for (const Ref<WorldTheme>& theme : Themes()) {
        const Ref<Object> ground = LayGround(*theme);
        const std::vector<Ref<CapsuleCollider>> solids = ground->GetComponentsInChildren<CapsuleCollider>();
        EXPECT_GT(solids.size(), 10u) << theme->AssetName();
        for (std::size_t i = 0; i < solids.size(); ++i) {
            for (std::size_t j = 0; j < i; ++j) {
                const float between = glm::length(Math::Flat(solids[i]->WorldCentre() - solids[j]->WorldCentre()));
                EXPECT_GT(between - (solids[i]->WorldBounds().Size().x + solids[j]->WorldBounds().Size().x) / 2, kBody)
                    << theme->AssetName();
            }
        }
        ground->Destroy();
        RunFrames(1);
    }
}

TEST_F(InfiniteRun, WavesLoopPayAndBringABossEveryFifth) {
    ConfigureEasy([](InfiniteModeConfiguration& easy) {
        easy.upgradeWaveInterval = 0;
        easy.gemRewardPerWave = 2;
        easy.coinRewardPerWaveFormula = "[level] * 10";
    });
    HurryWaves();
    Serial::FromJson(R"({"m_levelTag": "Boss"})", *List().Waves[4]);
    EnterRun();
    const float coins = Coins();
    const int count = static_cast<int>(List().Waves.size());
    const int played = count + 5;
    for (int wave = 0; wave < played; ++wave) {
        ASSERT_EQ(Waves().CurrentWave(), List().Waves[wave < count ? wave : List().LoopLevelIndex + wave - count]);
        EXPECT_EQ(Waves().IsBossWave(), wave % 5 == 4);
        const auto isBoss = [](EZombieType type) { return ZombieInfo::IsBossZombieType(type); };
        EXPECT_EQ(std::ranges::any_of(ClearWave(), isBoss), wave % 5 == 4);
    }
    EXPECT_EQ(Waves().EarnedCoins, 5 * played * (played + 1));
    EXPECT_EQ(Waves().EarnedGems, 2 * played);
    EXPECT_EQ(Coins(), coins);
    EXPECT_FALSE(IsVisible(kChoices));
    EXPECT_EQ(Shortcuts::SaveData().InfiniteWaveFinishedCount, played);
    // Or the next boss of the campaign would count as paid already.
    EXPECT_EQ(Shortcuts::SaveData().BossKilledThisLevel, 0);
}

TEST_F(InfiniteRun, FloatsUpNoCoinsThatItDoesNotPay) {
    ConfigureEasy([](InfiniteModeConfiguration& easy) { easy.upgradeWaveInterval = 0; });
    HurryWaves();
    EnterRun();
    int pickups = 0;
    const auto isCoin = [](std::string_view sound) { return sound == "Coin_Pickup"; };
    ClearWave();
    for (int moment = 0; moment < 10; ++moment) {
        RunSeconds(0.25);
        pickups += static_cast<int>(std::ranges::count_if(Audio::TakePlayedNames(), isCoin));
        EXPECT_THAT(Canvases::VisibleTexts(), testing::Not(testing::Contains(testing::StartsWith("+"))));
    }
    EXPECT_GT(pickups, 0);
}

TEST_F(InfiniteRun, TheFogLiftsSlowlyAfterABossAndNeverFollowsThePlayerHome) {
    const Environment& air = Environment::Current();
    const Color home = air.fogColor;
    ConfigureEasy([](InfiniteModeConfiguration& easy) { easy.upgradeWaveInterval = 0; });
    HurryWaves();
    EnterRun();
    const auto reachBoss = [&] {
        while (!Waves().IsBossWave())
            ClearWave();
        RunSeconds(1.1f);
        ASSERT_GT(air.fogStart, InfiniteMode::FOG_START + 5);
    };
    reachBoss();
    ClearWave();
    EXPECT_GT(air.fogStart, InfiniteMode::FOG_START + 5);
    EXPECT_TRUE(RunUntil([&] { return air.fogStart == InfiniteMode::FOG_START; }, 3));

    // An ally can finish the next boss while the player is already on his way.
    reachBoss();
    Fall();
    AwaitView("InfiniteModeRecap");
    Tap("Claim");
    ClearWave();
    AwaitState(LOBBY);
    RunSeconds(2);
    EXPECT_EQ(air.fogColor, home);
}

TEST_F(InfiniteRun, ABrokenFormulaNeitherStopsTheRunNorFixesTheGamesLuck) {
    ConfigureEasy([](InfiniteModeConfiguration& easy) { easy.zombieLevelFormula = "[nobody]"; });
    EnterRun();
    std::vector<float> draws;
    for (const int seed : {1, 2}) {
        Random::Seed(seed);
        Waves().StartCurrentWave();
        draws.push_back(Random::Value());
    }
    EXPECT_NE(draws[0], draws[1]);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("nobody")));
    ASSERT_TRUE(RunUntil([] { return !Zombies().empty(); }));
    EXPECT_TRUE(Zombies()[0]->Speed() > 0 && Zombies()[0]->Health > 0);
}

TEST_F(InfiniteRun, ZombiesThatAreLeftBehindComeBackFromTheOtherSide) {
    EnterRun();
    ASSERT_TRUE(RunUntil([] { return !Zombies().empty(); }));
    const ZombiePtr zombie = Zombies()[0];
    for (const auto& [from, to] : {std::pair{Vec3(22, 0, 0), Vec3(-20, 0, 0)},
                                   {Vec3(0, 0, 46), Vec3(0, 0, -29)},
                                   {Vec3(0, 0, -31), Vec3(0, 0, 44)}}) {
        zombie->ZombieObject->SetPosition(Player().Position() + from);
        RunFrames(6);
        EXPECT_LT(glm::distance(zombie->Position(), Player().Position() + to), 1);
        EXPECT_FALSE(zombie->CurrentRooms.empty());
    }
}

TEST_F(InfiniteRun, NoLandmarkStandsBetweenAZombieAndThePlayer) {
    EnterRun();
    ASSERT_TRUE(RunUntil([] { return !Zombies().empty(); }));
    const ZombiePtr zombie = Zombies()[0];
    const Vec3 landmark = Scenes::FindFirst<InfiniteWorld>()->Owner().FindDescendant("Solid")->Position();
    Player().Teleport(landmark + Vec3(0, 0, 4));
    zombie->ZombieObject->SetPosition(landmark - Vec3(0, 0, 5));
    // That near, the drone may get it.
    EXPECT_TRUE(RunUntil([&] { return glm::distance(zombie->Position(), Player().Position()) < 3; }, 6));
}

TEST_F(InfiniteRun, OnlyFatZombiesDropPickupsAndUnthrownDynamiteStaysBehind) {
    ConfigureEasy([](InfiniteModeConfiguration& easy) {
        easy.pickupDropMinTime = easy.pickupDropMaxTime = 0;
        easy.upgradeWaveInterval = 0;
    });
    const WeaponType weapon = Shortcuts::SaveData().CurrentWeapon;
    HurryWaves();
    EnterRun();
    while (std::ranges::count(ClearWave(), EZombieType::FAT) == 0)
        ASSERT_TRUE(Scenes::FindAll<TimedPickup>().empty());
    Waves().StopSpawn();
    Player().Teleport(Scenes::FindAll<DynamitePickup>().at(0)->Position());
    RunSeconds(1);
    ASSERT_EQ(Player().CurrentWeapon()->WeaponType(), WeaponType::DYNAMITE);
    Mode().ExitInfiniteMode();
    AwaitState(LOBBY);
    EXPECT_EQ(Player().CurrentWeapon()->WeaponType(), weapon);
}

TEST_F(InfiniteRun, AChoiceFitsUnderItsCapAndUpgradesOnce) {
    List().MaxUpgradeLevel = {3, 1, 0, 0, 0, 0, 0};
    ReachChoice();
    AwaitView(kChoices);
    EXPECT_THAT(Offered("Basic"), UnorderedElementsAre(DAMAGE, FIRE_RATE));
    EXPECT_THAT(Offered("ForVideos"), ElementsAre(DAMAGE));
    EXPECT_TRUE(Zombies().empty());

    const auto saved = Shortcuts::SaveData().UpgradeLevels;
    Tap("VideoChoice1");
    for (const char* name : {"VideoChoice1", "Choice1", "Choice2"})
        Click(kChoices, name);
    RunSeconds(1);
    EXPECT_EQ(std::pair(Upgrades().GetUpgradeLevel(DAMAGE), Upgrades().GetUpgradeLevel(FIRE_RATE)), std::pair(3, 0));
    EXPECT_EQ(Shortcuts::SaveData().UpgradeLevels, saved);
    EXPECT_FALSE(IsVisible(kChoices) || IsInputBlocked() || Zombies().empty());
}

TEST_F(InfiniteRun, NothingHurtsThePlayerUntilTheChoiceHasGone) {
    ReachChoice();
    AwaitView(kChoices);
    Player().IsImmortal.RemoveToken(this);
    const auto hurts = [] {
        const float before = Player().Health();
        Player().TakeDamage(EZombieType::SPITTER, 0.1f, 0);
        return Player().Health() < before;
    };
    EXPECT_FALSE(hurts());
    Tap("Choice1");
    RunFrames(2);
    EXPECT_TRUE(IsVisible(kChoices) && !hurts());
    RunSeconds(0.6);
    EXPECT_TRUE(!IsVisible(kChoices) && hurts());
}

TEST_F(InfiniteRun, WithNothingLeftToOfferTheRunGoesOn) {
    List().MaxUpgradeLevel = {0, 0, 0, 0, 0, 0, 1};
    int shown = 0;
    Shortcuts::Get<PowerupsManager>()->ShowPanicButtonInfiniteMode.Add(this, [&shown] { ++shown; });
    ReachChoice();
    EXPECT_TRUE(RunUntil([] { return !Zombies().empty(); }, 3));
    EXPECT_FALSE(IsVisible(kChoices));
    EXPECT_EQ(shown, 1);
}

TEST_F(InfiniteRun, TheChoiceWaitsForAFallenPlayerAndNeverFollowsHimHome) {
    ReachChoice();
    Fall();
    RunSeconds(1.5);
    EXPECT_FALSE(IsVisible(kChoices));
    Tap("Revive");
    AwaitView(kChoices);
    EXPECT_TRUE(!Player().IsDead() && Zombies().empty());

    Fall();
    AwaitView("InfiniteModeRecap");
    EXPECT_FALSE(IsVisible(kChoices));
    Tap("Claim");
    AwaitState(LOBBY);
    RunSeconds(2);
    EXPECT_FALSE(IsVisible(kChoices));
}

TEST_F(InfiniteRun, AnExtraLifeRevivesAtOnceAndLeavesTheOfferForLater) {
    EnterRun();
    Upgrades().Upgrade(REVIVE, false);
    Fall();
    RunSeconds(1.6);
    EXPECT_FALSE(Player().IsDead());
    EXPECT_EQ(Upgrades().GetUpgradeLevel(REVIVE), 0);
    Fall();
    RunSeconds(1);
    EXPECT_TRUE(PressablePoint("Revive"));
}

TEST_F(InfiniteRun, AFallenPlayerCannotSpendTheTank) {
    EnterRun();
    Fall();
    RunSeconds(1);
    const DateTime lastUse = Shortcuts::SaveData().LastTankUseTime;
    Tap("Tank");
    EXPECT_FALSE(Player().IsTankEquipped());
    EXPECT_EQ(Shortcuts::SaveData().LastTankUseTime, lastUse);
}

TEST_F(InfiniteRun, TheReviveTakesNoTapOnceItHasRunOut) {
    EnterRun();
    Fall();
    RunSeconds(3.1);
    Click("IngameScreen", "Revive");
    RunSeconds(2);
    EXPECT_TRUE(Player().IsDead() && IsVisible("InfiniteModeRecap"));
}

TEST_F(InfiniteRun, TheReviveTakesNoTapOnceItHasPaid) {
    int revivals = 0;
    Upgrades().OnUpgrade.Add(this, [&revivals] { ++revivals; });
    EnterRun();
    Fall();
    Tap("Revive");
    Click("IngameScreen", "Revive");
    RunSeconds(5);
    EXPECT_EQ(revivals, 1);
    EXPECT_FALSE(IsVisible("InfiniteModeRecap"));
}

TEST_F(InfiniteRun, TheRecapPaysOnceByItsClaimOrItsGauge) {
    for (const char* first : {"Claim", "Multiply"}) {
        EnterRun();
        Waves().EarnedCoins = 100;
        Waves().EarnedGems = 7;
        Fall();
        AwaitView("InfiniteModeRecap");
        const float coins = Coins();
        const float gems = Gems();
        ResourceEvents events;
        Tap(first);
        ASSERT_TRUE(RunUntil([] { return !IsInputBlocked(); }));
        for (const char* name : {"Claim", "Multiply"})
            Click("InfiniteModeRecap", name);
        RunSeconds(4);
        EXPECT_EQ(State(), LOBBY);
        EXPECT_THAT(Coins() - coins,
                    testing::AnyOfArray(first == std::string_view("Claim") ? std::vector{100.f}
                                                                           : std::vector{150.f, 200.f, 300.f}));
        EXPECT_EQ(Gems() - gems, 7);
        const std::string gaugeIncome =
            fmt::format("Source soft_currency {} reward infiniteModeBlueTokenMultiplierGauge", Coins() - coins);
        EXPECT_EQ(std::ranges::count(events.Take(), gaugeIncome), first == std::string_view("Multiply"));
    }
}

TEST_F(InfiniteRun, ARecapWithoutCoinsHasNothingToMultiplyForAVideo) {
    for (const int coins : {0, 2}) {
        EnterRun();
        Fall();
        Waves().EarnedCoins = coins;
        AwaitView("InfiniteModeRecap");
        EXPECT_EQ(PressablePoint("Multiply").has_value(), coins > 0) << coins;
        EXPECT_FALSE(Shows("WHAT A STAND!")) << "No wave was survived.";
        Tap("Claim");
        AwaitState(LOBBY);
    }
}

TEST_F(InfiniteRun, QuittingPaysTheRunOnce) {
    for (const std::string_view last : {"Fight", "Fall", "Claim", "Multiply"}) {
        SCOPED_TRACE(last);
        const float coins = Coins();
        const float gems = Gems();
        EnterRun();
        Waves().EarnedCoins = 100;
        Waves().EarnedGems = 7;
        if (last != "Fight") {
            Fall();
            AwaitView("InfiniteModeRecap");
        }
        if (last != "Fight" && last != "Fall")
            Tap(std::string(last));
        BootAt(kLevelIndex);
        EXPECT_THAT(Coins() - coins,
                    testing::AnyOfArray(last == "Multiply" ? std::vector{150.f, 200.f, 300.f} : std::vector{100.f}));
        EXPECT_EQ(Gems() - gems, 7);
    }
}

TEST_F(InfiniteRun, BothWaysWaitForATransitionAndTheNextDefeatEndsAtHome) {
    PlayOtherTransition();
    EnterRun();
    PlayOtherTransition();
    Mode().ExitInfiniteMode();
    AwaitState(LOBBY);

    Tap("Start");
    Tap("NoThanks");
    RunSeconds(0.5);
    Tap("Start");
    Fall();
    Enter(LOBBY);
    EXPECT_LT(glm::distance(Player().Position(), AwayMode::Home()), 1);
}

TEST_F(InfiniteRun, TheEntryIsFreeAtFirstAndThenCostsWhatIsConfigured) {
    const struct {
        int cost;
        const char* way;
        float price;
    } kCases[] = {{25, "EnterFree", 0}, {1, "EnterForVideo", 0}, {25, "EnterForGems", 25}, {25, "Poster", 25}};
    for (const auto& [cost, way, price] : kCases) {
        const int entryCost = cost;
        Configure([entryCost](InfiniteModeData& data) {
            data.modeChoice = 0;
            data.firstEntryCostFree = true;
            data.modeEntryCost = entryCost;
        });
        Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), 25);
        const float gems = Gems();
        Tap("OpenInfiniteMode");
        AwaitView(AwayMode::kRunEntryView);
        Tap(way);
        AwaitState(INGAME);
        EXPECT_EQ(gems - Gems(), price) << way;
        EXPECT_FALSE(IsVisible(AwayMode::kRunEntryView)) << way;
        Mode().ExitInfiniteMode();
        AwaitState(LOBBY);
        RunSeconds(1);
    }
}

TEST_F(InfiniteRun, AServedConfigurationMayLeaveQuotesOffAndLosesOnlyTheModeThatCannotBeRead) {
    Set(Parameters().InfiniteModeConfiguration, R"({"modeChoice": 1, "easyModeConfiguration": {
        "levelDifficultyFormula": "[level]", "zombieLevelFormula": "[difficulty]*0.75", "gemsPerBossWaveFormula": 1,
        "zombieHealthFormula": "[zombie_level]+0.2", "zombieBaseSpeed": 3}, "difficultModeConfiguration": {
        "levelDifficultyFormula": "[level]", "zombieLevelFormula": "[difficulty]*1.5", "gemsPerBossWaveFormula": 2,
        "zombieHealthFormula": "[zombie_level]+2", "zombieBaseSpeed": "3.5+[zombie_level]"}})");
    EXPECT_EQ(InfiniteMode::InfiniteModeData().easyModeConfiguration.gemsPerBossWaveFormula, "1");
    EXPECT_TRUE(Mode().CanEnter(false));
    EXPECT_FALSE(Mode().CanEnter(true));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("zombieBaseSpeed")));
}

TEST_F(InfiniteRun, ARefusedEntryCostsNothing) {
    Configure([](InfiniteModeData& data) {
        data.modeEntryCost = 25;
        data.firstEntryCostFree = false;
    });
    Shortcuts::Inventory().RemoveMoney(Shortcuts::HardCurrency(), Gems());
    // The counter of weapon tokens is another way to the popup.
    Part("CoinScreen", "Tokens")->SetActive(true);
    Tap("UseTokens");
    AwaitView(AwayMode::kRunEntryView);
    Tap("EnterForGems");
    EXPECT_TRUE(IsVisible("GemsRVPopup"));

    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), 25);
    ConfigureEasy([](InfiniteModeConfiguration& easy) { easy = {}; });
    for (const char* name : {"EnterForGems", "EnterFree"})
        Click(AwayMode::kRunEntryView, name);
    EXPECT_EQ(Gems(), 25);
    EXPECT_FALSE(Mode().IsUnderWay() || IsInputBlocked() || Shortcuts::SaveData().FirstBonusLevelPlayed);
    EXPECT_EQ(Shortcuts::SaveData().InfiniteModePlayCount, 0);
}

TEST_F(InfiniteRun, TheButtonShowsLockedBeforeItOpens) {
    const int shownFrom = Parameters().LeftPanelButtonsShowLevel;
    const int openFrom = InfiniteMode::InfiniteModeData().unlockLevel;
    BootAt(shownFrom - 1);
    EXPECT_FALSE(PressablePoint("OpenInfiniteMode"));
    BootAt(shownFrom);
    Tap("OpenInfiniteMode");
    EXPECT_TRUE(Shows(fmt::format("LEVEL {}", openFrom + 1)));
    EXPECT_FALSE(AwayMode::IsRunOnOffer());
    BootAt(openFrom);
    EXPECT_TRUE(Part("InfiniteModeButton", "Badge")->IsActive());
    Tap("OpenInfiniteMode");
    EXPECT_TRUE(IsVisible(AwayMode::kRunChoiceView));
}

} // namespace
