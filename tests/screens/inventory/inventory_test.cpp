#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/screen.h"
#include "screens/common/player_appearance_replicator.h"
#include "screens/held_interstitials.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/inventory/weapon_grid_slot_provider.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/tutorial/ftue_highlight.h"

namespace {

using enum WeaponType;
using enum InventoryTab::ETabType;
using testing::ElementsAre;
using testing::IsEmpty;
using Names = std::vector<std::string>;

class InventoryScreen : public ScreenTest {
protected:
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    static WeaponData& Record(WeaponType type) { return Shortcuts::SaveData().AllWeaponData.at(type); }
    static Ref<Object> In(std::string_view name) { return Part("Inventory", name); }
    static bool PopupIsOpen() { return In("SlotPopup")->GetComponent<UIView>()->IsVisible(); }
    static Text& StatText(std::string_view path) { return *In("Stats")->Find(path)->GetComponent<Text>(); }
    /// A plus for each lit level, and an arrow for the next one.
    static std::string Pips() {
        const auto color = [](const Ref<Object>& pip) { return pip->GetComponent<Image>()->GetColor(); };
        std::string pips;
        for (const Ref<Object>& pip : In("Pips")->Children())
            pips += color(pip).a < 1 ? '.' : color(pip).r > color(pip).g ? '+' : '>';
        return pips;
    }
    static Rect OnScreen(const Ref<Object>& object) { return RectTransform::Of(*object).ScreenRect(); }

    static void SetBalance(const Ref<GCurrency>& currency, float amount) {
        Shortcuts::Inventory().RemoveMoney(currency, Shortcuts::Inventory().GetMoney(currency));
        Shortcuts::Inventory().AddMoney(currency, amount);
    }

    static Names ActiveChildren(std::string_view name) {
        Names names;
        for (const Ref<Object>& child : In(name)->Children()) {
            if (child->IsActive())
                names.push_back(child->Name());
        }
        return names;
    }

    static int LitStars(const Ref<Object>& root) {
        return static_cast<int>(std::ranges::count_if(Names{"Star1", "Star2", "Star3"}, [&](const std::string& name) {
            return root->FindDescendant(name)->IsActive();
        }));
    }

    void TapAndWait(std::string_view name) {
        Tap(name);
        RunSeconds(0.45f);
    }
    void Open() { TapAndWait("OpenInventory"); }
};

TEST_F(InventoryScreen, ASlotFollowsItsWeaponFromSilhouetteToThreeStars) {
    Open();
    const Ref<Object> slot = In("Slot_SHOTGUN");
    EXPECT_THAT(ActiveChildren("Slot_SHOTGUN"), ElementsAre("Light", "Preview", "Unknown"));
    EXPECT_EQ(slot->GetComponent<WeaponSlot>()->GetFeedback(), UIButton::FeedbackType::FAILURE);

    Weapons().DiscoverWeapon(SHOTGUN);
    EXPECT_THAT(ActiveChildren("Slot_SHOTGUN"), ElementsAre("Light", "Preview", "Lock", "Price"));
    EXPECT_EQ(slot->Find("Price/Gems")->GetComponent<Text>()->GetText(), "<sprite=1>15");

    Weapons().UnlockWeapon(SHOTGUN);
    EXPECT_THAT(ActiveChildren("Slot_SHOTGUN"), ElementsAre("Light", "Preview", "Stars"));
    for (const int stars : {1, 2, 3, 3}) {
        Weapons().UpgradeWeapon(SHOTGUN);
        EXPECT_EQ(LitStars(slot), stars);
    }

    // The second switch comes while the hand still holds the rifle.
    Weapons().UnlockWeapon(UZI);
    Player().RequestSwitch(SHOTGUN);
    Player().RequestSwitch(UZI);
    for (const std::string name : {"Slot_RIFLE", "Slot_SHOTGUN", "Slot_UZI"})
        EXPECT_EQ(In(name)->Find("Equipped")->IsActive(), name == "Slot_UZI") << name;
}

TEST_F(InventoryScreen, ThePopupOffersWhatSuitsTheWeapon) {
    struct Case {
        WeaponData record;
        bool equipped;
        bool forGems;
        bool forVideos;
        Names buttons;
    };
    const Case cases[] = {
        {{.Discovered = true}, false, true, true, {"Unlock"}},
        {{.Unlocked = true, .Level = 14}, false, true, true, {"Upgrade", "Equip", "Golden", "GoldenVideo"}},
        {{.Unlocked = true, .Level = 15}, false, false, true, {"Equip", "GoldenVideo"}},
        {{.Unlocked = true}, true, true, false, {"Upgrade", "Golden"}},
        {{.Unlocked = true, .Level = 15, .IsGolden = true}, true, true, true, {}},
    };
    Open();
    for (const Case& row : cases) {
        Record(UZI) = row.record;
        Shortcuts::SaveData().CurrentWeapon = row.equipped ? UZI : RIFLE;
        Set(Parameters().GoldWeaponNeedsGem, row.forGems);
        Set(Parameters().GoldWeaponNeedsRV, row.forVideos);
        In("Slot_UZI")->GetComponent<WeaponSlot>()->RefreshState(false);
        TapAndWait("Slot_UZI");
        EXPECT_EQ(ActiveChildren("Drawer"), row.buttons);
        EXPECT_LT(glm::distance(OnScreen(In("SlotPopup")).Centre(), OnScreen(In("Slot_UZI")).Centre()), 1);

        Touch(OnScreen(In("SlotPopup")).Centre());
        RunSeconds(0.2f);
        ASSERT_FALSE(PopupIsOpen());
    }
}

TEST_F(InventoryScreen, APriceIsRedOnlyWhileTheGemsAreMissing) {
    Record(UZI) = {.Discovered = true};
    SetBalance(Shortcuts::HardCurrency(), 0);
    Open();
    In("Slot_UZI")->GetComponent<WeaponSlot>()->RefreshState(false);
    TapAndWait("Slot_UZI");
    const Text& price = *In("Unlock")->Find("Price/Cost")->GetComponent<Text>();
    EXPECT_NE(price.GetColor(), Color::White());
    SetBalance(Shortcuts::HardCurrency(), 1000);
    RunFrames(1);
    EXPECT_EQ(price.GetColor(), Color::White());
}

TEST_F(InventoryScreen, ASecondTapPaysForNothingThatHasMovedUnderTheFinger) {
    SetBalance(Shortcuts::HardCurrency(), 1000);
    SetBalance(Shortcuts::MainCurrency(), 1000);
    Record(UZI) = {.Unlocked = true, .Level = 14};
    Open();
    In("Slot_UZI")->GetComponent<WeaponSlot>()->RefreshState(false);
    TapAndWait("Slot_UZI");
    for (const char* button : {"Equip", "Upgrade"}) {
        ASSERT_TRUE(RunUntil([&] { return PressablePoint(button).has_value(); }, 1));
        const Vec2 finger = *PressablePoint(button);
        Touch(finger);
        Touch(finger);
        RunSeconds(1);
    }
    EXPECT_EQ(Shortcuts::SaveData().CurrentWeapon, UZI);
    EXPECT_EQ(Record(UZI).Level, 15);
    EXPECT_FALSE(Record(UZI).IsGolden);
    Tap("Golden");
    EXPECT_TRUE(Record(UZI).IsGolden);
}

TEST_F(InventoryScreen, ADoubleTapOnASlotBuysNothing) {
    SetBalance(Shortcuts::HardCurrency(), 1000);
    Weapons().DiscoverWeapon(KATANA);
    Open();
    const Vec2 finger = *PressablePoint("Slot_KATANA");
    Touch(finger);
    RunSeconds(0.15f);
    Touch(finger);
    EXPECT_EQ(Gems(), 1000);
    RunSeconds(0.5f);
    Tap("Unlock");
    EXPECT_TRUE(Record(KATANA).Unlocked);
}

TEST_F(InventoryScreen, ASecondTapOnASlotClosesItsPopup) {
    Open();
    Record(UZI) = {.Unlocked = true};
    In("Slot_UZI")->GetComponent<WeaponSlot>()->RefreshState(false);
    const Vec2 finger = *PressablePoint("Slot_UZI");
    Touch(finger);
    RunSeconds(0.25f);
    ASSERT_TRUE(PopupIsOpen());
    Touch(finger);
    RunSeconds(0.2f);
    EXPECT_FALSE(PopupIsOpen());
}

TEST_F(InventoryScreen, TheLastRowScrollsUpForItsPopupAndADragClosesThat) {
    Open();
    In("Scroll")->GetComponent<ScrollView>()->SetVerticalPosition(0);
    TapAndWait("Slot_BANANA");
    RunSeconds(0.5f);
    for (const char* button : {"Upgrade", "Equip", "Golden"})
        EXPECT_TRUE(PressablePoint(button)) << button;

    const Vec2 grip = OnScreen(In("Stats")).Centre();
    Input::PressFinger(0, grip);
    RunFrames(2);
    for (const float pixels : {10.f, 10.5f}) {
        Input::MoveFinger(0, grip + Vec2(0, pixels));
        RunSeconds(0.2f);
        EXPECT_EQ(PopupIsOpen(), pixels == 10);
    }
    EXPECT_EQ(In("List")->GetComponent<ColumnLayout>()->Padding().bottom, 250);
}

TEST_F(InventoryScreen, FourFoundPremiumWeaponsWaitInTheirOwnGridUntilBought) {
    EXPECT_FALSE(In("PremiumGrid")->IsActive());
    for (const WeaponType type : {FLAME_THROWER, QUAD_ROCKET_LAUNCHER, LASERGUN, LIGHT_SABER, THUNDER_HAMMER, BANANA})
        Record(type) = {};
    In("Grid")->GetComponent<WeaponGridSlotProvider>()->RefreshSlots();
    for (const WeaponType type : Weapons().InventoryWeaponOrder)
        Weapons().DiscoverWeapon(type);
    SetBalance(Shortcuts::HardCurrency(), 9999);
    Open();
    EXPECT_THAT(ActiveChildren("PremiumGrid"), ElementsAre("Heading", "Slot_FLAME_THROWER", "Slot_QUAD_ROCKET_LAUNCHER",
                                                           "Slot_LASERGUN", "Slot_LIGHT_SABER"));
    EXPECT_FALSE(In("Slot_LASERGUN")->Find("Price")->IsActive());
    EXPECT_FLOAT_EQ(RectTransform::Of(*In("Slot_LASERGUN")).Width(), (1125 - 90 - 3 * 24) / 4.f);

    TapAndWait("Slot_LASERGUN");
    Tap("Unlock");
    EXPECT_FALSE(PopupIsOpen());
    EXPECT_EQ(ActiveChildren("PremiumGrid").back(), "Slot_THUNDER_HAMMER");
    EXPECT_EQ(ActiveChildren("Grid").back(), "Slot_LASERGUN");
    EXPECT_TRUE(In("Slot_LASERGUN")->Find("Equipped")->IsActive());
}

TEST_F(InventoryScreen, AnUpgradeTakesAndReportsThePriceThatWasShown) {
    ResourceEvents events;
    SetBalance(Shortcuts::MainCurrency(), 9);
    Open();
    TapAndWait("Slot_RIFLE");
    const Text& cost = *In("Upgrade")->Find("Price/Cost")->GetComponent<Text>();
    EXPECT_NE(cost.GetColor(), Color::White());
    TapAndWait("Upgrade");
    EXPECT_EQ(Record(RIFLE).Level, 0);
    EXPECT_EQ(Coins(), 9);
    EXPECT_FALSE(IsVisible("CoinsRVPopup"));

    SetBalance(Shortcuts::MainCurrency(), 10);
    EXPECT_EQ(cost.GetColor(), Color::White());
    Tap("Upgrade");
    EXPECT_EQ(Record(RIFLE).Level, 1);
    EXPECT_EQ(Coins(), 0);
    EXPECT_EQ(cost.GetText(), "15");
    EXPECT_TRUE(In("UpgradeFX")->GetComponent<ParticleSystem>()->IsPlaying());
    EXPECT_THAT(events.Take(), ElementsAre("Sink soft_currency 10 weaponUpgrade rifle"));
}

TEST_F(InventoryScreen, UpgradesShowInTheNextFightAndAfterARestart) {
    const auto firstHit = [this] {
        StartLevel(1);
        Player().PreventShoot.RemoveToken(this);
        float lost = 0;
        const auto isHurt = [&] {
            for (const ZombiePtr& zombie : Zombies()) {
                if (zombie->MaxHealth != 1000)
                    zombie->Health = zombie->MaxHealth = 1000;
                lost = std::max(lost, 1000 - zombie->Health);
            }
            return lost > 0;
        };
        EXPECT_TRUE(RunUntil(isHurt, 40));
        Player().PreventShoot.AddToken(this);
        Enter(LOBBY);
        return lost;
    };
    const float before = firstHit();
    Open();
    TapAndWait("Slot_RIFLE");
    for (int level = 0; level < 5; ++level)
        Tap("Upgrade");
    Tap("Close");
    EXPECT_NEAR(firstHit(), before * 2.5f, 0.01f);

    RestartGame();
    Boot();
    EXPECT_NEAR(firstHit(), before * 2.5f, 0.01f);
}

TEST_F(InventoryScreen, GoldCostsGemsOrThreeVideosAndTheInventoryComesBack) {
    ResourceEvents events;
    Set(Parameters().GoldWeaponNeedsRV, true);
    Weapons().UnlockWeapon(UZI);
    SetBalance(Shortcuts::HardCurrency(), 50);
    const auto claim = [this] {
        EXPECT_FALSE(IsVisible("Inventory"));
        ASSERT_TRUE(RunUntil([] { return PressablePoint("Claim").has_value(); }, 10));
        Tap("Claim");
        EXPECT_TRUE(IsVisible("Inventory"));
        EXPECT_FALSE(PopupIsOpen());
        EXPECT_FALSE(PressablePoint("Slot_SHOTGUN")) << "a second tap reaches what lies under the button";
        RunSeconds(0.45f);
    };
    Open();
    TapAndWait("Slot_UZI");
    for (const char* progress : {"0 / 3", "1 / 3", "2 / 3"}) {
        EXPECT_TRUE(Shows(progress));
        EXPECT_FALSE(Record(UZI).IsGolden);
        TapAndWait("GoldenVideo");
    }
    EXPECT_TRUE(Record(UZI).IsGolden);
    claim();
    EXPECT_THAT(events.Take(), IsEmpty());

    TapAndWait("Slot_RIFLE");
    TapAndWait("Golden");
    claim();
    EXPECT_TRUE(Record(RIFLE).IsGolden);
    EXPECT_EQ(Gems(), 0);
    EXPECT_THAT(events.Take(), ElementsAre("Sink hard_currency 50 goldenWeapon rifle"));
}

TEST_F(InventoryScreen, TheStatsCompareOnlyTheFirstLevelsOfAnOpenWeapon) {
    Weapons().UnlockWeapon(UZI);
    Record(UZI).Level = 2;
    Record(UZI).KillCount = 77;
    Open();
    EXPECT_TRUE(Shows("RIFLE"));
    EXPECT_FALSE(In("Kills")->IsActive());
    EXPECT_FALSE(In("Next")->IsActive());

    TapAndWait("Slot_UZI");
    EXPECT_TRUE(Shows("UZI") && Shows("77"));
    EXPECT_EQ(Pips(), "++>............");
    EXPECT_EQ(LitStars(In("Stats")), 2);
    const int promised =
        std::stoi(StatText("Rows/Damage/Value").GetText()) + std::stoi(StatText("Rows/Damage/Gain").GetText());

    TapAndWait("Upgrade");
    EXPECT_EQ(StatText("Rows/Damage/Value").GetText(), std::to_string(promised));
    EXPECT_FALSE(StatText("Rows/Damage/Gain").Owner().IsActive());
    EXPECT_FALSE(In("Next")->IsActive());
    EXPECT_FALSE(In("UpgradeFX")->GetComponent<ParticleSystem>()->IsPlaying()) << "the uzi is not in hand";
}

TEST_F(InventoryScreen, TheFigureTakesWhatIsTappedAndEachVisitBeginsWithWhatIsInHand) {
    const auto held = [] { return In("PlayerCopy")->GetComponent<PlayerAppearanceReplicator>()->CurrentWeapon(); };
    Weapons().DiscoverWeapon(SHOTGUN);
    Open();
    TapAndWait("Slot_SHOTGUN");
    EXPECT_EQ(held()->WeaponType(), SHOTGUN);
    TapAndWait("Skins");
    TapAndWait("Weapons");
    EXPECT_EQ(held()->WeaponType(), RIFLE);
    EXPECT_TRUE(Shows("RIFLE"));
}

TEST_F(InventoryScreen, AnUnknownWeaponNamesItsWorldOnScreenForThreeSeconds) {
    Screen::SetWindowSize({450, 1050});
    RunFrames(2);
    Open();
    const CanvasGroup& note = *In("UnlockNote")->GetComponent<CanvasGroup>();
    for (const auto& [slot, text] :
         {std::pair("Slot_KATANA", "Find it in world 2"), std::pair("Slot_DESERT_EAGLE", "Find it in world 1")}) {
        Tap(slot);
        RunSeconds(1.2f);
        EXPECT_TRUE(Shows(text));
        EXPECT_EQ(note.Alpha(), 1);
        EXPECT_GT(OnScreen(In("Bubble")).min.x, 0);
        EXPECT_LT(OnScreen(In("Bubble")).max.x, 450);
        EXPECT_FALSE(PopupIsOpen());
    }
    RunSeconds(1);
    EXPECT_EQ(note.Alpha(), 0);
}

TEST_F(InventoryScreen, AChangeOfTabClosesThePopupAndSwitchesTheDecorations) {
    Open();
    TapAndWait("Slot_RIFLE");
    Tap("Weapons");
    EXPECT_TRUE(PopupIsOpen()) << "that tab is current already";

    InventoryTab& frame = *Shortcuts::Get<InventoryTab>();
    frame.ShowTab(SKIN);
    EXPECT_FALSE(In("Hero")->IsActive()) << "the carousel stands there";
    EXPECT_FALSE(In("Weapons")->Find("Selected")->IsActive());
    frame.ShowTab(DRONE);
    EXPECT_FALSE(In("Hero")->IsActive());
    RunSeconds(0.3f);
    EXPECT_FALSE(PressablePoint("Slot_RIFLE"));

    Tap("Weapons");
    EXPECT_EQ(In("Hero")->LocalScale(), Vec3(0));
    RunSeconds(0.5f);
    EXPECT_EQ(In("Hero")->LocalScale(), Vec3(1));
    EXPECT_TRUE(PressablePoint("Slot_RIFLE"));
    EXPECT_FALSE(PopupIsOpen());
}

TEST_F(InventoryScreen, InterstitialsComeOnlyWhenSwitchedOnPastTheFirstLevelsAndOutsideAFight) {
    HeldInterstitials network;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.SetAdHandler(&network);
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    const auto adsOfAVisit = [&](int levelIndex, bool onEnter, bool onExit) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Set(Parameters().EnableInterstitialOnInventoryEnter, onEnter);
        Set(Parameters().EnableInterstitialOnInventoryExit, onExit);
        std::string seen;
        for (const bool show : {true, false}) {
            ads.InterstitialAdsDisabled = false;
            ads.ResetInterstitialTimer(-1000);
            UIViewManager::ChangeViewVisibility("Inventory", show, true);
            RunFrames(2);
            if (std::exchange(network.shown, 0) > 0) {
                seen += show ? "in" : "out";
                network.Close();
                RunFrames(2);
            }
        }
        return seen;
    };
    EXPECT_EQ(adsOfAVisit(1, true, true), "");
    EXPECT_EQ(adsOfAVisit(2, true, false), "in");
    EXPECT_EQ(adsOfAVisit(2, false, true), "out");
    StartLevel(2);
    EXPECT_EQ(adsOfAVisit(2, true, true), "");
}

TEST_F(InventoryScreen, ItsButtonMarksWhatIsOwnedAndUnseenAndLeavesWithTheGameOver) {
    GameSaveData& save = Shortcuts::SaveData();
    const auto isMarked = [this] {
        RunFrames();
        return Part("InventoryButton", "Unseen")->IsActive();
    };
    for (auto& [type, skin] : save.PlayerSkinData)
        skin = {};
    save.DroneData.IsUnlocked = true;
    DroneModuleData& module = save.DroneModulesData[EDroneModuleType{}] = {};
    EXPECT_FALSE(isMarked());
    module.Quantity = 1;
    EXPECT_TRUE(isMarked());
    module.Seen = true;
    EXPECT_FALSE(isMarked());
    save.PlayerSkinData[EPlayerSkinType::PINK].Unlocked = true;
    EXPECT_TRUE(isMarked());

    StartLevel(0);
    Enter(GAMEOVER);
    EXPECT_FALSE(IsVisible("InventoryButton"));
    Enter(LOBBY);
    EXPECT_TRUE(IsVisible("InventoryButton"));
}

TEST_F(InventoryScreen, ItsButtonComesWithItsGuide) {
    Shortcuts::SaveData().FirstInventoryFTUE = false;
    Shortcuts::LevelManager().SetCurrentLevelIndex(3);
    RunSeconds(0.5);
    EXPECT_FALSE(PressablePoint("OpenInventory"));
    // The last kill counts the level, and is then shown once more.
    Enter(INGAME);
    Shortcuts::LevelManager().SetCurrentLevelIndex(4);
    RunSeconds(0.5);
    EXPECT_FALSE(PressablePoint("OpenInventory"));
    Enter(LOBBY);
    EXPECT_TRUE(RunUntil([] { return PressablePoint("OpenInventory").has_value(); }, 5));
}

TEST_F(InventoryScreen, TheGuideIgnoresHastyTapsAndStopsAtTheTwentyFirstLevel) {
    const FTUEHighlight& highlight = *Shortcuts::Get<FTUEHighlight>();
    Shortcuts::SaveData().FirstInventoryFTUE = false;
    Shortcuts::LevelManager().SetCurrentLevelIndex(20);
    Open();
    RunSeconds(1);
    EXPECT_FALSE(highlight.IsVisible());
    TapAndWait("Close");

    Shortcuts::LevelManager().SetCurrentLevelIndex(19);
    Tap("OpenInventory");
    const auto explains = [](const char* key) {
        return Shows(I18n::GetString(key) + "\n" + I18n::GetString("story_tap_to_continue"));
    };
    ASSERT_TRUE(RunUntil([&] { return highlight.IsVisible(); }, 2));
    Touch({5, 5});
    RunSeconds(1.5f);
    EXPECT_TRUE(explains("ui_available_weapon"));

    // No weapon is locked, so that step is left out.
    Touch({5, 5});
    RunSeconds(0.5f);
    EXPECT_TRUE(explains("ui_not_discovered_weapon"));
    Touch({5, 5});
    RunSeconds(0.4f);
    EXPECT_TRUE(explains("ui_not_discovered_weapon"));
    RunSeconds(0.8f);
    EXPECT_FALSE(explains("ui_not_discovered_weapon"));
}

TEST_F(InventoryScreen, TheFightWaitsForTheGoldenReveal) {
    SetBalance(Shortcuts::HardCurrency(), 1000);
    StartLevel(1);
    Open();
    TapAndWait("Slot_RIFLE");
    TapAndWait("Golden");
    ASSERT_TRUE(IsVisible("GoldGunUpgradeScreen"));
    const float pausedAt = Time::Now();
    EXPECT_TRUE(RunUntil([] { return PressablePoint("Claim").has_value(); }, 10));
    EXPECT_EQ(Time::Now(), pausedAt);
}

TEST_F(InventoryScreen, TheStatCardKeepsItsSize) {
    Weapons().UnlockWeapon(UZI);
    for (const char* slot : {"Slot_UZI", "Slot_RIFLE", "Slot_UZI"}) {
        Open();
        TapAndWait(slot);
        TapAndWait("Close");
    }
    Open();
    EXPECT_NEAR(In("Stats")->LocalScale().x * In("Stats")->Parent()->LocalScale().x, 1, 0.001f);
}

} // namespace
