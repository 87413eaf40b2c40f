#include "screens/common/rails.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(RailCover);
REGISTER_COMPONENT(OverFloor);
REGISTER_COMPONENT(RailPlace);
REGISTER_COMPONENT(FloorSign);

namespace {

constexpr float kOverhang = 60; ///< Canvas units that a label, a badge or a close button stands out by.
constexpr float kFadeSeconds = 0.12f;

constexpr float kFaintSign = 0.2f;

std::vector<Ref<RailCover>> covers;
std::vector<Ref<OverFloor>> overFloor;

} // namespace

void RailCover::OnCreate() {
    m_view = GetComponentInParent<UIView>();
}

void RailCover::OnEnable() {
    covers.emplace_back(this);
}

void RailCover::OnDisable() {
    std::erase_if(covers, [this](const Ref<RailCover>& cover) { return !cover || cover.Get() == this; });
}

bool RailCover::AnyReaches(Object& target) {
    const auto isShowing = [](const Ref<RailCover>& cover) {
        return cover && cover->m_view && cover->m_view->IsVisible();
    };
    // Every button asks in every frame, and most of the time there is nothing.
    if (std::ranges::none_of(covers, isShowing))
        return false;
    const Rect pixels = RectTransform::Of(target).ScreenRect();
    const float margin = kOverhang * target.GetComponentInParent<Canvas>()->ScaleFactor();
    const Ref<UIView> ownView = target.GetComponentInParent<UIView>();
    return std::ranges::any_of(covers, [&](const Ref<RailCover>& cover) {
        if (!isShowing(cover) || cover->m_view == ownView)
            return false;
        const Rect panel = RectTransform::Of(cover->Owner()).ScreenRect();
        const Vec2 gap = glm::max(panel.min - pixels.max, pixels.min - panel.max);
        return std::max(gap.x, gap.y) < margin;
    });
}

void OverFloor::OnCreate() {
    m_view = GetComponentInParent<UIView>();
}

void OverFloor::OnEnable() {
    overFloor.emplace_back(this);
}

void OverFloor::OnDisable() {
    std::erase_if(overFloor, [this](const Ref<OverFloor>& each) { return !each || each.Get() == this; });
}

bool OverFloor::IsSeen() const {
    return m_view && m_view->IsVisible();
}

bool OverFloor::AnyLiesOn(const Rect& pixels) {
    return std::ranges::any_of(overFloor, [&](const Ref<OverFloor>& each) {
        if (!each || !each->IsSeen())
            return false;
        const Rect cover = RectTransform::Of(each->Owner()).ScreenRect();
        const Vec2 gap = glm::max(cover.min - pixels.max, pixels.min - cover.max);
        return std::max(gap.x, gap.y) < 0;
    });
}

void RailPlace::OnCreate() {
    OverFloor::OnCreate();
    m_group = GetComponent<CanvasGroup>();
}

bool RailPlace::IsSeen() const {
    return OverFloor::IsSeen() && m_group->Alpha() >= 0.5f;
}

void RailPlace::OnUpdate() {
    const bool isCovered = RailCover::AnyReaches(Owner());
    m_group->SetBlocksTouches(!isCovered);
    m_group->SetAlpha(Math::MoveTowards(m_group->Alpha(), isCovered ? 0.f : 1.f, Time::UnscaledDelta() / kFadeSeconds));
}

void FloorSign::Describe(Fields& fields) {
    fields.Optional("m_rim", m_rim);
}

void FloorSign::OnCreate() {
    m_group = GetComponent<CanvasGroup>();
}

void FloorSign::OnUpdate() {
    Rect pixels = RectTransform::Of(Owner()).ScreenRect();
    const Vec2 rim = (pixels.max - pixels.min) * m_rim;
    pixels = {pixels.min + rim, pixels.max - rim};
    m_group->SetAlpha(Math::MoveTowards(m_group->Alpha(), OverFloor::AnyLiesOn(pixels) ? kFaintSign : 1.f,
                                        Time::UnscaledDelta() / kFadeSeconds));
}
