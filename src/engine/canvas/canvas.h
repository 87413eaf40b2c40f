#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/insets.h"
#include "engine/render/draw_host.h"

class Camera;

enum class CanvasMode {
    Overlay, ///< Over everything; a unit of the world is a pixel of the screen.
    Camera,  ///< Fills its camera's picture at the plane distance. An overlay while it has no camera.
    World,   ///< An object among others, with its authored size and transform.
};

/// Draws the images, texts, models and particles below it in hierarchy order, and lets fingers reach them. Disabling it
/// hides them and leaves their objects running. Inside another canvas it takes that one's mode, camera and scale, and
/// its place in that one's order unless it has an order of its own.
class Canvas final : public CanvasElement, public DrawHost {
public:
    static constexpr Vec2 kReferenceSize{1125, 2436};

    /// The outermost canvas around this one, or itself.
    Canvas& Root() const;
    bool IsRoot() const { return !Outer(); }
    /// Whether this canvas and all around it are enabled and active.
    bool IsVisible() const;

    CanvasMode Mode() const { return Root().m_mode; }
    /// The root's. A world canvas without one is touched through the main camera.
    Ref<Camera> GetCamera() const { return Root().m_camera; }
    void SetCamera(const Ref<Camera>& camera);
    void SetPlaneDistance(float distance);

    int SortingOrder() const;
    void SetSortingOrder(int order) { m_order = order; }
    /// Lifts a root canvas, with all canvases inside it, by that many places of the order.
    void SetLift(int places) { m_lift = places; }
    SortingLayer GetSortingLayer() const;

    /// A screen canvas is as small as it can be while it has the screen's shape and holds this size. With zero, its
    /// units are pixels.
    Vec2 ReferenceSize() const { return Root().m_referenceSize; }
    /// Pixels to a unit of a screen canvas.
    float ScaleFactor() const;

    Vec2 WorldToScreen(Vec3 point) const;
    /// The point of the canvas's plane that lies under a pixel.
    Vec3 ScreenToWorld(Vec2 pixel) const;

    // What the canvas system stands on.
    bool SortsByItself() const { return IsRoot() || m_order; }
    bool IsOverlay() const { return Mode() == CanvasMode::Overlay || (Mode() == CanvasMode::Camera && !GetCamera()); }
    /// Null for an overlay.
    Ref<Camera> ViewingCamera() const;
    /// Gives a root screen canvas the size and the place that the screen and its camera now ask for.
    void FitToScreen();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { Root().FitToScreen(); }
    void OnDestroy() override;
    void OnParentChanged() override;
    void Affect(CanvasState& state) const override;
    /// The nearest canvas around this one.
    Ref<Canvas> Outer() const;
    Placement HostPlacement() const override;
    void DrawHosted(DrawContext& context) override;

    CanvasMode m_mode = CanvasMode::Overlay;
    Ref<Camera> m_camera;
    float m_planeDistance = 10;
    Vec2 m_referenceSize = kReferenceSize;
    std::optional<int> m_order;
    int m_lift = 0;
    std::optional<SortingLayer> m_sortingLayer;
    bool m_alwaysOnTop = false; ///< A world canvas that nothing in the world hides.

    Ref<Canvas> m_outer;
    Vec2 m_fittedSize{0};
    Mat4 m_fittedPose{0};
};

/// Fades the objects at and below it, and says whether they answer or even stop fingers.
class CanvasGroup final : public CanvasElement {
public:
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = Math::Clamp01(alpha); }
    void SetInteractable(bool interactable) { m_interactable = interactable; }
    void SetBlocksTouches(bool blocks) { m_blocksTouches = blocks; }

private:
    void Describe(Fields& fields) override;
    void Affect(CanvasState& state) const override;

    float m_alpha = 1;
    bool m_interactable = true;
    bool m_blocksTouches = true;
};

/// The switch for a canvas's touches: while it is disabled, fingers pass through. A canvas needs none to take touches.
class GraphicRaycaster final : public CanvasElement {};

/// Cuts off drawing and touches at its rectangle, for its own object and all below, models and particles included.
class RectClip final : public CanvasElement {
private:
    void Describe(Fields& fields) override;
    void Affect(CanvasState& state) const override;

    Insets m_padding;
};
