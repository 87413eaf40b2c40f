#include "core/items/inventory.h"
#include "core/skins/skin_appliers.h"
#include "engine/render/renderer.h"
#include "support/game_test.h"

namespace {

using enum SkinCategory;

class SkinSystem : public GameTest {
protected:
    SkinSystem() {
        WriteAsset("templates/cap.json", R"({"name": "Cap"})");
        WriteAsset("templates/crown.json", R"({"name": "Crown"})");
        WriteAsset("items/cap.json",
                   R"({"$type": "SkinItem", "m_category": "HAT", "Template": "@cap", "MaxQuantity": 2})");
        WriteAsset("items/crown.json", R"({"$type": "SkinItem", "m_category": "HAT", "Template": "@crown"})");
        WriteAsset("items/red.json", R"({"$type": "SkinItem", "m_category": "BODY_COLOR", "Material": "skins/red"})");
        WriteAsset("settings/skins.json", R"({"$type": "SkinSettings", "DefaultSkins": ["cap", null, "red"]})");
        RestartGame();
    }

    static Ref<SkinItem> Item(std::string_view name) { return Assets::Load<SkinItem>(name); }

    Ref<Object> Figure(std::string_view provider) {
        const Ref<Object> figure = Spawn(fmt::format(R"({{{}, "model": "people/base",
            "SkinMaterialApplier": {{"m_skinCategory": "BODY_COLOR", "m_renderer": "."}},
            "SkinTemplateApplier": {{"m_skinCategory": "HAT", "m_templateSpawnParent": "Peg"}},
            "children": [{{"name": "Peg"}}]}})",
                                                     provider));
        RunFrames();
        return figure;
    }
};

TEST_F(SkinSystem, DefaultsFillEmptyCategoriesAndNeverReplaceASavedChoice) {
    EXPECT_EQ(Shortcuts::PlayerSkins().GetCurrentSkin(HAT), Item("cap"));
    Item("crown")->Use(1);
    RestartGame();
    RestartGame();
    EXPECT_EQ(Shortcuts::PlayerSkins().GetCurrentSkin(HAT), Item("crown"));
    EXPECT_TRUE(Shortcuts::PlayerSkins().HasSkinEquipped(Item("red")));
    EXPECT_FALSE(Shortcuts::PlayerSkins().HasSkinEquipped(Item("cap")));
    EXPECT_EQ(Shortcuts::Inventory().GetItemQuantity(Item("cap")), 2);
}

TEST_F(SkinSystem, AFigureFollowsOnlyTheInventoryOfItsProvider) {
    const Ref<Object> player = Figure(R"("SkinProvider": {"m_isPlayerSkin": true})");
    const Ref<Object> bot =
        Figure(R"("SkinProvider": {}, "BotRandomSkin": {"m_skinToUnlock": [{}, {"Skins": ["cap"]}]})");
    const Ref<Object> bare = Figure(R"("SkinProvider": {})");
    EXPECT_EQ(player->GetComponent<Renderer>()->GetMaterial(), Item("red")->Material);
    EXPECT_NE(bot->GetComponent<Renderer>()->GetMaterial(), Item("red")->Material);

    Item("crown")->Use(1);
    RunFrames();
    EXPECT_TRUE(player->Find("Peg/Crown") && !player->Find("Peg/Cap"));
    EXPECT_TRUE(bot->Find("Peg/Cap") && !bot->Find("Peg/Crown"));
    EXPECT_TRUE(bare->Find("Peg")->Children().empty());
}

} // namespace
