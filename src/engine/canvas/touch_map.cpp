/*
 * Records the areas that can stop a finger and finds the topmost one under a pixel. The
 * constructor visits the canvases from back to front, and At searches the list from its end, so
 * what lies in front wins. PressTarget then climbs from the object hit to one that takes presses.
 */
#include "engine/canvas/touch_map.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/rect_transform.h"

namespace {

std::optional<Rect> TouchAreaOf(const Component& component, const CanvasState& state) {
    if (const auto* element = dynamic_cast<const CanvasElement*>(&component))
        return element->TouchArea(state);
    if (!dynamic_cast<const PressHandler*>(&component) && !dynamic_cast<const DragHandler*>(&component))
        return {};
    return component.GetComponentInParent<RectTransform>()->LocalRect();
}

bool Contains(const TouchMap::Area& area, Vec2 inCanvas) {
    if (area.state.clip && !area.state.clip->Contains(inCanvas))
        return false;
    // Columns 0 and 1 are the object's axes in the canvas and column 3 its origin. Axes that are
    // flattened have no inverse, so such an area is never hit.
    const glm::mat2 axes(Vec2(area.state.toCanvas[0]), Vec2(area.state.toCanvas[1]));
    return glm::determinant(axes) != 0 &&
           area.rect.Contains(glm::inverse(axes) * (inCanvas - Vec2(area.state.toCanvas[3])));
}

} // namespace

TouchMap::TouchMap() {
    for (const Canvas* canvas : CanvasSystem::Get().BackToFront()) {
        const Canvas& root = canvas->Root();
        const Vec3 scale = root.Owner().WorldScale();
        if (scale.x * scale.y == 0)
            continue;
        CanvasWalk::Visit(*canvas, CanvasWalk::For::Touches, [&](Component& component, const CanvasState& state) {
            const auto rect = TouchAreaOf(component, state);
            if (!rect)
                return;
            // Only the last entry is compared, so an object's components must be visited in a row
            // to share one. Their rectangles grow into one that surrounds them all, with the state
            // of the first.
            if (m_areas.empty() || m_areas.back().object != &component.Owner())
                m_areas.push_back({&component.Owner(), &root, *rect, state});
            Rect& whole = m_areas.back().rect;
            whole = {glm::min(whole.min, rect->min), glm::max(whole.max, rect->max)};
        });
    }
}

Object* TouchMap::At(Vec2 pixel) const {
    const Canvas* root = nullptr;
    Vec2 inCanvas;
    for (auto area = m_areas.rbegin(); area != m_areas.rend(); ++area) {
        // The pixel is converted again only when the root changes; the null at the start makes the
        // first area convert it.
        if (std::exchange(root, area->root) != area->root)
            inCanvas = root->Owner().InverseTransformPoint(root->ScreenToWorld(pixel));
        if (Contains(*area, inCanvas))
            return area->object;
    }
    return nullptr;
}

Object* TouchMap::PressTarget(Object* hit) {
    for (; hit; hit = hit->Parent().Get()) {
        for (const auto& component : hit->Components()) {
            const auto* handler = dynamic_cast<const PressHandler*>(component.get());
            // A disabled handler, or one that takes no presses, lets the search go on to the
            // parent.
            if (handler && component->IsEnabled() && handler->TakesPresses())
                return hit;
        }
    }
    return nullptr;
}
