#include "core/save/save_manager.h"
#include "engine/platform/screen.h"
#include "ui_framework/item_shop/shop_fixture.h"
#include "ui_framework/item_shop/shop_ui_item_slot.h"
#include "ui_framework/item_shop/shop_ui_manager.h"
#include "ui_framework/item_shop/ui_shop_page.h"
#include "ui_framework/views/ui_view.h"

namespace {

using testing::Contains;

class ItemShop : public ShopFixture {
protected:
    ItemShop() {
        Place("ui/preview_camera");
        m_screen = Place("kit/shop");
        m_shop = m_screen->GetComponent<ShopUIManager>();
        RunFrames(3);
        m_shop->GetUIView()->Show();
        RunSeconds(1);
    }

    /// By a share of the screen's height, from the first slot.
    void Swipe(float across, float up = 0) {
        Drag(PressablePoint("Slot").value(), Vec2(across, up) * float(Screen::Height()));
        RunSeconds(0.5);
    }
    float StripX() const { return m_screen->FindDescendant("Pages")->LocalPosition().x; }
    int UnlockedSlots() const {
        return int(std::ranges::count_if(m_shop->CurrentPage()->GetItemSlots(),
                                         [](const auto& slot) { return slot->UnlockedItem(); }));
    }
    static void Give(float coins) { Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), coins); }

    Ref<Object> m_screen;
    Ref<ShopUIManager> m_shop;
};

TEST_F(ItemShop, OnlyALongSidewaysSwipeTurnsThePage) {
    const struct {
        float across, up;
        int page;
    } swipes[] = {{0.2f, 0, 0}, {-0.03f, 0, 0}, {-0.1f, 0, 0}, {-0.15f, 0.2f, 0}, {-0.15f, 0, 1}, {0.15f, 0, 0}};
    for (const auto& swipe : swipes) {
        Swipe(swipe.across, swipe.up);
        EXPECT_EQ(m_shop->CurrentPageIndex(), swipe.page) << swipe.across << ", " << swipe.up;
        EXPECT_NEAR(StripX(), -950.0f * float(swipe.page), 0.1f);
    }
}

TEST_F(ItemShop, ArrowsAndBottomPanelsFollowThePage) {
    std::vector<std::pair<int, int>> changes;
    m_shop->OnPageChanged.Add(this, [&](int page, int old) { changes.emplace_back(page, old); });
    EXPECT_FALSE(PressablePoint("Previous"));
    m_shop->GoToPage(-1);
    m_shop->GoToPage(3);

    Tap("Next");
    RunSeconds(0.5);
    EXPECT_THAT(Canvases::VisibleTexts(), Contains(testing::EndsWith("30")));
    Tap("Next");
    RunSeconds(0.5);
    EXPECT_FALSE(PressablePoint("Next"));
    EXPECT_FALSE(PressablePoint("Unlock"));
    EXPECT_TRUE(PressablePoint("Previous"));
    EXPECT_EQ(changes, (std::vector<std::pair<int, int>>{{1, 0}, {2, 1}}));
}

TEST_F(ItemShop, EachUnlockCostsMoreAndLocksTheShopWhileItSpins) {
    Give(949);
    int unlocked = 0;
    for (const float price : {100, 150, 250, 400}) {
        const float before = Coins();
        Tap("Unlock");
        for (const char* refused : {"Unlock", "Video", "Next"})
            Tap(refused);
        RunSeconds(1.9);
        EXPECT_EQ(UnlockedSlots(), unlocked);
        RunSeconds(0.6);
        EXPECT_EQ(UnlockedSlots(), ++unlocked);
        EXPECT_EQ(Coins(), before - price);
        EXPECT_EQ(m_shop->CurrentPageIndex(), 0);
    }
    Tap("Unlock");
    EXPECT_FALSE(m_shop->LockControls);
    Tap("Video");
    EXPECT_EQ(Coins(), 49 + 150);
}

TEST_F(ItemShop, ASaveDuringTheSpinHoldsTheOneItemThatWasPaidFor) {
    Give(100);
    Tap("Unlock");
    RunSeconds(0.5);
    SaveManager::Instance().SaveGame();
    EXPECT_EQ(UnlockedSlots(), 1);
    EXPECT_FALSE(m_shop->LockControls);
    RunSeconds(3);
    EXPECT_EQ(UnlockedSlots(), 1);
    EXPECT_EQ(Coins(), 0);
}

TEST_F(ItemShop, TheLastItemIsGrantedAndOnlyATapUsesIt) {
    Give(100);
    m_shop->GoToPage(1);
    RunSeconds(0.5);
    const auto uses = [] { return Item("clover")->uses + Item("bell")->uses; };
    Tap("Slot");
    EXPECT_EQ(uses(), 0);

    for (int press = 0; press < 3; ++press) {
        Tap("Unlock");
        RunSeconds(3);
    }
    EXPECT_EQ(UnlockedSlots(), 2);
    EXPECT_EQ(Coins(), 40);
    Swipe(-0.08f);
    EXPECT_EQ(uses(), 0);
    Tap("Slot");
    EXPECT_EQ(uses(), 1);
}

} // namespace
