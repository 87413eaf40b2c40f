/*
 * Keeps track of which layouts are out of date and runs them again. Drivers join the canvas system
 * while they are enabled; a change marks them stale, and `RebuildIfStale` clears the mark and
 * calls `Rebuild`. `SizeFitter` is such a driver, while `LayoutElement` only holds wishes for its
 * parent's layout to read.
 */
#include "engine/canvas/layout.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/rect_transform.h"

#include <bit>

REGISTER_COMPONENT(LayoutElement);
REGISTER_COMPONENT(SizeFitter, -20000);
REGISTER_SHORTHAND("fit", SizeFitter, "axes");

void Layouts::RebuildNow(Object& object) {
    Invalidate(object);
    auto drivers = object.GetComponentsInChildren<LayoutDriver>();
    // `Invalidate` marks only the object and what is above it, so the drivers below are marked
    // here.
    for (const auto& driver : drivers)
        driver->MarkStale();
    for (Ref<Object> above = object.Parent(); above; above = above->Parent()) {
        const auto own = above->GetComponents<LayoutDriver>();
        // Putting each parent's drivers in front orders the list from the outermost object inward.
        drivers.insert(drivers.begin(), own.begin(), own.end());
    }
    CanvasSystem::Settle(drivers);
}

// A new size here can change the size that each parent wants, so the mark goes all the way up.
void Layouts::Invalidate(Object& object) {
    for (const Object* at = &object; at; at = at->Parent().Get())
        NoteResized(*at);
}

void Layouts::NoteResized(const Object& object) {
    for (const auto& component : object.Components()) {
        if (auto* driver = dynamic_cast<LayoutDriver*>(component.get()))
            driver->MarkStale();
    }
}

void LayoutDriver::OnEnable() {
    m_canvas = GetComponentInParent<Canvas>();
    Layouts::Invalidate(Owner());
    CanvasSystem::Get().Add(*this);
}

void LayoutDriver::OnDisable() {
    CanvasSystem::Get().Remove(*this);
}

void LayoutDriver::OnParentChanged() {
    m_canvas = GetComponentInParent<Canvas>();
}

void LayoutDriver::WatchChildren() {
    // The digest is left as it was, so a change made while the canvas is hidden is noticed once it
    // shows again.
    if (m_canvas && !m_canvas->IsVisible())
        return;
    std::size_t digest = 0;
    // Multiplying after each step makes the order count, so two children that swap places change
    // the digest.
    const auto mix = [&digest](std::size_t value) { digest = (digest ^ value) * 0x100000001b3u; };
    for (const Object* child : Owner().ChildSpan()) {
        if (!child->IsActiveSelf())
            continue;
        mix(std::bit_cast<std::uintptr_t>(child));
        for (int axis = 0; axis < 2 && HonoursScale(); ++axis)
            mix(std::bit_cast<std::uint32_t>(child->LocalScale()[axis]));
    }
    if (std::exchange(m_childrenDigest, digest) != digest)
        Layouts::Invalidate(Owner());
}

bool LayoutDriver::RebuildIfStale() {
    if (!m_stale || !IsEnabled())
        return false;
    // Cleared first, so that a mark set during `Rebuild` is kept for another run.
    m_stale = false;
    Rebuild();
    return true;
}

void LayoutElement::Describe(Fields& fields) {
    fields.Optional("ignore", m_ignore);
    fields.Optional("minSize", m_minSize);
    fields.Optional("flex", m_flex);
}

void LayoutElement::SetIgnoreLayout(bool ignore) {
    m_ignore = ignore;
    Layouts::Invalidate(Owner());
}

void LayoutElement::SetMinSize(Vec2 size) {
    m_minSize = size;
    Layouts::Invalidate(Owner());
}

void SizeFitter::Describe(Fields& fields) {
    fields.Optional("axes", m_axes);
    fields.Optional("padding", m_padding);
}

void SizeFitter::Rebuild() {
    const auto content = GetComponent<Measurable>();
    if (!content)
        return;
    RectTransform& rect = Rectangle();
    // A fitted width is measured without a limit. Otherwise the present width is the limit, and
    // only the height is taken from the answer.
    const Vec2 size = content->ContentSize(Fits(0) ? 0 : rect.Width()) + Padding();
    for (int axis = 0; axis < 2; ++axis) {
        if (Fits(axis))
            rect.SetSizeOnAxis(axis, size[axis]);
    }
}
