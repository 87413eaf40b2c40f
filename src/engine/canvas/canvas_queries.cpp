/*
 * Reports which texts and buttons can be seen and what a finger would hit. Texts come from the
 * picture walk that also serves drawing, while hits and buttons come from a TouchMap. Both lists
 * pass their rectangles through SeenPart, which applies clip, alpha and camera to get screen
 * pixels. Buttons are then probed on the same map to find a point where a tap gets through.
 */
#include "engine/canvas/canvas_queries.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/control.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/canvas/touch_map.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"

namespace {

constexpr float kFaintest = 0.02f;

/// The pixels on which a rectangle of an object can be seen; empty when that is less than one.
std::optional<Rect> SeenPart(const Canvas& root, const CanvasState& state, const Rect& local) {
    // The clip is applied before projection, because it and these bounds are both in the root
    // canvas's space.
    Rect bounds = state.BoundsOf(local);
    if (state.clip)
        bounds = {glm::max(bounds.min, state.clip->min), glm::min(bounds.max, state.clip->max)};
    if (bounds.Width() <= 0 || bounds.Height() <= 0 || state.alpha < kFaintest)
        return {};

    const auto camera = root.ViewingCamera();
    // Starts inside out, so that the first corner sets both ends.
    Rect pixels{Vec2(Math::kInfinity), Vec2(-Math::kInfinity)};
    // All four corners are projected, since a tilted canvas does not stay an upright rectangle on
    // the screen.
    for (const Vec2& corner :
         {bounds.min, bounds.max, Vec2(bounds.min.x, bounds.max.y), Vec2(bounds.max.x, bounds.min.y)}) {
        const Vec3 world = root.Owner().TransformPoint({corner, 0});
        const Vec3 pixel = camera ? camera->WorldToScreenPoint(world) : world;
        // A corner level with or behind the camera has no usable pixel, so the whole rectangle
        // counts as unseen.
        if (camera && pixel.z <= 0)
            return {};
        pixels = {glm::min(pixels.min, Vec2(pixel)), glm::max(pixels.max, Vec2(pixel))};
    }
    pixels = {glm::max(pixels.min, 0.0f), glm::min(pixels.max, Vec2(Screen::Size()))};
    return pixels.Width() >= 1 && pixels.Height() >= 1 ? std::optional(pixels) : std::nullopt;
}

/// Looks for a point of `seen` at which a tap reaches the button.
void FindFreePoint(const TouchMap& map, const Rect& seen, Canvases::ButtonOnScreen& button) {
    button.point = seen.Centre();
    // The middle comes first in both lists, so the centre is tried before eight points nearer the
    // edges. For 100 by 40 pixels at the origin the probes begin with (50, 20), (15, 20) and (85,
    // 20).
    for (const float y : {0.5f, 0.15f, 0.85f}) {
        for (const float x : {0.5f, 0.15f, 0.85f}) {
            const Vec2 point = seen.min + seen.Size() * Vec2(x, y);
            Object* hit = map.At(point);
            if (button.object == TouchMap::PressTarget(hit)) {
                button.point = point;
                // Drops what earlier probes ran into, as one free point is enough to press the
                // button.
                button.coveredBy = nullptr;
                return;
            }
            // Keeps the first thing hit, which is the one at the centre if anything is there. When
            // no probe succeeds, the point stays at the centre as well.
            if (!button.coveredBy)
                button.coveredBy = hit;
        }
    }
}

} // namespace

Ref<Object> Canvases::ObjectAt(Vec2 pixel) {
    return TouchMap().At(pixel);
}

bool Canvases::IsFingerOverUi(int finger) {
    const Touch* touch = Input::FindTouch(finger);
    return touch && ObjectAt(touch->position);
}

std::vector<std::string> Canvases::VisibleTexts() {
    std::vector<std::string> texts;
    for (const Canvas* canvas : CanvasSystem::Get().BackToFront()) {
        CanvasWalk::Visit(*canvas, CanvasWalk::For::Picture, [&](Component& component, const CanvasState& state) {
            const auto* text = dynamic_cast<const Text*>(&component);
            if (!text || text->Alpha() < kFaintest || text->VisibleCharacters() == 0)
                return;
            // A rectangle of no size only marks where its text goes.
            const Rect rect = text->Rectangle().LocalRect();
            // With a font size of 40, a rectangle of no size is treated as 40 by 40 around its
            // centre, so SeenPart does not drop it as empty.
            const Vec2 reach = glm::max(rect.Size(), text->FontSize()) / 2.0f;
            std::string plain = text->PlainText();
            if (!plain.empty() && SeenPart(canvas->Root(), state, {rect.Centre() - reach, rect.Centre() + reach}))
                texts.push_back(std::move(plain));
        });
    }
    return texts;
}

std::vector<Canvases::ButtonOnScreen> Canvases::Buttons() {
    const TouchMap map;
    std::vector<ButtonOnScreen> buttons;
    // The areas are read in reverse to list the front ones first.
    for (auto area = map.Areas().rbegin(); area != map.Areas().rend(); ++area) {
        // An area whose press goes to another object, or to none, is not a button itself.
        if (TouchMap::PressTarget(area->object) != area->object)
            continue;
        const auto seen = SeenPart(*area->root, area->state, area->rect);
        if (!seen)
            continue;
        const auto control = area->object->GetComponent<Control>();
        // Without a Control there is nothing to refuse the press, so the object counts as
        // interactable.
        ButtonOnScreen button{area->object, area->object->Path(), {}, !control || control->CanInteract(), {}};
        FindFreePoint(map, *seen, button);
        buttons.push_back(std::move(button));
    }
    return buttons;
}
