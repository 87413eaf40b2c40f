/*
 * Lets a script open a view by name, and reports which named views are visible and whether input
 * is blocked.
 */
#include "core/shortcuts.h"
#include "driver.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

#include <nlohmann/json.hpp>

namespace {

std::vector<std::string> VisibleViews() {
    std::vector<std::string> names;
    for (const Ref<UIView>& view : UIViewManager::GetAllAliveNamedViews())
        if (view->IsVisible())
            names.push_back(view->Name());
    return names;
}

void ShowView(Driver& driver, Arguments& arguments) {
    constexpr double kShowSeconds = 1;
    // The name is all that remains of the arguments, so it may contain spaces.
    if (!UIViewManager::ShowView(arguments.Rest()))
        Fail("there is no such view");
    driver.Wait(kShowSeconds);
}

} // namespace

REGISTER_COMMAND("view", ShowView);
REGISTER_GAME_STATUS("views", VisibleViews);
REGISTER_GAME_STATUS("inputBlocked", [] {
    // Without a blocker, input counts as free.
    const auto blocker = Shortcuts::Get<InputBlocker>();
    return blocker && blocker->IsInputBlocked();
});
