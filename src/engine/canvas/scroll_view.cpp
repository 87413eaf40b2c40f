#include "engine/canvas/scroll_view.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(ScrollView, 20000);
REGISTER_COMPONENT(Scrollbar);

namespace {

constexpr float kSpeedLeftAfterASecond = 0.135f;
constexpr float kRestingSpeed = 5;
constexpr float kSpringSeconds = 0.1f;
constexpr float kGlideSeconds = 0.18f;
constexpr float kStretchStiffness = 0.55f;
/// How quickly the measured speed follows the finger, per second.
constexpr float kSpeedResponse = 20;
constexpr float kUnitsPerNotch = 160;

/// How far the content follows a finger that has gone `excess` past its end: less and less, and never the whole view.
float Stretch(float excess, float viewLength) {
    const float pull = std::abs(excess) * kStretchStiffness;
    return pull > 0 ? std::copysign(viewLength * pull / (pull + viewLength), excess) : 0;
}

/// The excess that stretches the content so far.
float ExcessOf(float stretch, float viewLength) {
    const float share = std::min(std::abs(stretch) / std::max(viewLength, 1.0f), 0.95f);
    return std::copysign(viewLength * share / (1 - share) / kStretchStiffness, stretch);
}

} // namespace

void ScrollView::Describe(Fields& fields) {
    fields.Optional("content", m_content);
    fields.Optional("direction", m_direction);
    fields.Optional("elastic", m_elastic);
    fields.Optional("inertia", m_inertia);
    fields.Optional("clips", m_clips);
    fields.Optional("draggable", m_draggable);
}

void ScrollView::OnLoaded() {
    if (!m_content && Owner().ChildCount() == 0)
        throw AssetError("a scroll view needs a child as its content");
}

void ScrollView::OnCreate() {
    CanvasElement::OnCreate();
    if (m_clips)
        Owner().GetOrAddComponent<RectClip>();
    m_canvas = GetComponentInParent<Canvas>();
}

void ScrollView::OnDisable() {
    m_dragging = false;
    StopMovement();
}

std::optional<Rect> ScrollView::TouchArea(const CanvasState&) const {
    return Rectangle().LocalRect();
}

RectTransform& ScrollView::Content() const {
    if (!m_content)
        m_content = RectTransform::Of(*Owner().Child(0));
    return *m_content;
}

Vec2 ScrollView::Offset() const {
    return Content().AnchoredPosition();
}

void ScrollView::MoveTo(Vec2 offset) {
    const Vec2 target = glm::mix(Offset(), offset, glm::bvec2(ScrollsOn(0), ScrollsOn(1)));
    if (target != Offset())
        Content().SetAnchoredPosition(target);
}

Rect ScrollView::Travel() const {
    const RectTransform& content = Content();
    const Rect view = Rectangle().LocalRect();
    const Vec2 scale = content.Owner().LocalScale();
    const Vec2 size = glm::max(content.Size() * scale, view.Size());

    const Vec2 corner = PositionInWindow(content.Owner()) - Offset() - size * content.Pivot();
    const Vec2 highest = view.min - corner;
    return {highest - (size - view.Size()), highest};
}

Vec2 ScrollView::PositionInWindow(const Object& object) const {
    // From local positions, not world ones, so that this holds while a panel scales in from nothing.
    Vec2 position(0);
    for (const Object* at = &object; at && at != &Owner(); at = at->Parent().Get())
        position = position * Vec2(at->LocalScale()) + Vec2(at->LocalPosition());
    return position;
}

Vec2 ScrollView::NormalizedPosition() const {
    const Rect travel = Travel();
    const Vec2 scrolled = (travel.max - Offset()) / glm::max(travel.Size(), 1e-3f);
    return glm::mix(Vec2(0, 1), scrolled, glm::greaterThan(travel.Size(), Vec2(1e-3f)));
}

void ScrollView::SetPositionOnAxis(int axis, float fraction) {
    if (!std::isfinite(fraction))
        return;
    Layouts::RebuildNow(Content().Owner());
    const Rect travel = Travel();
    Vec2 offset = Offset();
    offset[axis] = travel.max[axis] - travel.Size()[axis] * fraction;
    MoveTo(offset);
    m_velocity[axis] = 0;
    m_glideGoal.reset();
}

float ScrollView::OffsetThatShows(const Object& entry, float shareFromTop) {
    Layouts::RebuildNow(Content().Owner());
    const Rect window = Rectangle().LocalRect();
    const Rect travel = Travel();
    const float wanted = Math::Lerp(window.max.y, window.min.y, shareFromTop);
    return std::clamp(Offset().y + wanted - PositionInWindow(entry).y, travel.min.y, travel.max.y);
}

void ScrollView::ScrollTo(const Object& entry, float shareFromTop) {
    MoveTo({Offset().x, OffsetThatShows(entry, shareFromTop)});
    StopMovement();
}

void ScrollView::GlideTo(const Object& entry, float shareFromTop) {
    const float goal = OffsetThatShows(entry, shareFromTop);
    StopMovement();
    m_dragging = false;
    m_glideGoal = goal;
}

void ScrollView::StopMovement() {
    m_velocity = Vec2(0);
    m_glideGoal.reset();
}

void ScrollView::SetDraggable(bool draggable) {
    m_draggable = draggable;
    m_dragging = m_dragging && draggable;
}

bool ScrollView::WantsDrag(Vec2 direction) const {
    return m_draggable && ScrollsOn(std::abs(direction.y) > std::abs(direction.x) ? 1 : 0);
}

void ScrollView::OnDragBegin(const PointerEvent& event) {
    m_dragging = true;
    m_glideGoal.reset();
    const Rect travel = Travel();
    Vec2 pulled = Offset();
    for (int axis = 0; axis < 2 && m_elastic; ++axis) {
        const float inside = std::clamp(pulled[axis], travel.min[axis], travel.max[axis]);
        pulled[axis] = inside + ExcessOf(pulled[axis] - inside, Rectangle().Size()[axis]);
    }
    m_grip = pulled - Rectangle().ScreenToLocal(event.position - event.delta);
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!m_dragging)
        return;
    const Rect travel = Travel();
    const Vec2 wanted = m_grip + Rectangle().ScreenToLocal(event.position);
    Vec2 offset = glm::clamp(wanted, travel.min, travel.max);
    for (int axis = 0; axis < 2 && m_elastic; ++axis)
        offset[axis] += Stretch(wanted[axis] - offset[axis], Rectangle().Size()[axis]);
    MoveTo(offset);
}

void ScrollView::OnWheel(float notches) {
    if (!m_draggable)
        return;
    const Rect travel = Travel();
    StopMovement();
    MoveTo(glm::clamp(Offset() + Vec2(notches, -notches) * kUnitsPerNotch, travel.min, travel.max));
}

void ScrollView::OnLateUpdate() {
    const float seconds = Time::UnscaledDelta();
    if (seconds <= 0 || (m_canvas && !m_canvas->IsVisible()))
        return;
    if (m_glideGoal)
        Glide(*m_glideGoal, seconds);
    else if (!m_dragging)
        Coast(seconds);
    else if (m_inertia)
        m_velocity = Math::Lerp(m_velocity, (Offset() - m_lastOffset) / seconds, seconds * kSpeedResponse);
    if (std::exchange(m_lastOffset, Offset()) != Offset())
        OnScrolled(NormalizedPosition());
}

void ScrollView::Glide(float goal, float seconds) {
    constexpr float kCloseEnough = 1;
    const Rect travel = Travel();
    goal = std::clamp(goal, travel.min.y, travel.max.y);
    Vec2 offset = Offset();
    offset.y = Math::SmoothDamp(offset.y, goal, m_velocity.y, kGlideSeconds, seconds);
    MoveTo(offset);
    if (std::abs(offset.y - goal) < kCloseEnough)
        StopMovement();
}

void ScrollView::Coast(float seconds) {
    constexpr float kCloseEnough = 0.1f;
    const Rect travel = Travel();
    Vec2 offset = Offset();
    for (int axis = 0; axis < 2; ++axis) {
        float &at = offset[axis], &speed = m_velocity[axis];
        const float inside = std::clamp(at, travel.min[axis], travel.max[axis]);
        if (m_elastic && std::abs(at - inside) > kCloseEnough) {
            at = Math::SmoothDamp(at, inside, speed, kSpringSeconds, seconds);
            continue;
        }
        speed *= std::pow(kSpeedLeftAfterASecond, seconds);
        if (at != inside || std::abs(speed) < kRestingSpeed || !m_inertia || !ScrollsOn(axis))
            speed = 0;
        at = inside + speed * seconds;
        if (!m_elastic && (at < travel.min[axis] || at > travel.max[axis])) {
            at = std::clamp(at, travel.min[axis], travel.max[axis]);
            speed = 0;
        }
    }
    MoveTo(offset);
}

void Scrollbar::Describe(Fields& fields) {
    fields.Required("view", m_view);
}

float Scrollbar::Value() const {
    return Math::Clamp01(m_view->NormalizedPosition()[Axis()]);
}

void Scrollbar::SetValue(float value) {
    m_view->SetPositionOnAxis(Axis(), Math::Clamp01(value));
}
