#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "screens/screen_test.h"
#include "screens/upgrades/build_buttons.h"
#include "screens/upgrades/section_build_view.h"
#include "screens/upgrades/turret_upgrade_button.h"
#include "screens/upgrades/unlock_section_button.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/defences/turret_holder.h"

namespace {

class BuildPanels : public ScreenTest {
protected:
    static void SetCoins(float coins) {
        Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
        Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), coins);
    }
    static Text& TurretText(std::string_view name) { return *Part("UpgradeScreenTurret", name)->GetComponent<Text>(); }
    static bool TurretShows(std::string_view name) { return Part("UpgradeScreenTurret", name)->IsActive(); }
};

TEST_F(BuildPanels, ATurretIsPaidForOnceAndOnlyWithEnoughCoins) {
    const Ref<Section> section = Section::Find("T1-1");
    const Ref<SectionBuildView> view = Shortcuts::Get<SectionBuildView>();
    const Ref<BuyBuildSectionButton> button = view->GetComponentInChildren<BuyBuildSectionButton>();
    SetCoins(9);
    view->Open(Vec3(0), section, "<i18n=\"ui_trap\"> 2", false);
    RunSeconds(0.5);
    EXPECT_TRUE(Shows("TRAP 2"));
    const Ref<Text> price = button->GetComponentInChildren<Text>();
    EXPECT_NE(price->GetColor(), Color::White());
    button->OnClick();
    EXPECT_FALSE(section->Unlocked);

    SetCoins(30);
    EXPECT_EQ(price->GetColor(), Color::White());
    button->OnClick();
    button->OnClick();
    EXPECT_TRUE(section->Unlocked);
    EXPECT_EQ(Coins(), 20);
}

TEST_F(BuildPanels, InAFightThePanelLeavesTheGateInView) {
    // In the second world, a gate at the side is nearer to one of the spots. In the third, a spot's turret stands far
    // to the right of its circle.
    const std::pair<int, std::vector<std::string>> worlds[] = {
        {0, {"T1-1", "T1-2"}}, {10, {"T2-1", "T2-2"}}, {20, {"T3-2"}}};
    for (const auto& [level, spots] : worlds) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(level);
        Boot();
        StartLevel(level);
        const Ref<SectionBuildView> view = Shortcuts::Get<SectionBuildView>();
        const RectTransform& bubble = RectTransform::Of(*view->Owner().FindDescendant("Bubble"));
        const Ref<Barricade>& gate =
            *std::ranges::max_element(Shortcuts::Get<BarricadeManager>()->Barricades, {},
                                      [](const Ref<Barricade>& any) { return any->Position().z; });
        for (const std::string& spot : spots) {
            const Vec3 circle = Section::Find(spot)->Owner().Parent()->Find("Sign")->Position();
            Player().Teleport(Math::Flat(circle));
            RunSeconds(1);
            ASSERT_TRUE(view->GetUIView()->IsVisible()) << spot;
            EXPECT_GE(bubble.ScreenRect().min.x, 0) << spot;
            EXPECT_LE(bubble.ScreenRect().max.x, Screen::Width()) << spot;
            const float side = (circle.x - gate->Position().x) / 2;
            for (const float outwards : {0, 1, 2, 3}) {
                const Vec3 zombie = gate->Position() + Vec3(side, 1, outwards);
                EXPECT_FALSE(bubble.ScreenRect().Contains(view->GetUIView()->GetCanvas().WorldToScreen(zombie)))
                    << spot;
            }
        }
    }
}

TEST_F(BuildPanels, ThePanelGlidesAsideWhenALevelStarts) {
    const RectTransform& bubble =
        RectTransform::Of(*Shortcuts::Get<SectionBuildView>()->Owner().FindDescendant("Bubble"));
    Player().Teleport(Math::Flat(Section::Find("T1-1")->Owner().Parent()->Find("Sign")->Position()));
    RunSeconds(1);
    const float lobbyPlace = bubble.ScreenRect().Centre().x;
    float place = lobbyPlace;
    Enter(INGAME);
    for (int frame = 0; frame < 30; ++frame) {
        RunFrames(1);
        const float next = bubble.ScreenRect().Centre().x;
        EXPECT_NEAR(next, place, Screen::Width() / 10.0f) << frame;
        place = next;
    }
    EXPECT_LT(place, lobbyPlace - Screen::Width() / 5.0f);
}

TEST_F(BuildPanels, TheTurretPanelShowsStarsStatsGainsAndPriceOfEachLevel) {
    Section::Find("T1-1")->UnlockSection();
    const Ref<TurretHolder> holder = Section::Find("T1-1")->GetComponentInChildren<TurretHolder>();
    const auto panel = UIViewManager::ShowView("UpgradeScreenTurret")->GetComponent<TurretUpgradeButton>();
    SetCoins(30);
    panel->Setup(holder, false);
    panel->OnClickAction();
    EXPECT_EQ(holder->SavedLevel(), 0);
    EXPECT_NE(TurretText("Cost").GetColor(), Color::White());
    EXPECT_TRUE(TurretShows("Star3") && !TurretShows("Star4"));

    const std::array<std::string, 3> levels[] = {{"10", "+1", "50"}, {"11", "+2", "100"}};
    for (int level = 0; level < 2; ++level) {
        EXPECT_EQ((std::array{TurretText("DamageValue").GetText(), TurretText("DamageGain").GetText(),
                              TurretText("Cost").GetText()}),
                  levels[level]);
        EXPECT_FALSE(TurretShows(fmt::format("Filled{}", level + 2)));
        panel->FreeUpgrade();
        EXPECT_TRUE(TurretShows(fmt::format("Filled{}", level + 2)));
    }
    EXPECT_EQ(TurretText("DamageValue").GetText(), "13");
    EXPECT_FALSE(TurretShows("DamageGain") || TurretShows("Upgrade") || TurretShows("UpgradeForVideo"));
    EXPECT_EQ(Coins(), 30);
    RunSeconds(2);
}

TEST_F(BuildPanels, TheTurretPanelComesBackOnceTheLobbyIsFreeUnlessAFightHasBegun) {
    Shortcuts::LevelManager().SetCurrentLevelIndex(7);
    Boot();
    SetCoins(200);
    const auto upgrade = [&](const std::string& spot) {
        Section::Find(spot)->UnlockSection();
        RunSeconds(2);
        Player().Teleport(Section::Find(spot)->Owner().FindDescendant("Circle")->Position());
        Tap("Upgrade");
    };
    upgrade("T1-1");
    StartLevel(7);
    Enter(LOBBY);
    RunSeconds(3);
    EXPECT_FALSE(IsVisible("UpgradeScreenTurret"));

    upgrade("T1-2");
    UIViewManager::ShowView("WheelOfFortune");
    RunSeconds(3);
    EXPECT_FALSE(IsVisible("UpgradeScreenTurret"));
    Tap("Close");
    EXPECT_TRUE(RunUntil([] { return IsVisible("UpgradeScreenTurret"); }, 1));
}

TEST_F(BuildPanels, TheVideoOfferForARoomGoesOnceHalfIsPaid) {
    const Ref<Section> section = Section::Find("Z1-3");
    UIViewManager::ShowView("SectionRV")->GetComponentInChildren<UnlockSectionButton>()->Setup("Z1-3");
    section->Pay(section->Cost() / 2 - 1);
    RunSeconds(1);
    EXPECT_TRUE(IsVisible("SectionRV"));
    section->Pay(1);
    RunSeconds(1);
    EXPECT_FALSE(IsVisible("SectionRV"));
}

} // namespace
