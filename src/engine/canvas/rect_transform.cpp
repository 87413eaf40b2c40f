#include "engine/canvas/rect_transform.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"

REGISTER_COMPONENT(RectTransform, -30000);
REGISTER_SHORTHAND("anchor", RectTransform, "anchor");
REGISTER_SHORTHAND("size", RectTransform, "size");
REGISTER_SHORTHAND("offset", RectTransform, "offset");
REGISTER_SHORTHAND("pivot", RectTransform, "pivot");
REGISTER_SHORTHAND("margin", RectTransform, "margin");

template <>
struct Codec<Anchors> {
    static void Read(Anchors& anchors, const Reader& reader) {
        static const std::map<std::string, Vec4, std::less<>> kStretches = {
            {"stretch", {0, 0, 1, 1}},        {"top-stretch", {0, 1, 1, 1}},   {"bottom-stretch", {0, 0, 1, 0}},
            {"left-stretch", {0, 0, 0, 1}},   {"right-stretch", {1, 0, 1, 1}}, {"stretch-x", {0, 0.5f, 1, 0.5f}},
            {"stretch-y", {0.5f, 0, 0.5f, 1}}};
        Vec4 corners;
        if (reader.IsString() && kStretches.contains(reader.String())) {
            corners = kStretches.at(reader.String());
        } else if (reader.IsArray() && reader.Size() == 4) {
            corners = reader.As<Vec4>();
        } else {
            const Vec2 point = reader.As<Alignment>().at;
            corners = Vec4(point, point);
        }
        anchors = {{corners[0], corners[1]}, {corners[2], corners[3]}, reader.IsString()};
    }
};

RectTransform& RectTransform::Of(Object& object) {
    if (const auto own = object.GetComponent<RectTransform>())
        return *own;
    return *object.AddComponent<RectTransform>([](RectTransform& rect) { rect.m_anchors = Anchors{{0, 0}, {1, 1}}; });
}

void RectTransform::Describe(Fields& fields) {
    fields.Optional("anchor", m_anchors);
    fields.Optional("pivot", m_pivot);
    fields.Optional("size", m_sizeDelta);
    fields.Optional("offset", m_offset);
    fields.Optional("margin", m_margin);
    // Not for authors: a copy needs it to tell the anchored position from the local one.
    fields.Optional("anchorPoint", m_anchorPoint);
}

void RectTransform::OnLoaded() {
    if (!m_anchors)
        m_anchors = m_sizeDelta ? Anchors{} : Anchors{{0, 0}, {1, 1}};
    const Anchors anchors = *m_anchors;
    if (!m_pivot && anchors.named)
        m_pivot = Alignment{(anchors.min + anchors.max) * 0.5f};

    const Insets margin = m_margin.value_or(Insets{});
    const Vec2 low(margin.left, margin.bottom), high(margin.right, margin.top);
    Vec2 size = SizeDelta();
    Vec2 position = m_offset;
    for (int axis = 0; axis < 2; ++axis) {
        const float pivot = Pivot()[axis], anchor = anchors.min[axis];
        if (anchor != anchors.max[axis]) {
            // A template's own size must not add to the stretch that its user asks for.
            size[axis] = -low[axis] - high[axis];
            position[axis] += low[axis] + size[axis] * pivot;
            continue;
        }
        position[axis] += low[axis] * (1 - anchor) - high[axis] * anchor;
        if (anchors.named)
            position[axis] += (pivot - anchor) * size[axis];
    }
    m_sizeDelta = size;
    m_offset = Vec2(0);
    m_margin.reset();
    Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(position, 0));
    m_placed = false;
}

void RectTransform::OnParentChanged() {
    if (m_placedUnder == Owner().Parent() && m_placed)
        return Place();
    if (m_placedUnder)
        Layouts::Invalidate(*m_placedUnder);
    TellParentLayout();
    if (m_placed)
        Place();
}

void RectTransform::TellParentLayout() const {
    const auto parent = Owner().Parent();
    if (parent && parent->IsActive() && parent->GetComponent<LayoutDriver>())
        Layouts::Invalidate(*parent);
}

Rect RectTransform::LocalRect() const {
    EnsurePlaced();
    return m_rect;
}

void RectTransform::SetSize(Vec2 size) {
    SetSizeDelta(size - ParentRect().Size() * (AnchorMax() - AnchorMin()));
}

void RectTransform::SetSizeOnAxis(int axis, float length) {
    Vec2 delta = SizeDelta();
    delta[axis] = length - (ParentRect().Size() * (AnchorMax() - AnchorMin()))[axis];
    SetSizeDelta(delta);
}

void RectTransform::SetSizeDelta(Vec2 sizeDelta) {
    if (m_sizeDelta == sizeDelta)
        return;
    m_sizeDelta = sizeDelta;
    Place();
    Layouts::Invalidate(Owner());
}

Vec2 RectTransform::AnchoredPosition() const {
    EnsurePlaced();
    return Vec2(Owner().LocalPosition()) - m_anchorPoint;
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    EnsurePlaced();
    Owner().SetLocalPosition(Vec3(m_anchorPoint + position, Owner().LocalPosition().z));
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    m_anchors = Anchors{min, max};
    Place();
}

void RectTransform::SetPivot(Vec2 pivot) {
    m_pivot = Alignment{pivot};
    ReleaseDrive();
    Place();
    Layouts::Invalidate(Owner());
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * Pivot());
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Rect rect = LocalRect();
    const auto corner = [this](float x, float y) { return Owner().TransformPoint({x, y, 0}); };
    return {corner(rect.min.x, rect.min.y), corner(rect.min.x, rect.max.y), corner(rect.max.x, rect.max.y),
            corner(rect.max.x, rect.min.y)};
}

Rect RectTransform::ScreenRect() const {
    const auto canvas = GetComponentInParent<Canvas>();
    Rect covered{Vec2(Math::kInfinity), Vec2(-Math::kInfinity)};
    for (const Vec3& corner : WorldCorners()) {
        const Vec2 pixel = canvas ? canvas->WorldToScreen(corner) : Vec2(corner);
        covered = {glm::min(covered.min, pixel), glm::max(covered.max, pixel)};
    }
    return covered;
}

Vec2 RectTransform::ScreenToLocal(Vec2 screenPoint) const {
    EnsurePlaced();
    const auto canvas = GetComponentInParent<Canvas>();
    return Owner().InverseTransformPoint(canvas ? canvas->ScreenToWorld(screenPoint) : Vec3(screenPoint, 0));
}

float RectTransform::WantedSize(int axis) const {
    return AnchorMin()[axis] == AnchorMax()[axis] ? std::max(SizeDelta()[axis], 0.0f) : 0;
}

void RectTransform::Drive(const Rect& slot) {
    EnsurePlaced();
    if (m_slot == slot)
        return;
    m_slot = slot;
    Owner().SetLocalPosition(Vec3(slot.min + slot.Size() * Pivot(), Owner().LocalPosition().z));
    Place();
}

void RectTransform::ReleaseDrive() {
    if (!m_slot)
        return;
    m_slot.reset();
    Place();
}

void RectTransform::EnsurePlaced() const {
    if (!m_placed || m_placedUnder != Owner().Parent())
        Place();
}

void RectTransform::Place() const {
    Object& owner = Owner();
    const bool reparented = m_placed && m_placedUnder != owner.Parent();
    if (reparented)
        m_slot.reset();
    const bool staysPut = m_slot || (reparented && owner.LastKept() == Keep::World);

    const Rect parent = ParentRect();
    const Vec2 low = parent.min + parent.Size() * AnchorMin();
    const Vec2 span = parent.Size() * (AnchorMax() - AnchorMin());
    const Vec2 anchorPoint = low + span * Pivot();
    if (anchorPoint != m_anchorPoint && !staysPut)
        owner.SetLocalPosition(owner.LocalPosition() + Vec3(anchorPoint - m_anchorPoint, 0));
    m_anchorPoint = anchorPoint;
    m_placedUnder = owner.Parent();
    m_placed = true;

    const Vec2 size = m_slot ? m_slot->Size() : span + SizeDelta();
    const Rect rect{-size * Pivot(), size * (1.0f - Pivot())};
    if (rect == m_rect)
        return;
    m_rect = rect;
    Layouts::NoteResized(owner);
    PlaceChildren(owner);
}

void RectTransform::PlaceChildren(const Object& object) {
    for (const Object* child : object.ChildSpan()) {
        const auto rect = child->GetComponent<RectTransform>();
        if (!rect)
            PlaceChildren(*child);
        else if (rect->m_placed)
            rect->Place();
    }
}

Rect RectTransform::ParentRect() const {
    const auto parent = Owner().Parent();
    const auto rect = parent ? parent->GetComponentInParent<RectTransform>() : nullptr;
    return rect ? rect->LocalRect() : Rect{};
}
