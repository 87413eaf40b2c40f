#include "screens/inventory/unlock_note.h"

#include "core/time/behaviour_ext.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/views/ui_view.h"

namespace {

constexpr float kPointerOffset = 24; ///< The note's pointer is this far right of its middle.
constexpr float kWidthWithMargin = 1.1f;
constexpr float kFadeSeconds = 0.3f;
constexpr float kShownSeconds = 3;

Tween Fade(const Ref<CanvasGroup>& group, float alpha) {
    return Tween::Property(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, alpha, kFadeSeconds).Unscaled();
}

} // namespace

void UnlockNote::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
    fields.Required("m_textRect", m_textRect);
}

void UnlockNote::OnCreate() {
    m_canvasGroup = GetComponent<CanvasGroup>();
    m_canvasGroup->SetAlpha(0);
}

void UnlockNote::ShowAt(Vec3 worldPos) {
    const Vec2 pixel = GetUIView()->GetCanvas().WorldToScreen(worldPos);
    const Vec2 point = RectTransform::Of(*Owner().Parent()).ScreenToLocal(pixel);
    Owner().SetLocalPosition({point.x - kPointerOffset, point.y, 0});
    KeepTextInView();

    if (std::exchange(m_isVisible, true))
        return;
    Fade(m_canvasGroup, 1).From(0);
    BehaviourExt::InvokeAfterRealtime(this, kShownSeconds, [this] { Hide(); });
}

void UnlockNote::Hide() {
    Fade(m_canvasGroup, 0).Link(this).OnComplete([this] { m_isVisible = false; });
}

void UnlockNote::KeepTextInView() {
    const RectTransform& note = RectTransform::Of(Owner());
    const Rect view = GetUIView()->GetRectTransform().LocalRect();
    const float reach = note.Width() * kWidthWithMargin / 2;
    const float pastRight = note.AnchoredPosition().x + reach - view.max.x;
    const float pastLeft = view.min.x - (note.AnchoredPosition().x - reach);

    Vec3 position = m_textRect->Owner().LocalPosition();
    position.x = pastRight > 0 ? -pastRight : std::max(pastLeft, 0.f);
    m_textRect->Owner().SetLocalPosition(position);
}
