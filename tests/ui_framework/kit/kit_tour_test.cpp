#include "core/levels/q_level_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/item_shop/shop_fixture.h"
#include "ui_framework/transitions/screen_transition_handler.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/views/ui_view.h"

namespace {

using testing::Contains, testing::Each, testing::HasSubstr, testing::Not;

struct Phone {
    glm::ivec2 size;
    std::string language;
};

std::ostream& operator<<(std::ostream& stream, const Phone& phone) {
    return stream << phone.language << '_' << phone.size.x << 'x' << phone.size.y;
}

/// Touches its way through everything that the kit can show, and leaves pictures of it in `kit_pictures/`.
class KitTour : public ShopFixture, public testing::WithParamInterface<Phone> {
protected:
    KitTour() {
        Screen::SetWindowSize(GetParam().size);
        SetLanguage(GetParam().language);
        Place("ui/preview_camera");
        Shortcuts::LevelManager().SetCurrentLevelIndex(6);
        m_home = Place("kit/home");
        RunSeconds(0.5);
    }

    void OnTap(const Ref<Object>& root, std::string_view button, std::function<void()> action) {
        Part<Button>(root, button).OnPreClick.Add(this, std::move(action));
    }

    Ref<UIView> Open(std::string_view button, const Ref<Object>& screen) {
        const Ref<UIView> view = screen->GetComponent<UIView>();
        OnTap(m_home, button, [view] { view->Show(); });
        Tap(button);
        RunSeconds(1.5);
        return view;
    }

    Picture Photograph(std::string_view name) {
        EXPECT_THAT(Canvases::VisibleTexts(), Each(Not(HasSubstr("{")))) << name;
        const std::filesystem::path folder = BuildFolder() / "kit_pictures";
        std::filesystem::create_directories(folder);
        Picture picture = Rendering::CaptureFrame();
        picture.SavePng(folder / fmt::format("{}_{}.png", testing::PrintToString(GetParam()), name));
        return picture;
    }

    void TourPopups() {
        const Ref<UIView> upgrades = Open("OpenUpgrades", Place("kit/upgrades"));
        Photograph("upgrades");
        EXPECT_FALSE(PressablePoint("Start"));
        Tap("Upgrade");
        Tap("Upgrade");
        Tap("Close");
        ASSERT_TRUE(RunUntil([&] { return !upgrades->IsVisible(); }, 1));

        const Ref<Object> screen = Place("kit/gift");
        const Ref<UIView> gift = Open("OpenGift", screen);
        Photograph("gift");
        OnTap(screen, "Claim", [=] { Part<CurrencyFXUI>(screen, "FlyIn").Play(250, true, [gift] { gift->Hide(); }); });
        const float before = Coins();
        Tap("Claim");
        RunSeconds(0.65);
        Photograph("fly_in");
        ASSERT_TRUE(RunUntil([&] { return !gift->IsVisible(); }, 3));
        EXPECT_EQ(Coins(), before + 250);
        EXPECT_THAT(Canvases::VisibleTexts(), Contains(fmt::to_string(Coins())));
    }

    void TourTransition(ETransitionType type) {
        const auto name = std::string(EnumName(type));
        const auto handler = Shortcuts::Get<ScreenTransitionHandler>();
        const Color red{1, 0, 0, 0.3f};
        OnTap(m_home, name,
              [=] { handler->Show(1, 0.5f, 0.5f, red, {}, {}, type, Assets::Load<Texture>("skull_mask")); });
        const auto isCovered = [](Color color) { return color.r > 0.99f && color.g < 0.01f && color.b < 0.01f; };
        const glm::ivec2 middle = Screen::Size() / 2;

        Tap(name);
        EXPECT_FALSE(PressablePoint("Start"));
        RunSeconds(type == ETransitionType::MASK ? 0.8 : 0.4);
        const Picture halfway = Photograph(name);
        EXPECT_FALSE(isCovered(halfway.At(middle.x, middle.y))) << name;
        EXPECT_EQ(isCovered(halfway.At(1, 1)), type != ETransitionType::FADE) << name;
        ASSERT_TRUE(RunUntil([] { return PressablePoint("Start").has_value(); }, 1));
        EXPECT_TRUE(isCovered(Rendering::CaptureFrame().At(middle.x, middle.y))) << name;
        ASSERT_TRUE(RunUntil([&] { return !handler->IsVisible(); }, 2));
    }

    void TourHighlight() {
        const Ref<FTUEHighlight> highlight = Place("ui/highlight")->GetComponent<FTUEHighlight>();
        OnTap(m_home, "Help", [=, this] {
            highlight->ShowAt(FTUEHighlight::RectTransformToScreenSpace(Part<RectTransform>(m_home, "Start")),
                              {30, 30, 30, 30}, true, I18n::GetString("ui_tap_to_start"));
        });
        OnTap(m_home, "Start", [highlight] { highlight->Hide(); });
        Tap("Help");
        RunSeconds(0.6);
        Photograph("highlight");
        EXPECT_FALSE(PressablePoint("OpenGift"));
        Tap("Start");
        RunSeconds(0.5);
        EXPECT_TRUE(PressablePoint("OpenGift"));
    }

    void TourShop() {
        Shortcuts::Inventory().AddItem(Item("hero0"));
        Shortcuts::Inventory().AddItem(Item("clover"));
        Open("OpenShop", Place("kit/shop"));
        const float before = Coins();
        Tap("Unlock");
        RunSeconds(1);
        Photograph("shop_heroes");
        RunSeconds(2);
        EXPECT_EQ(Coins(), before - 150);
        Drag(Vec2(Screen::Size()) / 2.0f, {-0.2f * float(Screen::Height()), 0});
        RunSeconds(0.6);
        Photograph("shop_charms");
        EXPECT_THAT(Canvases::VisibleTexts(), Contains(I18n::GetString("shop_page_name_charms")));
    }

    Ref<Object> m_home;
};

TEST_P(KitTour, ShowsEveryPieceAndAnswersTouches) {
    Photograph("home");
    TourPopups();
    for (const auto type : {ETransitionType::FADE, ETransitionType::CIRCLE, ETransitionType::MASK})
        TourTransition(type);
    TourHighlight();
    TourShop();
}

INSTANTIATE_TEST_SUITE_P(Phones, KitTour,
                         testing::Values(Phone{{540, 960}, "english"}, Phone{{540, 960}, "french"},
                                         Phone{{450, 1050}, "english"}, Phone{{450, 1050}, "french"},
                                         Phone{{768, 1024}, "english"}, Phone{{768, 1024}, "french"}),
                         testing::PrintToStringParamName());

} // namespace
