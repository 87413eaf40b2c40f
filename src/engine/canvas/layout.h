#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/insets.h"

class Canvas;

/// Something with a natural size: a text or a layout.
class Measurable {
public:
    /// The size of its content when it is given that width; a width of zero sets no limit.
    virtual Vec2 ContentSize(float width) const = 0;

protected:
    ~Measurable() = default;
};

/// Layouts are brought up to date once a frame, after the late hooks, and only where something has changed.
namespace Layouts {

/// Lays out the object and all below it now, and the layouts around it too.
void RebuildNow(Object& object);
/// The size that the object wants has changed.
void Invalidate(Object& object);
/// The object's rectangle has changed.
void NoteResized(const Object& object);

} // namespace Layouts

/// A component that sets rectangles: its own or its children's.
class LayoutDriver : public CanvasElement {
public:
    void MarkStale() { m_stale = true; }
    /// Notices what no hook tells: children that changed places or were scaled.
    void WatchChildren();
    /// Returns whether there was anything to do.
    bool RebuildIfStale();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    virtual void Rebuild() = 0;
    virtual bool HonoursScale() const { return false; }

    Ref<Canvas> m_canvas;
    std::size_t m_childrenDigest = 0;
    bool m_stale = true;
};

/// Overrides how the layout of its parent treats an object.
class LayoutElement final : public Component {
public:
    bool IgnoreLayout() const { return m_ignore; }
    void SetIgnoreLayout(bool ignore);
    Vec2 MinSize() const { return m_minSize; }
    void SetMinSize(Vec2 size);
    /// Its share of the room that is left along a row or column.
    float Flex() const { return m_flex; }

private:
    void Describe(Fields& fields) override;

    bool m_ignore = false;
    Vec2 m_minSize{0};
    float m_flex = 0;
};

/// Sizes its object to the text or layout on it. Shorthand: `"fit": "Width"`, `"Height"` or `"Both"`.
class SizeFitter final : public LayoutDriver {
public:
    enum class Axes { Width, Height, Both };

    bool Fits(int axis) const { return IsEnabled() && (m_axes == Axes::Both || static_cast<int>(m_axes) == axis); }
    /// What it adds to the content's size.
    Vec2 Padding() const { return m_padding.Total(); }

private:
    void Describe(Fields& fields) override;
    void Rebuild() override;

    Axes m_axes = Axes::Both;
    Insets m_padding;
};
