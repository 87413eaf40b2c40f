#include "core/save/game_save_data.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "screens/common/ad_widgets.h"
#include "screens/inventory/weapon_inventory_stat_panel.h"
#include "screens/screen_test.h"
#include "ui_framework/localisation/i18n.h"

#include <fmt/format.h>

namespace {

constexpr glm::ivec2 kScreenSizes[] = {{412, 960}, {540, 960}, {720, 960}};
constexpr float kSlack = 1;
/// The air above a line's capitals, which may stand outside the box.
constexpr float kAirInEms = 0.2f;
constexpr float kLongestArrival = 3;
/// Views, and their parts that are off until a level has been played.
constexpr std::pair<std::string_view, std::string_view> kLateParts[] = {{"RVCoins", "Gauge"},
                                                                        {"RVCoinsOffer", "Offer"}};

Ref<Object> Open(std::string_view viewName) {
    Object& root = UIViewManager::GetView(viewName)->Owner();
    for (const auto& [view, part] : kLateParts) {
        if (view == viewName)
            root.FindDescendant(part)->SetActive(true);
    }
    UIViewManager::ShowView(viewName, true);
    return &root;
}

bool BreaksAWord(const Text& text) {
    const auto& placed = text.Layout().characters;
    for (std::size_t i = 1; i < placed.size(); ++i) {
        const char32_t before = text.Characters()[i - 1].code;
        if (placed[i].pen.y != placed[i - 1].pen.y && before != ' ' && before != '\n' && before != '-')
            return true;
    }
    return false;
}

bool Overflows(const Text& text) {
    const Vec2 box = text.Rectangle().Size();
    const Vec2 size = text.Layout().size - Vec2(0, kAirInEms * text.Layout().fontSize);
    return (box.x > 0 && size.x > box.x + kSlack) || (box.y > 0 && size.y > box.y + kSlack) || BreaksAWord(text);
}

/// What scrolls, or stands in the world, may be anywhere.
bool LeavesTheScreen(Object& button) {
    const auto rect = button.GetComponent<RectTransform>();
    if (!rect || button.GetComponentInParent<ScrollView>() ||
        button.GetComponentInParent<Canvas>()->Mode() == CanvasMode::World)
        return false;
    const Rect pixels = rect->ScreenRect();
    const Vec2 beyond = glm::max(-pixels.min, pixels.max - Vec2(Screen::Size()));
    return std::max(beyond.x, beyond.y) > kSlack;
}

bool LiesUnderTheBanner(Object& button) {
    constexpr float kBannerHeight = 160;
    constexpr int kAdOrder = 900;
    const auto rect = button.GetComponent<RectTransform>();
    const Canvas& canvas = *button.GetComponentInParent<Canvas>();
    if (!rect || canvas.Mode() == CanvasMode::World || canvas.SortingOrder() >= kAdOrder ||
        button.GetComponentInParent<NoBannerInUI>())
        return false;
    return rect->ScreenRect().Centre().y < kBannerHeight * canvas.ScaleFactor();
}

/// Covers what is active, seen or not, so also the tabs that lie behind the open one.
std::vector<std::string> LayoutFaults(Object& root) {
    std::vector<std::string> faults;
    for (const Ref<Text>& text : root.GetComponentsInChildren<Text>()) {
        if (Overflows(*text))
            faults.push_back(fmt::format("\"{}\" overflows {}", text->PlainText(), text->Owner().Path()));
    }
    for (const Ref<Button>& button : root.GetComponentsInChildren<Button>()) {
        if (LeavesTheScreen(button->Owner()))
            faults.push_back(button->Owner().Path() + " leaves the screen");
        if (LiesUnderTheBanner(button->Owner()))
            faults.push_back(button->Owner().Path() + " lies under the banner: its view needs a NoBannerInUI");
    }
    return faults;
}

class ViewLayout : public ScreenTest, public testing::WithParamInterface<const char*> {
protected:
    ViewLayout() {
        Preferences::SetString(I18n::kOverrideLanguageKey, GetParam());
        I18n::UpdateLanguage();
    }

    void ExpectSoundAtEverySize(const std::function<Ref<Object>()>& open) {
        for (const glm::ivec2& size : kScreenSizes) {
            Screen::SetWindowSize(size);
            RunFrames(1);
            const Ref<Object> root = open();
            RunFrames(2);
            ASSERT_TRUE(root && root->IsActive()) << "It closed by itself: give it what it needs to stay open";
            // Only what flies in is waited for.
            std::vector<std::string> faults;
            const auto isSound = [&] { return root && root->IsActive() && (faults = LayoutFaults(*root)).empty(); };
            EXPECT_TRUE(RunUntil(isSound, kLongestArrival))
                << "at " << size.x << "x" << size.y << ": " << testing::PrintToString(faults);
        }
    }
};

TEST_P(ViewLayout, EveryViewKeepsItsButtonsOnTheScreenAndItsTextsInTheirBoxes) {
    const std::vector<Ref<UIView>> views = Shortcuts::Get<UIFrameworkSettings>()->UIViewTemplates();
    ASSERT_FALSE(views.empty());
    for (const Ref<UIView>& view : views) {
        SCOPED_TRACE(view->Name());
        ExpectSoundAtEverySize([&] { return Open(view->Name()); });
        UIViewManager::HideView(view->Name(), true);
    }
}

TEST_P(ViewLayout, SoDoesEveryWeaponAtItsHighestLevel) {
    for (auto& [type, record] : Shortcuts::SaveData().AllWeaponData) {
        record.Discovered = record.Unlocked = true;
        record.Level = WeaponManager::kMaxLevel;
        record.KillCount = 99999;
    }
    const Ref<Object> inventory = Open("Inventory");
    RunSeconds(1);
    for (const WeaponType type : Shortcuts::Get<WeaponManager>()->InventoryWeaponOrder) {
        Shortcuts::Get<WeaponInventoryStatPanel>()->UpdateStats(type, false, false);
        RunFrames(1);
        EXPECT_THAT(LayoutFaults(*inventory), testing::IsEmpty());
    }
    UIViewManager::HideView("Inventory", true);
    ExpectSoundAtEverySize([] { return Open("NewWeaponUpgrades"); });
}

TEST_P(ViewLayout, SoDoTheStandInAds) {
    for (const char* page : {"DaskoDummyAds/RewardedAd", "DaskoDummyAds/InterstitialAd"}) {
        const Ref<Object> root = Instantiate(Assets::Template(page));
        ExpectSoundAtEverySize([&] { return root; });
        root->Destroy();
    }
}

INSTANTIATE_TEST_SUITE_P(In, ViewLayout, testing::Values("English", "French"),
                         [](const auto& language) { return std::string(language.param); });

} // namespace
