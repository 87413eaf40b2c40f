/*
 * Checks that ObjectInUI gives a model's renderers, inactive ones included, the UI layer, a common
 * order and queue 3000. The order is applied once as frames run, and a later change waits for
 * Refresh.
 */
#include "ui_framework/widgets/object_in_ui.h"

#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "support/game_test.h"

namespace {

using ObjectInUITest = GameTest;

TEST_F(ObjectInUITest, SortsHiddenPartsTooAndLeavesSharedMaterialsAlone) {
    const Ref<Object> rifle = Instantiate(Assets::Template("weapons/display/rifle"));
    const std::vector<Ref<Renderer>> renderers = rifle->GetComponentsInChildren<Renderer>(Inactive::Include);
    ASSERT_EQ(renderers.size(), 3);
    // Taken before the sorter is added, to prove that the queue is changed on other materials than
    // this shared one.
    const Ref<Material> shared = renderers[0]->GetMaterial();

    const Ref<ObjectInUI> sorter = rifle->AddComponent<ObjectInUI>();
    sorter->SetRenderOrder(502);
    RunFrames();
    // Comes after the first application, so 502 still stands.
    sorter->SetRenderOrder(803);
    for (const Ref<Renderer>& renderer : renderers) {
        EXPECT_EQ(renderer->sortingLayer, SortingLayer::Ui);
        EXPECT_EQ(renderer->sortingOrder, 502);
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
            EXPECT_EQ(renderer->GetMaterial(slot)->Queue(), 3000);
    }
    EXPECT_NE(shared->Queue(), 3000);

    sorter->Refresh();
    EXPECT_EQ(renderers.back()->sortingOrder, 803);
}

} // namespace
