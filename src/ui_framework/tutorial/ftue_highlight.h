#pragma once

#include "core/util/easing.h"
#include "engine/canvas/insets.h"
#include "engine/scene/component.h"

class CanvasGroup;
class Image;
class RectTransform;
class Text;

inline namespace QuillLib {

/// Darkens the screen but for one rectangle, frames that and explains it. Reached through
/// `Shortcuts::Get<FTUEHighlight>()`.
class FTUEHighlight : public Component {
public:
    /// The pixels that a rectangle covers, through whatever camera its canvas has.
    static Rect RectTransformToScreenSpace(const RectTransform& rectTransform);

    /// `rect` is in pixels and `padding` in canvas units; `text` is shown as it is. While the highlight is up, it
    /// glides to the new place.
    void ShowAt(const Rect& rect, const Insets& padding, bool canClick, const std::string& text,
                bool enableBlueArrow = false);
    /// On something that may move, or come to lie elsewhere as the window changes its size. The highlight stays with
    /// it, and ends when its view goes.
    void ShowOn(RectTransform& target, const Insets& padding, bool canClick, const std::string& text,
                bool enableBlueArrow = false);
    void Hide(bool destroyOnEnd = false);

    /// Until it has faded out.
    bool IsVisible() const { return m_visible; }
    /// In canvas units from the bottom left.
    const Rect& CurrentRect() const { return m_currentRect; }

private:
    enum class Fade { None, In, Out };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    Rect HoleOver(const Rect& pixels) const;
    bool IsTargetInSight() const;
    void PointArrows() const;
    /// The end is `m_hole`, which can move meanwhile.
    Routine GlideToHole(Rect from, EasingType easing, Fade fade);
    Routine Animate(Rect from, Rect to, EasingType easing, Fade fade);
    Routine Unspawn(bool destroyOnEnd);
    void UpdateLayout(const Rect& hole);
    void KeepFrameOnScreen();
    void KeepTextOnScreen();
    void FitBackingToText();
    RectTransform& Overlay() const;

    Ref<CanvasGroup> m_canvasGroup;
    // These five are anchored and pivoted at the bottom left.
    Ref<RectTransform> m_leftRect;
    Ref<RectTransform> m_rightRect;
    Ref<RectTransform> m_topRect;
    Ref<RectTransform> m_bottomRect;
    Ref<RectTransform> m_highlight;
    Ref<Image> m_highlightImage;
    Ref<Text> m_text;
    Ref<Object> m_yellowArrow;
    Ref<Object> m_blueArrow;
    Ref<Object> m_arrows;             ///< Their parent, which covers the hole.
    Ref<RectTransform> m_frame;       ///< Inside the hole, from its bottom left, and never off the screen.
    Ref<RectTransform> m_textBacking; ///< Anchored and pivoted as the text is.

    bool m_visible = false;
    bool m_isLeaving = false;
    Ref<RectTransform> m_target;
    Insets m_padding;
    Rect m_hole; ///< Where it is meant to be, in the units of `m_currentRect`.
    Rect m_currentRect;
    Vec2 m_textHome{0};
    RoutineHandle m_currentAnimation;
};

} // namespace QuillLib
