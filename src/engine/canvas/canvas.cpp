/*
 * Fits an outermost screen canvas to the screen or to its camera's view, and draws canvases by
 * walking their objects. Mode, camera and reference size are read from the root, while order and
 * layer may be set on a nested canvas. Creation finds the outer canvas and fits the size before
 * the canvas is registered for drawing. During a walk, canvases, groups and clips alter the
 * inherited state in Affect, and elements then paint with that state.
 */
#include "engine/canvas/canvas.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/overlay_mask.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/rendering.h"

REGISTER_COMPONENT(Canvas, -29000);
REGISTER_COMPONENT(CanvasGroup, -20000);
REGISTER_COMPONENT(GraphicRaycaster, -20000);
REGISTER_COMPONENT(RectClip, -20000);

void Canvas::Describe(Fields& fields) {
    fields.Optional("mode", m_mode);
    fields.Optional("camera", m_camera);
    fields.Optional("planeDistance", m_planeDistance);
    fields.Optional("referenceSize", m_referenceSize);
    fields.Optional("order", m_order);
    fields.Optional("sortingLayer", m_sortingLayer);
    fields.Optional("alwaysOnTop", m_alwaysOnTop);
}

void Canvas::OnCreate() {
    CanvasElement::OnCreate();
    OnParentChanged();
    CanvasSystem::Get().Add(*this);
    Rendering::AddHost(*this, Owner());
}

void Canvas::OnDestroy() {
    Rendering::RemoveHost(*this);
    CanvasSystem::Get().Remove(*this);
}

void Canvas::OnParentChanged() {
    const auto parent = Owner().Parent();
    m_outer = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
    // The fitted size is nonzero only once this canvas has been fitted as a root. Clearing it in
    // the same step makes the reset happen once, and makes a later return to being a root set the
    // size again.
    if (m_outer && std::exchange(m_fittedSize, Vec2(0)) != Vec2(0)) {
        // It filled the screen by itself, and now fills the canvas that it has joined.
        Owner().SetLocalRotation({});
        Owner().SetLocalScale(1);
        Owner().SetLocalPosition(Vec3(0));
        Rectangle().SetAnchors(Vec2(0), Vec2(1));
        Rectangle().SetOffsets(Vec2(0), Vec2(0));
    }
    // No composed pose equals the zero matrix, so the next fit cannot take its early return and
    // must place the canvas under its new parent.
    m_fittedPose = Mat4(0);
    FitToScreen();
}

Ref<Canvas> Canvas::Outer() const {
    // m_outer is filled in during creation; until then the hierarchy is searched on each call.
    if (IsCreated())
        return m_outer;
    const auto parent = Owner().Parent();
    return parent ? parent->GetComponentInParent<Canvas>() : nullptr;
}

Canvas& Canvas::Root() const {
    const auto outer = Outer();
    return outer ? outer->Root() : const_cast<Canvas&>(*this);
}

bool Canvas::IsVisible() const {
    return IsActiveAndEnabled() && (!m_outer || m_outer->IsVisible());
}

void Canvas::SetCamera(const Ref<Camera>& camera) {
    Root().m_camera = camera;
    Root().FitToScreen();
}

void Canvas::SetPlaneDistance(float distance) {
    Root().m_planeDistance = distance;
    Root().FitToScreen();
}

int Canvas::SortingOrder() const {
    // A nested canvas without an order takes that of the canvas around it. One with an order does
    // not add its outer canvas's order, but still rises with the root's lift: order 5 inside a
    // root of order 100 and lift 10 gives 15.
    if (!IsRoot() && !m_order)
        return Outer()->SortingOrder();
    return m_order.value_or(0) + Root().m_lift;
}

SortingLayer Canvas::GetSortingLayer() const {
    if (m_sortingLayer)
        return *m_sortingLayer;
    if (!IsRoot())
        return Outer()->GetSortingLayer();
    return m_mode == CanvasMode::World ? SortingLayer::Default : SortingLayer::Ui;
}

float Canvas::ScaleFactor() const {
    const Vec2 reference = ReferenceSize();
    if (reference.x <= 0 || reference.y <= 0)
        return 1;
    // The smaller ratio lets the whole reference size fit. For 1125 by 2436 on a screen of 2250 by
    // 2436 the ratios are 2 and 1, so the factor is 1 and the canvas becomes 2250 units wide. The
    // lower bound of one pixel keeps the factor above zero, as FitToScreen divides by it.
    const Vec2 ratios = glm::max(Vec2(Screen::Size()), 1.0f) / reference;
    return std::min(ratios.x, ratios.y);
}

Ref<Camera> Canvas::ViewingCamera() const {
    if (IsOverlay())
        return nullptr;
    return GetCamera() ? GetCamera() : Camera::Main();
}

void Canvas::FitToScreen() {
    if (m_mode == CanvasMode::World || !IsCreated() || !IsRoot())
        return;
    const Vec2 screen = glm::max(Vec2(Screen::Size()), 1.0f);
    const Vec2 size = screen / ScaleFactor();
    if (std::exchange(m_fittedSize, size) != size) {
        Rectangle().SetPivot(Vec2(0.5f));
        Rectangle().SetSize(size);
    }

    Vec3 position(screen / 2.0f, 0);
    Quat rotation;
    float scale = ScaleFactor();
    // World mode has returned above, so a canvas that is not an overlay has a live camera here.
    if (!IsOverlay()) {
        rotation = m_camera->Owner().Rotation();
        position = m_camera->Position() + rotation * Vec3(0, 0, m_planeDistance);
        // Spreads the canvas's height over the height that the camera sees at that distance: 2436
        // units in a view 24.36 high give a scale of 0.01.
        scale = m_camera->ViewHeightAt(m_planeDistance) / size.y;
    }
    // Left alone while nothing changes, so that the objects below keep their world transforms.
    const auto parent = Owner().Parent();
    const Mat4 pose = Math::Compose(position, rotation, Vec3(scale));
    // An unchanged pose is not enough to stop here: the object must also lie within one canvas
    // unit of it, so a canvas that was moved further is put back.
    if (std::exchange(m_fittedPose, pose) == pose && glm::distance(Position(), position) < scale)
        return;
    // The parent's scale is divided out so that the world scale comes to `scale`: 0.5 under a
    // parent of 2 is stored as 0.25. The lower bound avoids a division by zero under a flattened
    // parent.
    Owner().SetLocalScale(scale / (parent ? glm::max(parent->WorldScale(), 1e-6f) : Vec3(1)));
    Owner().SetPositionAndRotation(position, rotation);
}

Vec2 Canvas::WorldToScreen(Vec3 point) const {
    const auto camera = ViewingCamera();
    return camera ? camera->WorldToScreenPoint(point) : point;
}

Vec3 Canvas::ScreenToWorld(Vec2 pixel) const {
    const auto camera = ViewingCamera();
    if (!camera)
        return {pixel, 0};
    const Ray ray = camera->ScreenPointToRay(pixel);
    const Object& plane = Root().Owner();
    // Distance along the ray to the root's plane. It is negative when the plane lies behind, and
    // infinite or NaN when the ray runs parallel to it; these fail the test below, which then
    // gives a point far along the ray.
    const float distance =
        glm::dot(plane.Position() - ray.origin, plane.Forward()) / glm::dot(ray.direction, plane.Forward());
    constexpr float kHorizon = 1e6f;
    return ray.At(distance >= 0 && distance < kHorizon ? distance : kHorizon);
}

void Canvas::Affect(CanvasState& state) const {
    if (const auto raycaster = GetComponent<GraphicRaycaster>(); raycaster && !raycaster->IsEnabled())
        state.blocksTouches = false;
    if (IsRoot() && Mode() == CanvasMode::World)
        state.picturesBlockTouches = false;
}

DrawHost::Placement Canvas::HostPlacement() const {
    // A nested canvas without its own order is no separate host, since it keeps its place within
    // the canvas around it.
    if (!IsVisible() || !SortsByItself() || (IsOverlay() && !Canvases::overlayMask.Contains(Owner().Layer())))
        return {.visible = false};
    // Only camera mode names a camera here; a world canvas passes null even if it has one.
    const Camera* only = Mode() == CanvasMode::Camera ? GetCamera().Get() : nullptr;
    return {true, IsOverlay(), only, GetSortingLayer(), SortingOrder()};
}

void Canvas::DrawHosted(DrawContext& context) {
    const Canvas& root = Root();
    // The root's fields decide this even when a nested canvas is being drawn. The root's matrix is
    // passed below for a like reason: the walk's state is in the root's space.
    const bool amongObjects = root.m_mode == CanvasMode::World && !root.m_alwaysOnTop;
    CanvasPainter& painter = CanvasSystem::Get().Painter();
    painter.Begin(context, root.Owner().WorldMatrix(),
                  amongObjects ? CanvasPainter::Depth::Test : CanvasPainter::Depth::Ignore);
    CanvasWalk::Visit(*this, CanvasWalk::For::Picture, [&painter](Component& component, const CanvasState& state) {
        if (const auto* element = dynamic_cast<const CanvasElement*>(&component))
            element->Paint(painter, state);
        else if (auto* renderer = dynamic_cast<Renderer*>(&component); renderer && !renderer->IsBlank())
            painter.PaintRenderer(*renderer, state);
    });
    painter.End();
}

void CanvasGroup::Describe(Fields& fields) {
    fields.Optional("alpha", m_alpha);
    fields.Optional("interactable", m_interactable);
    fields.Optional("blocksTouches", m_blocksTouches);
    fields.Operation("SetAlpha", this, &CanvasGroup::SetAlpha);
    fields.Operation("SetInteractable", this, &CanvasGroup::SetInteractable);
}

void CanvasGroup::Affect(CanvasState& state) const {
    // Nested groups combine: alpha 0.5 inside 0.5 gives 0.25, and a group cannot turn back on what
    // one above it has turned off.
    state.alpha *= m_alpha;
    state.interactable = state.interactable && m_interactable;
    state.blocksTouches = state.blocksTouches && m_blocksTouches;
}

void RectClip::Describe(Fields& fields) {
    fields.Optional("padding", m_padding);
}

void RectClip::Affect(CanvasState& state) const {
    // A nested clip can only narrow the inherited one. If they do not meet, as with 0 to 10 inside
    // 20 to 30, the result runs from 20 to 10, and IsClippedAway then hides everything. A rotated
    // clip cuts at its upright bounds.
    const Rect own = state.BoundsOf(m_padding.Shrink(Rectangle().LocalRect()));
    state.clip = state.clip ? Rect{glm::max(own.min, state.clip->min), glm::min(own.max, state.clip->max)} : own;
}
