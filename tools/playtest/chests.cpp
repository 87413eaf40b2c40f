/*
 * Tells whether a chest's view is holding up the game, and closes the panel of a chest that was
 * met by accident on a walk.
 */
#include "chests.h"

#include "buttons.h"
#include "driver.h"
#include "economy/chests/treasure_chest_object.h"
#include "engine/scene/scene.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

namespace {

constexpr float kAtChest = 1;

bool IsUp(std::string_view viewName) {
    // A view that does not exist, or is already on its way out, counts as gone.
    const Ref<UIView> view = UIViewManager::GetGetAliveView(viewName);
    return view && view->IsVisible() && !view->IsHiding();
}

} // namespace

bool IsHeldByChest() {
    return IsUp("ChestUnlock") || IsUp("ChestReward") || IsUp("BigChestReward");
}

bool PassChest(Driver& driver, Vec3 goal) {
    const auto isGoal = [goal](const auto& chest) { return glm::distance(chest->Position(), goal) < kAtChest; };
    // A chest within one unit of the goal is the one he came for, so its panel stays open.
    if (!IsUp("ChestUnlock") || std::ranges::any_of(Scenes::FindAll<TreasureChestObject>(), isGoal))
        return false;
    driver.Wait(0.5);
    const std::optional<VisibleButton> close = FindPressable("Close");
    if (close)
        driver.Tap(close->point);
    return driver.WaitUntil([] { return !IsUp("ChestUnlock"); }, 1);
}
