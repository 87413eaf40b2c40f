#include "screens/common/rails.h"

#include "core/input/virtual_joystick.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(RailCover);
REGISTER_COMPONENT(OverFloor);
REGISTER_COMPONENT(RailPlace);
REGISTER_COMPONENT(AwayInVictory);
REGISTER_COMPONENT(YieldsToSigns);
REGISTER_COMPONENT(FloorSign);

namespace {

constexpr float kFadeSeconds = 0.12f;

constexpr float kFaintSign = 0.2f;
constexpr float kFaintButton = 0.25f;

std::vector<Ref<RailCover>> covers;
std::vector<Ref<OverFloor>> overFloor;
std::vector<Ref<FloorSign>> signs;

void Fade(CanvasGroup& group, float alpha) {
    group.SetAlpha(Math::MoveTowards(group.Alpha(), alpha, Time::UnscaledDelta() / kFadeSeconds));
}

bool IsSteering() {
    const auto joystick = Shortcuts::Get<VirtualJoystick>();
    return joystick && joystick->IsJoyStickOriginSet() && joystick->JoyStickInput() != Vec2(0);
}

bool IsVictory() {
    return Shortcuts::GameStateManager().State() == EGameState::VICTORY;
}

} // namespace

void RailCover::Describe(Fields& fields) {
    fields.Optional("m_margin", m_margin);
}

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
        return cover && cover->m_view && cover->m_view->IsVisible() &&
               CanvasWalk::StateOf(cover->Owner(), CanvasWalk::For::Picture).alpha > 0;
    };
    // Every button asks in every frame, and most of the time there is nothing.
    if (std::ranges::none_of(covers, isShowing))
        return false;
    const Rect pixels = RectTransform::Of(target).ScreenRect();
    const float scale = target.GetComponentInParent<Canvas>()->ScaleFactor();
    const Ref<UIView> ownView = target.GetComponentInParent<UIView>();
    return std::ranges::any_of(covers, [&](const Ref<RailCover>& cover) {
        if (!isShowing(cover) || cover->m_view == ownView)
            return false;
        const Rect panel = RectTransform::Of(cover->Owner()).ScreenRect();
        const Vec2 gap = glm::max(panel.min - pixels.max, pixels.min - panel.max);
        return std::max(gap.x, gap.y) < cover->m_margin * scale;
    });
}

void OverFloor::OnCreate() {
    CanvasElement::OnCreate();
    m_view = GetComponentInParent<UIView>();
    m_group = GetComponent<CanvasGroup>();
}

void OverFloor::OnEnable() {
    overFloor.emplace_back(this);
}

void OverFloor::OnDisable() {
    std::erase_if(overFloor, [this](const Ref<OverFloor>& each) { return !each || each.Get() == this; });
}

Ref<OverFloor> OverFloor::FindOn(const Rect& pixels) {
    const auto found =
        std::ranges::find_if(overFloor, [&](const Ref<OverFloor>& each) { return each && each->LiesOn(pixels); });
    return found != overFloor.end() ? *found : nullptr;
}

bool OverFloor::LiesOn(const Rect& pixels) const {
    // A button may have faded away. Looking for that takes longest, so it comes last.
    return IsActiveAndEnabled() && m_view && m_view->IsVisible() &&
           RectTransform::Of(Owner()).ScreenRect().Overlaps(pixels) &&
           CanvasWalk::StateOf(Owner(), CanvasWalk::For::Picture).alpha >= 0.5f;
}

void RailPlace::OnUpdate() {
    const bool isCovered = RailCover::AnyReaches(Owner());
    m_group->SetBlocksTouches(!isCovered);
    Fade(*m_group, isCovered ? 0 : 1);
}

void AwayInVictory::OnCreate() {
    m_group = GetComponent<CanvasGroup>();
}

void AwayInVictory::OnEnable() {
    // What comes up during the last kill is not even seen to fade.
    m_group->SetAlpha(IsVictory() ? 0 : 1);
}

void AwayInVictory::OnUpdate() {
    m_group->SetBlocksTouches(!IsVictory());
    Fade(*m_group, IsVictory() ? 0 : 1);
}

void YieldsToSigns::OnUpdate() {
    const bool yields = IsSteering() && FloorSign::AnyLiesUnder(RectTransform::Of(Owner()).ScreenRect());
    Fade(*m_group, yields ? kFaintButton : 1);
}

void FloorSign::Describe(Fields& fields) {
    fields.Optional("m_rim", m_rim);
}

void FloorSign::OnCreate() {
    m_group = GetComponent<CanvasGroup>();
    m_canvas = GetComponentInParent<Canvas>();
}

void FloorSign::OnEnable() {
    signs.emplace_back(this);
}

void FloorSign::OnDisable() {
    std::erase_if(signs, [this](const Ref<FloorSign>& sign) { return !sign || sign.Get() == this; });
}

bool FloorSign::AnyLiesUnder(const Rect& pixels) {
    return std::ranges::any_of(signs, [&](const Ref<FloorSign>& sign) {
        return sign && sign->m_canvas->IsEnabled() && sign->Pixels().Overlaps(pixels);
    });
}

Rect FloorSign::Pixels() const {
    const Rect pixels = RectTransform::Of(Owner()).ScreenRect();
    const Vec2 rim = (pixels.max - pixels.min) * m_rim;
    return {pixels.min + rim, pixels.max - rim};
}

void FloorSign::OnUpdate() {
    Fade(*m_group, Cover() ? kFaintSign : 1);
}
