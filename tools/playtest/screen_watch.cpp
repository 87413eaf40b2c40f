/*
 * Looks at the views on each frame and gathers popups by name in a set, so one that stays open for
 * many frames is kept once, and remains after it closes. A visible view counts as a popup by its
 * canvas's sorting order.
 */
#include "screen_watch.h"

#include "core/shortcuts.h"
#include "driver.h"
#include "engine/canvas/canvas.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

namespace {

// The sort orders of popups.
constexpr int kFirstOrder = 400;
// Both ends belong to the range: 400 and 499 count, 500 does not.
constexpr int kLastOrder = 499;

} // namespace

ScreenWatch::ScreenWatch(Driver& driver) {
    driver.OnFrame.Add(this, &ScreenWatch::NoteFrame);
}

void ScreenWatch::NoteFrame() {
    if (Shortcuts::Get<FTUEHighlight>()->IsVisible())
        m_seen.insert("Guide");
    for (const Ref<UIView>& view : UIViewManager::GetAllAliveNamedViews()) {
        const int order = view->GetCanvas().SortingOrder();
        // The missions' guide leads to that question.
        if (view->IsVisible() && order >= kFirstOrder && order <= kLastOrder &&
            view->Name() != "MissionNotificationPopup")
            m_seen.insert(view->Name());
    }
}
