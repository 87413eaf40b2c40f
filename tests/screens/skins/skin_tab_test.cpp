#include "combat/player/player_controller.h"
#include "economy/skins/player_skin.h"
#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "screens/common/player_appearance_replicator.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/inventory/open_inventory_button.h"
#include "screens/shop/shop_test.h"
#include "screens/skins/player_skin_carousel.h"
#include "screens/skins/player_skin_grid.h"
#include "ui_framework/localisation/translate_tmp.h"

namespace {

using enum EPlayerSkinType;

class SkinScreen : public ShopTest {
protected:
    static PlayerSkin& Skins() { return *Shortcuts::Get<PlayerSkin>(); }
    static EPlayerSkinType Worn() { return Save().CurrentPlayerSkin; }
    static Ref<Object> Find(std::string_view name) { return Part("Inventory", name); }
    static bool IsLit(std::string_view tab) { return Find("Tabs")->Find(tab)->Find("Selected")->IsActive(); }

    void OpenSkins() {
        TapAndWait("OpenInventory");
        TapAndWait("Skins");
    }
    void Focus(EPlayerSkinType skin) {
        Shortcuts::Get<PlayerSkinCarousel>()->FocusOnSkin(skin, true);
        RunFrames(3);
    }
};

TEST_F(SkinScreen, TheInventoryReopensOnTheLastTabUnlessItsGuideLeadsThere) {
    TapAndWait("OpenInventory");
    EXPECT_TRUE(IsLit("Weapons") && !IsLit("Skins") && PressablePoint("Slot_RIFLE"));
    TapAndWait("Skins");
    TapAndWait("Close");
    TapAndWait("OpenInventory");
    EXPECT_TRUE(IsLit("Skins") && !IsLit("Weapons") && PressablePoint("Skin_PINK"));
    TapAndWait("Close");

    Save().FirstInventoryFTUE = false;
    Shortcuts::LevelManager().SetCurrentLevelIndex(Parameters().ShowInventroyLevelIndex);
    In<OpenInventoryButton>("InventoryButton").CheckFTUE();
    RunFrames();
    TapAndWait("OpenInventory");
    EXPECT_TRUE(IsLit("Weapons"));
}

TEST_F(SkinScreen, TheStripOpensOnWhatIsWornAndPutsOnWhatIsOwnedWhenItRests) {
    Skins().ApplySkin(RAMBO);
    OpenSkins();
    EXPECT_TRUE(Shows("COMMANDO"));
    TapAndWait("PreviousSkin");
    EXPECT_TRUE(Shows("PIRATE") && PressablePoint("UnlockSkin"));
    const auto figures = Find("Figures")->GetComponentsInChildren<PlayerAppearanceReplicator>();
    EXPECT_EQ(figures[2]->GetAnimator()->CurrentState(0).name, "Pirate");
    EXPECT_EQ(Worn(), RAMBO);

    TapAndWait("Skin_PINK");
    TapAndWait("PreviousSkin");
    EXPECT_EQ(Worn(), PINK);
    const Vec2 screen = Screen::Size();
    Input::PressFinger(0, screen * Vec2(0.7f, 0.8f));
    for (int step = 1; step <= 40; ++step) {
        RunFrames();
        Input::MoveFinger(0, screen * Vec2(0.7f - 0.02f * static_cast<float>(std::min(step, 20)), 0.8f));
    }
    EXPECT_TRUE(Shows("CYBORG"));
    EXPECT_EQ(Worn(), PINK) << "the finger is still down";
    Input::ReleaseFinger(0, screen * Vec2(0.3f, 0.8f));
    RunSeconds(1);
    EXPECT_EQ(Worn(), CYBORG);
    TapAndWait("PreviousSkin");
    EXPECT_EQ(Worn(), PINK);
}

TEST_F(SkinScreen, TheStripStaysUnderTheFingerThatIsLeft) {
    OpenSkins();
    const Vec2 screen = Screen::Size();
    const auto offset = [] { return RectTransform::Of(*Find("Figures")).AnchoredPosition().x; };
    Input::PressFinger(0, screen * Vec2(0.6f, 0.85f));
    Input::PressFinger(1, screen * Vec2(0.6f, 0.75f));
    RunFrames();
    Input::MoveFinger(1, screen * Vec2(0.48f, 0.75f));
    RunSeconds(1);
    const float held = offset();
    Input::ReleaseFinger(0, screen * Vec2(0.6f, 0.85f));
    RunFrames();
    EXPECT_EQ(offset(), held);
    RunFrames(5);
    EXPECT_EQ(offset(), held);
    Input::ReleaseFinger(1, screen * Vec2(0.48f, 0.75f));
    RunSeconds(1);
    EXPECT_NE(offset(), held) << "a figure comes to rest in the middle";
}

TEST_F(SkinScreen, AHeroNamesTheBonusThatHeReallyGives) {
    OpenSkins();
    for (const EPlayerSkinType skin : EnumValues<EPlayerSkinType>()) {
        Skins().ApplySkin(skin);
        Focus(skin);
        const Ref<Object> label = Find("SkinBonus");
        const std::string text = label->IsActive() ? label->GetComponent<Text>()->GetText() : "";
        const std::pair<const char*, bool> bonuses[] = {{"health", Skins().GetAdditionalHealth() > 0},
                                                        {"coins", Skins().GetCoinMultiplier() > 1},
                                                        {"damage", Skins().GetDamageMultiplier() > 1},
                                                        {"fire rate", Skins().GetFireRateMultiplier() > 1},
                                                        {"speed", Skins().GetSpeedMultiplier() > 1}};
        for (const auto& [word, given] : bonuses)
            EXPECT_EQ(text.find(word) != std::string::npos, given) << EnumName(skin) << ": " << text;
    }
    Focus(VIP);
    EXPECT_TRUE(Shows("+5% damage and +5% fire rate"));
}

TEST_F(SkinScreen, AHeroCostsGemsAndOneTooFewLeadsToTheGemOffer) {
    Set(Parameters().PremiumPlayerSkinCost, 500);
    SetGems(499);
    OpenSkins();
    TapAndWait("Skin_KNIGHT");
    TapAndWait("UnlockSkin");
    EXPECT_TRUE(IsVisible("GemsRVPopup"));
    EXPECT_FALSE(Save().PlayerSkinData[KNIGHT].Unlocked);
    TapAndWait("Close");

    ResourceEvents events;
    SetGems(1000);
    TapAndWait("UnlockSkin");
    EXPECT_EQ(Worn(), KNIGHT);
    EXPECT_EQ(Gems(), 500);
    EXPECT_FALSE(PressablePoint("UnlockSkin"));
    EXPECT_THAT(events.Take(), testing::ElementsAre("Sink hard_currency 500 unlockSkin knight"));
}

TEST_F(SkinScreen, AQuickFingerDoesNotBuyTheNeighbour) {
    SetGems(1000);
    OpenSkins();
    Focus(FUTURISTIC_FEMALE);
    RunSeconds(0.6f);
    const Vec2 unlock = *PressablePoint("UnlockSkin");
    Tap("NextSkin");
    Input::PressFinger(0, unlock);
    RunSeconds(0.15f);
    Input::ReleaseFinger(0, unlock);
    RunSeconds(0.5f);
    EXPECT_EQ(Gems(), 1000);
}

TEST_F(SkinScreen, ALockedVipIsNeverSoldForGemsAndTheFiguresMakeWayForItsOffer) {
    Skins().LockSkin(VIP);
    OpenSkins();
    Focus(VIP);
    EXPECT_FALSE(PressablePoint("UnlockSkin") || PressablePoint("OpenVip"));
    HoldNothing();
    TapAndWait("OpenVip");
    EXPECT_TRUE(IsVisible("IAPSubsFullscreen"));
    EXPECT_EQ(Find("Figure")->LocalScale(), Vec3(0));
    TapAndWait("Close");
    EXPECT_GT(Find("Figure")->LocalScale().x, 1);
}

TEST_F(SkinScreen, EveryTileShowsAFigureAndALuckyOneArrivesMarkedAsNew) {
    for (auto& [type, record] : Save().PlayerSkinData)
        record.Seen = record.Unlocked;
    OpenSkins();
    for (const EPlayerSkinType skin : EnumValues<EPlayerSkinType>()) {
        const Ref<Object> picture = Find(fmt::format("Skin_{}", EnumName(skin)))->Find("Figure");
        EXPECT_EQ(picture->GetComponent<Image>()->GetSprite().GetKind(), Sprite::Kind::Model) << EnumName(skin);
    }
    const Ref<Object> tile = Find("Skin_ORANGE"), tabMarker = Find("Tabs")->Find("Skins/Unseen");
    EXPECT_FALSE(tile->IsActive() || tabMarker->IsActive());
    Skins().UnlockSkin(ORANGE);
    RunFrames(2);
    EXPECT_TRUE(tile->Find("Unseen")->IsActive() && tabMarker->IsActive());
    TapAndWait("Skin_ORANGE");
    EXPECT_FALSE(tile->Find("Unseen")->IsActive() || tabMarker->IsActive());
    EXPECT_TRUE(tile->Find("Equipped")->IsActive() && !Find("Skin_DEFAULT")->Find("Equipped")->IsActive());
}

TEST_F(SkinScreen, ALockedColourSaysWhereItIsEarned) {
    OpenSkins();
    for (const auto& [tile, hint] :
         {std::pair{"Skin_RAINBOW", "Earn it with an achievement"}, {"Skin_GALAXY", "Earn it in the daily missions"}}) {
        TapAndWait(tile);
        EXPECT_TRUE(Shows(hint));
    }
    EXPECT_EQ(Worn(), DEFAULT);
    RunSeconds(2.3f);
    EXPECT_FALSE(Shows("Earn it in the daily missions"));
}

TEST_F(SkinScreen, AWardrobeThatComesDuringALevelStaysShutUntilTheLobby) {
    StartLevel(0);
    const Ref<Object> wardrobe = Instantiate(Assets::Template("base/wardrobe"));
    const Vec3 circle = Player().Position(), aside = circle + Vec3(0, 0, -3);
    wardrobe->SetPosition(circle);
    RunSeconds(0.5f);
    EXPECT_FALSE(IsVisible("Inventory"));
    Enter(LOBBY);
    Player().Teleport(aside);
    RunSeconds(1);
    Player().Teleport(circle);
    RunSeconds(0.5f);
    EXPECT_TRUE(IsLit("Skins") && PressablePoint("Skin_PINK"));
}

} // namespace
