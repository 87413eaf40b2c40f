/*
 * Carries a CanvasState down the object tree, copying it for each child so that one branch never
 * affects its siblings. StateOf climbs to the root canvas and builds the state on the way back.
 * Visit starts from that state and goes on below with the same two steps, Move and then
 * ApplyElements, so both agree about any object.
 */
#include "engine/canvas/canvas_walk.h"

#include "engine/canvas/canvas.h"

namespace {

void Move(CanvasState& state, const Object& object) {
    // Without scale or rotation only the translation column changes, which spares a full matrix
    // product.
    if (object.LocalScale() == Vec3(1) && object.LocalRotation() == Quat())
        state.toCanvas[3] = state.toCanvas * Vec4(object.LocalPosition(), 1);
    else
        state.toCanvas *= Math::Compose(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
}

/// Returns the object's canvas, if it has one.
const Canvas* ApplyElements(CanvasState& state, const Object& object) {
    const Canvas* canvas = nullptr;
    for (const auto& component : object.Components()) {
        const auto* element = dynamic_cast<const CanvasElement*>(component.get());
        if (!element)
            continue;
        // A disabled canvas is returned too, since VisitFrom has to know of it to leave out what
        // is below.
        if (typeid(*element) == typeid(Canvas))
            canvas = static_cast<const Canvas*>(element);
        if (element->IsEnabled() && element->IsCreated())
            element->Affect(state);
    }
    return canvas;
}

void VisitFrom(const Object& object, const CanvasState& state, const CanvasWalk::Visitor& visit) {
    // This ends the whole branch, so a child cannot show itself again inside a faded parent.
    if (state.forPicture ? state.alpha <= 0 : !state.blocksTouches)
        return;
    // An object's own components come before its children, which therefore lie in front of it.
    for (const auto& component : object.Components()) {
        if (component->IsEnabled() && component->IsCreated())
            visit(*component, state);
    }
    for (const Object* child : object.ChildSpan()) {
        if (!child->IsActive())
            continue;
        CanvasState below = state;
        Move(below, *child);
        const Canvas* nested = ApplyElements(below, *child);
        if (!nested || (nested->IsEnabled() && !nested->SortsByItself()))
            VisitFrom(*child, below, visit);
    }
}

} // namespace

void CanvasWalk::Visit(const Canvas& canvas, For purpose, const Visitor& visit) {
    VisitFrom(canvas.Owner(), StateOf(canvas.Owner(), purpose), visit);
}

CanvasState CanvasWalk::StateOf(const Object& object, For purpose) {
    CanvasState state;
    state.forPicture = purpose == For::Picture;
    const auto canvas = object.GetComponent<Canvas>();
    // The root canvas's own transform is left out, because canvas space begins there.
    if (object.Parent() && !(canvas && canvas->IsRoot())) {
        state = StateOf(*object.Parent(), purpose);
        Move(state, object);
    }
    ApplyElements(state, object);
    return state;
}
