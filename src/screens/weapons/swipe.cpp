#include "screens/weapons/swipe.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/platform/screen.h"
#include "screens/weapons/weapon_card.h"
#include "screens/weapons/weapon_upgrade_carousel.h"

// Both come after the carousel, whose cards they measure and count.
REGISTER_COMPONENT(Swipe, 10);
REGISTER_COMPONENT(DotCarousel, 10);

namespace {

constexpr float kSnapRate = 4; ///< Of the remaining way, a second.
constexpr float kArrivedWithin = 0.05f;
constexpr float kStepPerFrame = 0.1f;
constexpr float kFaintDot = 0.35f;
constexpr float kReferenceLeftInset = 200;
constexpr float kReferenceRightInset = 155;

void StepScale(Object& object, float target) {
    object.SetLocalScale(Math::Lerp(object.LocalScale().x, target, kStepPerFrame));
}

} // namespace

float SnapPositions::At(int index) const {
    return count > 1 ? static_cast<float>(index) / static_cast<float>(count - 1) : 0;
}

std::optional<int> SnapPositions::Nearest(float value) const {
    const float place = value * static_cast<float>(count - 1);
    const int index = Math::RoundToInt(place);
    if (index < 0 || index >= count || std::abs(place - static_cast<float>(index)) >= 0.5f)
        return std::nullopt;
    return index;
}

void Swipe::Describe(Fields& fields) {
    fields.Required("scrollbarObject", scrollbarObject);
    fields.Required("layoutGroup", layoutGroup);
    fields.Optional("scrollableObjectMaxScale", scrollableObjectMaxScale);
    fields.Optional("scrollableObjectMinScale", scrollableObjectMinScale);
    fields.Operation("SwapRight", this, &Swipe::SwapRight);
    fields.Operation("SwapLeft", this, &Swipe::SwapLeft);
}

float Swipe::GetLeftFactor(float percent) {
    return std::abs(percent) * 0.0075f * (percent / 100 / 1.2f) + 2.55f;
}

float Swipe::GetRightFactor(float percent) {
    return std::abs(percent) * 0.025f * (percent / 100 / 1.4f) + 3;
}

Swipe::SideInsets Swipe::InsetsFor(Vec2 screenSize) {
    const float referenceHeight = screenSize.x / Canvas::kReferenceSize.x * Canvas::kReferenceSize.y;
    const float percentWider = (referenceHeight - screenSize.y) / screenSize.y * 100;
    const float percent = std::abs(percentWider);
    return {Math::RoundToInt((percentWider * GetLeftFactor(percent) / 100 + 1) * kReferenceLeftInset),
            Math::RoundToInt((percentWider * GetRightFactor(percent) / 100 + 1) * kReferenceRightInset)};
}

void Swipe::OnEnable() {
    scrollbar = scrollbarObject->GetComponent<Scrollbar>();
    FitToScreen();
}

void Swipe::FitToScreen() {
    const SideInsets insets = InsetsFor(Screen::Size());
    const auto left = static_cast<float>(insets.left);
    const auto right = static_cast<float>(insets.right);
    layoutGroup->SetPadding({left, 0, right, 0});
    if (Owner().ChildCount() == 0)
        return;
    // A window of one card and the two insets centres every card exactly. It does not clip, so the neighbours show.
    RectTransform& window = RectTransform::Of(GetComponentInParent<ScrollView>()->Owner());
    window.SetWidth(left + RectTransform::Of(*Owner().Child(0)).Width() + right);
    window.SetAnchoredPosition({(right - left) / 2, window.AnchoredPosition().y});
}

void Swipe::SwapToChildIndex(const Object& child) {
    currentChildPosition = child.SiblingIndex();
    scroll_pos = Positions().At(currentChildPosition);
    isAutoScrolling = true;
    m_hasTarget = true;
}

void Swipe::SwapTo(int index) {
    if (index >= 0 && index < Owner().ChildCount())
        SwapToChildIndex(*Owner().Child(index));
}

void Swipe::OnUpdate() {
    if (!m_hasTarget || Owner().ChildCount() == 0)
        return;
    // Not just any finger: the one that walked the player here is usually still down.
    if (GetComponentInParent<ScrollView>()->IsDragging() && !isAutoScrolling)
        scroll_pos = scrollbar->Value();
    else
        Snap();
    ScaleCards();
}

void Swipe::Snap() {
    currentChildPosition = Positions().Nearest(scroll_pos).value_or(currentChildPosition);
    scroll_pos = Positions().At(currentChildPosition);
    scrollbar->SetValue(Math::Lerp(scrollbar->Value(), scroll_pos, Math::Clamp01(kSnapRate * Time::Delta())));
    if (std::abs(scrollbar->Value() - scroll_pos) < kArrivedWithin)
        isAutoScrolling = false;

    for (const Ref<Object>& card : Owner().Children()) {
        if (card->SiblingIndex() != currentChildPosition)
            card->GetComponent<WeaponCard>()->SetFocus(false);
    }
    Owner().Child(currentChildPosition)->GetComponent<WeaponCard>()->SetFocus(true);
}

void Swipe::ScaleCards() const {
    const std::optional<int> centred = Positions().Nearest(scroll_pos);
    for (int i = 0; i < Owner().ChildCount(); ++i)
        StepScale(*Owner().Child(i), i == centred ? scrollableObjectMaxScale : scrollableObjectMinScale);
}

void DotCarousel::Describe(Fields& fields) {
    fields.Required("m_mainCarousel", m_mainCarousel);
    fields.Required("scrollbarObject", scrollbarObject);
    fields.Required("mainScroll", mainScroll);
    fields.Required("m_dotTemplate", m_dotTemplate);
    fields.Optional("scrollableObjectMaxScale", scrollableObjectMaxScale);
    fields.Optional("scrollableObjectMinScale", scrollableObjectMinScale);
}

void DotCarousel::InitializeDotCarousel() {
    scrollbar = scrollbarObject->GetComponent<Scrollbar>();
    for (int i = 0; i < m_mainCarousel->TotalWeaponCards(); ++i)
        Instantiate(m_dotTemplate, Owner());
}

void DotCarousel::ClearDotCarousel() {
    scrollbar = nullptr;
    for (const Ref<Object>& dot : Owner().Children())
        dot->Destroy();
}

void DotCarousel::OnUpdate() {
    const SnapPositions positions{Owner().ChildCount()};
    const std::optional<int> current = positions.Nearest(mainScroll->Value());
    if (!current)
        return;
    scrollbar->SetValue(Math::Lerp(scrollbar->Value(), positions.At(*current), kStepPerFrame));
    for (int i = 0; i < positions.count; ++i) {
        Object& dot = *Owner().Child(i);
        StepScale(dot, i == current ? scrollableObjectMaxScale : scrollableObjectMinScale);
        if (const Ref<CanvasGroup> group = dot.GetComponent<CanvasGroup>())
            group->SetAlpha(Math::Lerp(group->Alpha(), i == current ? 1 : kFaintDot, kStepPerFrame));
    }
}
