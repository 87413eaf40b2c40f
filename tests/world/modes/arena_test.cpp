#include "core/items/inventory.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/save/game_save_data.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "screens/powerups/try_tank.h"
#include "screens/resource_events.h"
#include "world/level/level_logic.h"
#include "world/level/start_level_trigger.h"
#include "world/level/zombie_spawner.h"
#include "world/modes/away_mode.h"
#include "world/modes/bonus_level.h"
#include "world/modes/modes_test.h"
#include "world/worlds/base_dressing.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

using testing::ElementsAre;

namespace {

class BonusArena : public ModesTest {
protected:
    /// Kills all that comes for that long, and counts it by type.
    std::map<EZombieType, int> Hunt(double seconds) {
        std::map<EZombieType, int> seen;
        for (const double end = Time::Now() + seconds; Time::Now() < end; RunFrames(10)) {
            for (const ZombiePtr& zombie : Zombies()) {
                ++seen[zombie->ZombieType];
                Kill(zombie);
            }
        }
        return seen;
    }
};

TEST_F(BonusArena, TreasureIsLimitedByTheFormulasAndOnlyItPays) {
    // The built-in formulas allow 140 of each here: four gold zombies worth 36, and no gem zombie worth nothing.
    Set(Parameters().VipCoinMultiplier, 2);
    Edit<ZombieConfiguration>(Parameters().ZombieConfiguration, [](ZombieConfiguration& zombies) {
        zombies.gold.coin = 18;
        zombies.gem.coin = 0;
    });
    EnterArena();
    std::map<EZombieType, int> seen = Hunt(40);

    EXPECT_EQ(seen[EZombieType::GOLD], 4);
    EXPECT_EQ(seen[EZombieType::GEM], 0);
    EXPECT_GT(seen[EZombieType::FAST], 0);
    EXPECT_EQ(seen[EZombieType::SPITTER], 0);
    EXPECT_GT(Arena().EarnedCoins(), 0);
    EXPECT_TRUE(Shows(std::to_string(Arena().EarnedCoins())));
    EXPECT_EQ(Arena().WaveCount(), 3);
    EXPECT_TRUE(Shows("WAVE 3"));
    EXPECT_EQ(Shortcuts::SaveData().ArenaWaveFinishedCount, 2);
    EXPECT_EQ(Shortcuts::SaveData().ArenaKillCount, Arena().KillCount());
}

TEST_F(BonusArena, TheFallKillsEveryZombieOnceAndForNothing) {
    Shortcuts::SaveData().DroneData.IsUnlocked = false;
    EnterArena();
    // The oldest dies last, and a last zombie would drop gems if it were of a kind that pays here.
    Scenes::FindAll<BonusLevel>().at(0)->ZombieSpawners().at(0)->SpawnZombie(EZombieType::GOLD, 0);
    RunSeconds(10);
    const auto alive = std::ssize(Zombies());
    const int kills = Arena().KillCount();
    ASSERT_GT(alive, 2);
    Fall();
    Kill(Zombies().back());
    AwaitView("BonusLevelRecap");

    EXPECT_EQ(State(), VICTORY);
    EXPECT_TRUE(Zombies().empty());
    EXPECT_EQ(Arena().KillCount(), kills + alive);
    EXPECT_EQ(std::pair(Arena().EarnedCoins(), Arena().EarnedGems()), std::pair(0, 0));
    EXPECT_FALSE(PressablePoint("Multiply"));
    ResourceEvents events;
    Tap("Claim");
    EXPECT_THAT(events.Take(), ElementsAre("Source soft_currency 0 continuity bonusLevelEnd",
                                           "Source hard_currency 0 continuity bonusLevelEnd"));
    AwaitState(LOBBY);
}

TEST_F(BonusArena, TheRecapPaysOnceHoweverOftenItIsTapped) {
    EnterArena();
    Arena().AddCoins(100);
    Arena().AddGems(7);
    Fall();
    AwaitView("BonusLevelRecap");
    const float coins = Coins();
    const float gems = Gems();

    Tap("Claim");
    // Touches come through again while it fades.
    ASSERT_TRUE(RunUntil([] { return !IsInputBlocked(); }));
    for (const char* name : {"Multiply", "Claim"})
        Part("BonusLevelRecap", name)->GetComponent<Button>()->OnClick();
    RunSeconds(4);
    EXPECT_EQ(State(), LOBBY);
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_EQ(Gems(), gems + 7);
}

TEST_F(BonusArena, QuittingAfterTheFallPaysTheHaulOnce) {
    enum Moment { BeforeTheRecap, OnTheRecap, WhileItPays };
    for (const Moment moment : {BeforeTheRecap, OnTheRecap, WhileItPays}) {
        SCOPED_TRACE(moment);
        const float coins = Coins();
        const float gems = Gems();
        EnterArena();
        Arena().AddCoins(100);
        Arena().AddGems(7);
        Fall();
        AwaitState(VICTORY);
        if (moment != BeforeTheRecap)
            AwaitView("BonusLevelRecap");
        if (moment == WhileItPays)
            Tap("Claim");
        BootAt(kLevelIndex);
        EXPECT_EQ(Coins(), coins + 100);
        EXPECT_EQ(Gems(), gems + 7);
    }
}

TEST_F(BonusArena, EveryStepWaitsForATransitionThatIsPlaying) {
    PlayOtherTransition();
    EnterArena();
    RunSeconds(1);
    PlayOtherTransition();
    Fall();
    AwaitState(VICTORY);
    AwaitView("BonusLevelRecap");
    PlayOtherTransition();
    Arena().ReturnToWorld();
    AwaitState(LOBBY);
}

TEST_F(BonusArena, NeitherModeIsEnteredFromALevelOrDuringTheOther) {
    const GameSaveData& save = Shortcuts::SaveData();
    ASSERT_TRUE(Arena().LoadBonusLevel());
    EXPECT_FALSE(Arena().LoadBonusLevel());
    EXPECT_FALSE(Mode().EnterInfiniteMode(false));
    EXPECT_EQ(std::pair(save.ArenaEnterCount, save.InfiniteModePlayCount), std::pair(1, 0));

    BootAt(kLevelIndex - 1);
    Enter(INGAME);
    EXPECT_FALSE(Arena().LoadBonusLevel());
    EXPECT_FALSE(Mode().EnterInfiniteMode(false));
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(BonusArena, TheStartZoneWaitsBehindEveryOfferAndItsTransition) {
    const Vec3 zone = Scenes::FindAll<StartLevelTrigger>().at(0)->Position();
    for (const std::string_view view : {AwayMode::kArenaOfferView, AwayMode::kRunChoiceView, AwayMode::kRunEntryView}) {
        UIViewManager::ShowView(view);
        Player().Teleport(zone);
        RunSeconds(1.5);
        ASSERT_EQ(State(), LOBBY) << view;
        UIViewManager::HideView(view, true);
    }
    PlayOtherTransition();
    ASSERT_TRUE(Arena().LoadBonusLevel());
    RunSeconds(1.5);
    EXPECT_EQ(State(), LOBBY);
}

TEST_F(BonusArena, TheGemsCanBeTappedAgainAfterItsOfferHasFollowedThatOfARun) {
    UIViewManager::ShowView(AwayMode::kRunChoiceView, true);
    RunSeconds(0.5);
    UIViewManager::HideView(AwayMode::kRunChoiceView);
    UIViewManager::ShowView(AwayMode::kArenaOfferView, true);
    RunSeconds(1);
    UIViewManager::HideView(AwayMode::kArenaOfferView, true);
    RunSeconds(0.5);
    EXPECT_TRUE(PressablePoint("MoreGems"));
}

TEST_F(BonusArena, ARefusalHoldsForOneLevelAlsoWhenTheFloorStartsIt) {
    Tap("Start");
    AwaitView(AwayMode::kArenaOfferView);
    Tap("NoThanks");
    RunSeconds(1);
    Player().Teleport(Scenes::FindAll<StartLevelTrigger>().at(0)->Position());
    AwaitState(INGAME);
    RunSeconds(0.5);
    Enter(LOBBY);
    RunSeconds(1);
    Tap("Start");
    AwaitView(AwayMode::kArenaOfferView);
}

TEST_F(BonusArena, GemsBuyTheEntryOnceAndOnlyWhenThereAreEnough) {
    const auto cost = static_cast<float>(Parameters().StartBonusLevelHCCost.Value());
    GInventory& wallet = Shortcuts::Inventory();
    wallet.RemoveMoney(Shortcuts::HardCurrency(), Gems());
    wallet.AddMoney(Shortcuts::HardCurrency(), cost - 1);
    Tap("Start");
    AwaitView(AwayMode::kArenaOfferView);
    const Ref<Object> buy = Part(AwayMode::kArenaOfferView, "BuyArena");
    ASSERT_FALSE(buy->IsActive());
    buy->SetActive(true);
    RunFrames(2);
    const Ref<Text> price = buy->GetComponentInChildren<Text>();
    EXPECT_NE(price->GetColor(), Color::White());

    ResourceEvents events;
    Tap("BuyArena");
    RunSeconds(1);
    EXPECT_FALSE(IsVisible(AwayMode::kArenaOfferView) || Arena().IsInBonusLevel());
    wallet.AddMoney(Shortcuts::HardCurrency(), cost + 1);
    EXPECT_EQ(price->GetColor(), Color::White());

    UIViewManager::ShowView(AwayMode::kArenaOfferView);
    for (int tap = 0; tap < 2; ++tap)
        buy->GetComponent<Button>()->OnClick();
    EXPECT_TRUE(Arena().IsInBonusLevel());
    EXPECT_EQ(Gems(), cost);
    EXPECT_THAT(events.Take(), ElementsAre(fmt::format("Sink hard_currency {} consumable startBonusLevel", cost)));
}

TEST_F(BonusArena, OnlyTheIslandsTankDependsOnTankInArena) {
    GameParametersManager::AddOverride("TankInArena", false);
    BootAt(kLevelIndex);
    ASSERT_FALSE(Parameters().TankInArena);
    const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    const Ref<TryTank> atHome = world.GetComponentInChildren<TryTank>(Inactive::Include);
    // It stands in a room that has not been bought.
    for (Ref<Object> holder = atHome->Owner().Parent(); holder; holder = holder->Parent())
        holder->SetActive(true);
    RunFrames(2);
    EXPECT_TRUE(atHome->Owner().IsActive());
    EnterArena();
    EXPECT_THAT(Scenes::FindAll<TryTank>(), ElementsAre(atHome));
}

TEST_F(BonusArena, TheTanksOfferClosesBehindAPlayerWhoIsCarriedOff) {
    Set(Parameters().TankInArena, true);
    EnterArena();
    const Vec3 spawn = Player().Position();
    const Ref<TryTank> pickup = Scenes::FindAll<BonusLevel>().at(0)->GetComponentInChildren<TryTank>();
    const Ref<UIView> offer = pickup->Owner().Parent()->GetComponentInChildren<UIView>();
    Player().Teleport(pickup->Position());
    RunSeconds(1);
    ASSERT_TRUE(offer->IsVisible());
    Player().Teleport(spawn);
    RunSeconds(1);
    EXPECT_FALSE(offer->IsVisible());
}

TEST_F(BonusArena, TheToyTankIsOutOfSightWhileThePlayerStandsInItsPlace) {
    Set(Parameters().TankInArena, true);
    EnterArena();
    const Vec3 spawn = Player().Position();
    const Ref<TryTank> pickup = Scenes::FindAll<BonusLevel>().at(0)->GetComponentInChildren<TryTank>();
    const auto toySize = [&] { return pickup->Owner().FindDescendant("Toy")->WorldScale().x; };
    const float whole = toySize();
    Player().Teleport(pickup->Position());
    RunSeconds(1);
    EXPECT_EQ(toySize(), 0);
    EXPECT_TRUE(pickup->Owner().FindDescendant("Dais")->IsActive());

    // Nor does it come back onto him after a ride.
    pickup->Claim();
    RunSeconds(1);
    Player().DisableTank();
    RunSeconds(1);
    EXPECT_EQ(toySize(), 0);
    Player().Teleport(spawn);
    RunSeconds(1);
    EXPECT_FLOAT_EQ(toySize(), whole);
}

TEST_F(BonusArena, TheIslandHasTheWorldsGroundAndLiesInLavaInTheSixthWorld) {
    for (const auto& [world, sea] : {std::pair{2, "river"}, {5, "lava"}}) {
        Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->WorldIndex = world;
        const Ref<Object> island = Instantiate(Assets::Template("modes/arena"), Vec3(0, 0, -2000));
        EXPECT_EQ(island->Find("Sea")->GetComponent<Renderer>()->GetMaterial(), Assets::Load<Material>(sea));
        EXPECT_EQ(island->Find("Land")->GetComponent<Renderer>()->GetColor(),
                  Shortcuts::Get<MainGround>()->GroundColor());
    }
}

} // namespace
