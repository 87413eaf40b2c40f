/*
 * Lays four dark bars around a rectangular hole, with a frame, an arrow and a text that are kept
 * on the screen. ShowAt turns pixels into a hole in canvas units and starts a routine that moves
 * the layout there; ShowOn also remembers a target, which OnLateUpdate follows from frame to
 * frame. The wanted place is m_hole and the drawn one is m_currentRect, and the two differ while
 * an animation runs. One animation runs at a time, and each new one stops the last. The claim on
 * the lobby floor is held from ShowAt until Unspawn has finished.
 */
#include "ui_framework/tutorial/ftue_highlight.h"

#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(FTUEHighlight);

namespace {

// One animation takes a third of a second.
constexpr float kAnimationsPerSecond = 3;
/// How far outside the hole the frame appears and vanishes, as a share of the longer side.
constexpr float kGrowth = 0.03f;
constexpr float kMaxTextWidth = 900;
constexpr float kTextClearance = 1.1f;
constexpr float kArrowRoom = 260; ///< What an arrow needs over the hole; with less it points from below.
constexpr float kFrameInset = 22; ///< From the edge of the hole.
constexpr Vec2 kBackingPadding{48, 40};
constexpr float kBackingMargin = 12; ///< To the edge of the screen.

// An area of 1920 by 1080 moves each edge out by 0.03 * 1920 = 57.6.
Rect Grown(const Rect& rect, Vec2 area) {
    const float by = kGrowth * std::max(area.x, area.y);
    return {rect.min - by, rect.max + by};
}

// A size below zero becomes zero: with a hole that begins at x = -20, the left bar would otherwise
// be -20 wide.
void Place(RectTransform& target, Vec2 min, Vec2 max) {
    target.SetAnchoredPosition(min);
    target.SetSize(glm::max(max - min, 0.0f));
}

} // namespace

void FTUEHighlight::Describe(Fields& fields) {
    fields.Required("m_canvasGroup", m_canvasGroup);
    fields.Required("m_leftRect", m_leftRect);
    fields.Required("m_rightRect", m_rightRect);
    fields.Required("m_topRect", m_topRect);
    fields.Required("m_bottomRect", m_bottomRect);
    fields.Required("m_highlight", m_highlight);
    fields.Required("m_highlightImage", m_highlightImage);
    fields.Required("m_text", m_text);
    fields.Required("m_yellowArrow", m_yellowArrow);
    fields.Required("m_blueArrow", m_blueArrow);
    fields.Optional("m_arrows", m_arrows);
    fields.Required("m_frame", m_frame);
    fields.Required("m_textBacking", m_textBacking);
}

void FTUEHighlight::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    // Kept as the fixed starting point for KeepTextOnScreen, which moves the text sideways.
    m_textHome = RectTransform::Of(m_text->Owner()).AnchoredPosition();
}

Rect FTUEHighlight::RectTransformToScreenSpace(const RectTransform& rectTransform) {
    return rectTransform.ScreenRect();
}

void FTUEHighlight::ShowAt(const Rect& rect, const Insets& padding, bool canClick, const std::string& text,
                           bool enableBlueArrow) {
    // The image lies over the hole, so it decides whether touches reach what is below.
    m_highlightImage->SetBlocksTouches(!canClick);
    m_blueArrow->SetActive(enableBlueArrow);
    m_yellowArrow->SetActive(!enableBlueArrow);
    m_text->SetText(text);

    // A plain rectangle is not followed, so the target of an earlier ShowOn is dropped.
    m_target = nullptr;
    // HoleOver reads the padding, so it has to be set first.
    m_padding = padding;
    m_hole = HoleOver(rect);
    PointArrows();
    // Must be read before the flags change. A highlight that is already leaving does not glide but
    // appears afresh.
    const bool glides = m_visible && !m_isLeaving;
    m_visible = true;
    m_isLeaving = false;
    LobbyFloor::Take(this, LobbyFloor::Claim::Cover);
    m_canvasGroup->SetBlocksTouches(true);
    // This also cuts off an Unspawn under way, which would otherwise hide the new highlight and
    // release the floor at its end.
    m_currentAnimation.Stop();
    // A fade-in that is cut short would otherwise stay half transparent.
    if (glides)
        m_canvasGroup->SetAlpha(1);
    m_currentAnimation =
        StartRoutine(glides ? GlideToHole(m_currentRect, EasingType::QUAD_INOUT, Fade::None)
                            : GlideToHole(Grown(m_hole, Overlay().Size()), EasingType::QUAD_IN, Fade::In));
}

void FTUEHighlight::ShowOn(RectTransform& target, const Insets& padding, bool canClick, const std::string& text,
                           bool enableBlueArrow) {
    ShowAt(RectTransformToScreenSpace(target), padding, canClick, text, enableBlueArrow);
    // Set after ShowAt, which clears it.
    m_target = target;
}

Rect FTUEHighlight::HoleOver(const Rect& pixels) const {
    // On an overlay 1000 units wide over 2000 pixels, a left edge at pixel 400 comes to 200, and a
    // padding of 10 moves it to 190.
    const Vec2 unitsPerPixel = Overlay().Size() / Vec2(Screen::Size());
    return {pixels.min * unitsPerPixel - Vec2(m_padding.left, m_padding.bottom),
            pixels.max * unitsPerPixel + Vec2(m_padding.right, m_padding.top)};
}

void FTUEHighlight::PointArrows() const {
    // With an overlay 1080 high and a hole that ends at 900, 900 + 260 is too much, so the parent
    // turns both arrows by 180 degrees.
    if (m_arrows)
        m_arrows->SetLocalEulerAngles({0, 0, m_hole.max.y + kArrowRoom > Overlay().Size().y ? 180 : 0});
}

bool FTUEHighlight::IsTargetInSight() const {
    if (!m_target || !m_target->Owner().IsActive())
        return false;
    const Ref<UIView> view = m_target->GetComponentInParent<UIView>();
    // A target outside any view counts as in sight for as long as it is active.
    return !view || (view->IsVisible() && !view->IsHiding());
}

void FTUEHighlight::OnLateUpdate() {
    // The identity tells a target that was never set from one that has been destroyed: the first
    // is left alone, the second goes on to Hide.
    if (!m_visible || m_isLeaving || !m_target.Identity().IsSet())
        return;
    if (!IsTargetInSight())
        return Hide();
    const Rect hole = HoleOver(RectTransformToScreenSpace(*m_target));
    if (hole == m_hole)
        return;
    m_hole = hole;
    PointArrows();
    // A running glide reads m_hole in each frame and gets there by itself; a layout from here
    // would make it jump.
    if (!m_currentAnimation)
        UpdateLayout(m_hole);
}

void FTUEHighlight::Hide(bool destroyOnEnd) {
    // A second call would start the fade again. One that asks for destruction has to go through,
    // as the routine under way may not do it.
    if (m_isLeaving && !destroyOnEnd)
        return;
    m_currentAnimation.Stop();
    m_currentAnimation = StartRoutine(Unspawn(destroyOnEnd));
}

Routine FTUEHighlight::Unspawn(bool destroyOnEnd) {
    // A highlight that is not up skips the fade, but can still be destroyed.
    if (m_visible) {
        m_isLeaving = true;
        co_await Animate(m_currentRect, Grown(m_currentRect, Screen::Size()), EasingType::QUAD_IN, Fade::Out);
    }
    m_canvasGroup->SetBlocksTouches(false);
    m_visible = m_isLeaving = false;
    LobbyFloor::Release(this);
    // Comes last, since the routine belongs to the object that it destroys.
    if (destroyOnEnd)
        Owner().Destroy();
}

Routine FTUEHighlight::GlideToHole(Rect from, EasingType easing, Fade fade) {
    for (float t = 0; t < 1; co_await NextFrame()) {
        // At 60 frames a second t grows by 0.05, so the glide takes 20 steps. The limit of 1 makes
        // it end on the hole and not beyond.
        t = std::min(t + Time::UnscaledDelta() * kAnimationsPerSecond, 1.0f);
        const float eased = Easing::Ease(easing, t);
        if (fade == Fade::In)
            m_canvasGroup->SetAlpha(eased);
        UpdateLayout({glm::mix(from.min, m_hole.min, eased), glm::mix(from.max, m_hole.max, eased)});
    }
}

// Both ends are fixed here, unlike in GlideToHole, so a highlight that leaves no longer follows
// its target.
Routine FTUEHighlight::Animate(Rect from, Rect to, EasingType easing, Fade fade) {
    for (float t = 0; t < 1; co_await NextFrame()) {
        t += Time::UnscaledDelta() * kAnimationsPerSecond;
        const float eased = Easing::Ease(easing, t);
        if (fade != Fade::None)
            m_canvasGroup->SetAlpha(fade == Fade::In ? eased : 1 - eased);
        UpdateLayout({glm::mix(from.min, to.min, eased), glm::mix(from.max, to.max, eased)});
    }
}

void FTUEHighlight::UpdateLayout(const Rect& hole) {
    const Vec2 size = Overlay().Size();
    Place(*m_highlight, hole.min, hole.max);
    // The side bars take the full height and the other two fill only the width between them, so no
    // spot is covered twice. On 1000 by 600 with a hole from (300, 200) to (500, 400), the left
    // bar is 300 by 600 and the bottom one 200 by 200.
    Place(*m_leftRect, {0, 0}, {hole.min.x, size.y});
    Place(*m_rightRect, {hole.max.x, 0}, size);
    Place(*m_bottomRect, {hole.min.x, 0}, {hole.max.x, hole.min.y});
    Place(*m_topRect, {hole.min.x, hole.max.y}, {hole.max.x, size.y});
    // The frame is worked out from this, and the backing from the final place of the text, so the
    // order of these steps matters.
    m_currentRect = hole;
    KeepFrameOnScreen();
    KeepTextOnScreen();
    FitBackingToText();
}

void FTUEHighlight::KeepFrameOnScreen() {
    // A hole from x = -50 to 200 gives max(-28, 0) = 0 and 178. Measured from the hole's own
    // corner, the frame then runs from 50 to 228.
    const Vec2 min = glm::max(m_currentRect.min + kFrameInset, 0.0f);
    const Vec2 max = glm::min(m_currentRect.max - kFrameInset, Overlay().Size());
    Place(*m_frame, min - m_currentRect.min, max - m_currentRect.min);
}

void FTUEHighlight::KeepTextOnScreen() {
    RectTransform& text = RectTransform::Of(m_text->Owner());
    const float clearHalf = text.Width() * kTextClearance / 2;
    text.SetWidth(std::min(m_text->PreferredWidth(), kMaxTextWidth));
    // The backing and its margin count too: a text 600 wide needs at least 300 + 48 + 12 = 360 on
    // each side.
    const float half = std::max(clearHalf, text.Width() / 2 + kBackingPadding.x + kBackingMargin);
    // Back to the home position before measuring, or the shifts of successive frames would add up.
    text.SetAnchoredPosition(m_textHome);

    const Rect area = Overlay().LocalRect();
    const float x = Overlay().Owner().InverseTransformPoint(text.Position()).x;
    // In an area from -500 to 500, a text at x = 300 with a half of 360 reaches 660 and moves by
    // -160. The right edge is tested first and wins if both sides stick out.
    const float shift = x + half > area.max.x ? area.max.x - (x + half) : std::max(area.min.x - (x - half), 0.0f);
    text.SetAnchoredPosition(m_textHome + Vec2(shift, 0));
}

void FTUEHighlight::FitBackingToText() {
    m_textBacking->Owner().SetActive(!m_text->GetText().empty());
    // Read after the width is set: a layout of 600 by 80 gives a backing of 696 by 160.
    m_textBacking->SetSize(m_text->Layout().size + 2.0f * kBackingPadding);
    m_textBacking->SetAnchoredPosition(m_text->Rectangle().AnchoredPosition() - Vec2(0, kBackingPadding.y));
}

RectTransform& FTUEHighlight::Overlay() const {
    return RectTransform::Of(m_canvasGroup->Owner());
}
