#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/rendering.h"
#include "support/game_test.h"
#include "ui_framework/themes/base_theme.h"
#include "ui_framework/themes/theme_handler.h"
#include "ui_framework/themes/theme_manager.h"

namespace {

using testing::ElementsAre;

struct SeasonTheme : BaseTheme {
    Color Leaves;
    float Wind = 0;
    Ref<Material> Bark;
    Sprite Badge;

    void Describe(Fields& fields) override {
        fields.Optional("Leaves", Leaves);
        fields.Optional("Wind", Wind);
        fields.Optional("Bark", Bark);
        fields.Optional("Badge", Badge);
    }
};
REGISTER_ASSET(SeasonTheme);

class Themes : public GameTest {
protected:
    Themes() {
        WriteAsset("themes/spring.json", R"({"$type": "SeasonTheme", "Leaves": "#00ff00", "Wind": 2})");
        WriteAsset("themes/autumn.json", R"({"$type": "SeasonTheme", "Leaves": "#ff0000", "Wind": 6,
            "Bark": "metal", "Badge": "plain:gold"})");
        WriteAsset("themes/winter.json", R"({"$type": "SeasonTheme"})");
        WriteAsset("settings/themes.json", R"({"$type": "ThemeSystemSettings", "m_rotateEvery": 2,
            "m_themeRotation": ["spring", "autumn"], "m_themeRegistered": ["autumn", "spring"]})");
        CrashAndRestartGame();
    }

    static ThemeManager& Manager() { return *Shortcuts::Get<ThemeManager>(); }
    static Ref<SeasonTheme> Theme(std::string_view name) { return Assets::Load<SeasonTheme>(name); }
    static void Set(std::string_view name) { Manager().SetNewTheme(Theme(name), false); }
};

TEST_F(Themes, RotateEveryFewTicksAndSurviveARestart) {
    Manager().Init();
    std::vector<std::string> seen;
    for (int tick = 0; tick < 6; ++tick) {
        Manager().TickThemeRotation();
        RestartGame();
        Manager().Init();
        seen.push_back(Manager().CurrentTheme()->AssetName());
    }
    EXPECT_THAT(seen, ElementsAre("spring", "autumn", "autumn", "spring", "spring", "autumn"));

    Manager().SetNewTheme(nullptr, true);
    Manager().SetNewTheme(Theme("winter"), true);
    EXPECT_THAT(TakeErrors(), ElementsAre("Trying to set a null theme", testing::HasSubstr("not found in registered")));
    EXPECT_EQ(Manager().ThemeSaveData->CurrentThemeIndex, -1);
}

TEST_F(Themes, TheFirstValueAppliesAtOnceAndLaterOnesBlend) {
    RunFrames(); // The lobby loads a level, and with it a theme.
    Set("winter");
    Spawn(R"({"UniformPropertyThemeHandler": {"m_themePropertyName": "Wind", "m_uniformPropertyName": "_Wind",
                                              "m_propertyType": "FLOAT", "m_smoothTime": 2}})");
    const auto wind = [] { return Rendering::Globals().GetFloat("_Wind", -1); };
    Set("winter");
    EXPECT_EQ(wind(), -1);
    Set("spring");
    EXPECT_EQ(wind(), 2);
    Time::SetScale(0);
    Set("autumn");
    RunSeconds(1);
    EXPECT_NEAR(wind(), 4, 0.05f);
    RunSeconds(1.1);
    EXPECT_EQ(wind(), 6);
}

TEST_F(Themes, APinnedHandlerHearsOnlyOfItsOwnTheme) {
    const Ref<Object> icon = Spawn(R"({"Image": {},
        "UIGraphicColorThemeHandler": {"m_graphic": ".", "m_color": "Leaves", "m_useCurrentTheme": false}})");
    icon->GetComponent<ThemeHandler>()->SetManualTheme(Theme("spring"));
    icon->GetComponent<ThemeHandler>()->SetManualTheme(Theme("autumn"));
    Set("winter");
    Manager().NotifyThemeChange(Theme("spring"));
    EXPECT_EQ(icon->GetComponent<Image>()->GetColor(), Color(1, 0, 0, 1));
    Theme("autumn")->Leaves = {0, 0, 1, 1};
    Manager().NotifyThemeChange(Theme("autumn"));
    EXPECT_EQ(icon->GetComponent<Image>()->GetColor(), Color(0, 0, 1, 1));
}

TEST_F(Themes, MaterialsAndSpritesReachTheirTargetsAndACopyLeavesTheSharedMaterialAlone) {
    const Ref<Object> tree = Spawn(R"({"ModelRenderer": {"model": "nature/ground"},
        "MaterialThemeHandler": {"m_renderer": ".", "m_material": "Bark"}, "SkyBoxThemeHandler": {"m_material": "Bark"}})");
    const Ref<Object> bush = Spawn(R"({"ModelRenderer": {"model": "nature/ground", "material": "lit"},
        "MaterialPropertyThemeHandler": {"m_renderer": ".", "m_themePropertyName": "Wind", "m_propertyType": "FLOAT",
                                         "m_materialPropertyName": "_Wind", "m_copyMaterial": true}})");
    const Ref<Object> icon = Spawn(R"({"Image": {}, "UISpriteThemeHandler": {"m_image": ".", "m_sprite": "Badge"},
        "UIMaterialThemeHandler": {"m_graphic": ".", "m_material": "Bark"}})");
    Set("autumn");
    const SeasonTheme& autumn = *Theme("autumn");
    EXPECT_EQ(tree->GetComponent<Renderer>()->GetMaterial(), autumn.Bark);
    EXPECT_EQ(Environment::Current().sky, autumn.Bark);
    EXPECT_EQ(icon->GetComponent<Image>()->GetMaterial(), autumn.Bark);
    EXPECT_EQ(icon->GetComponent<Image>()->GetSprite(), autumn.Badge);
    EXPECT_EQ(bush->GetComponent<Renderer>()->GetMaterial()->GetFloat("_Wind"), 6);
    EXPECT_EQ(Assets::Load<Material>("lit")->GetFloat("_Wind", -1), -1);
}

TEST_F(Themes, FieldsAreFoundByNameAndType) {
    const Ref<Image> image = Spawn(R"({"Image": {},
        "UIMaterialPropertyThemeHandler": {"m_graphic": ".", "m_propertyName": "_Wind", "m_themePropertyName": "Wind"}})")
                                 ->GetComponent<Image>();
    Set("autumn");
    EXPECT_EQ(image->GetMaterial()->GetFloat("_Wind"), 6);
    EXPECT_THROW(ThemeProperty{"Wind"}.GetValue<Color>(*Theme("autumn")), std::logic_error);
    EXPECT_EQ(ThemeProperty{"Snow"}.GetValue<Color>(*Theme("autumn")), Color(0, 0, 0, 0));
    EXPECT_THAT(TakeErrors(), ElementsAre("Theme property Snow not found!"));
}

} // namespace
