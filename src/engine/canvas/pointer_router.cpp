#include "engine/canvas/pointer_router.h"

#include "engine/base/time.h"
#include "engine/canvas/touch_map.h"
#include "engine/platform/input.h"
#include "engine/scene/lifecycle.h"

namespace {

/// In density-independent units.
constexpr float kDragThreshold = 8;
/// A hasty tap slides a little. A finger that goes further presses nothing.
constexpr float kSlidingTap = 24;
/// What has just come up under a tapping finger takes no tap for so long, since the player has not seen it yet.
constexpr float kUnseenSeconds = 0.4f;
/// Whoever comes back so long after a tap means what he sees.
constexpr float kWatchedSeconds = 0.8f;
/// Of a longer frame no more counts, since the player sees nothing meanwhile.
constexpr float kLongestWatchedFrame = 0.1f;

/// Calls every enabled handler of the object, each guarded; a handler may change anything.
template <class Handler, class Argument>
void Send(const Ref<Object>& target, void (Handler::*method)(Argument), std::type_identity_t<Argument> argument) {
    if (!target)
        return;
    for (const Ref<Handler>& handler : target->GetComponents<Handler>()) {
        const auto component = handler.template As<Component>();
        if (component && component->IsActiveAndEnabled())
            Lifecycle::Guard(*component, [&] { ((*handler).*method)(argument); });
    }
}

Ref<Object> DragTarget(Ref<Object> hit, Vec2 direction) {
    for (; hit; hit = hit->Parent()) {
        for (const auto& handler : hit->GetComponents<DragHandler>()) {
            if (handler.As<Component>()->IsActiveAndEnabled() && handler->WantsDrag(direction))
                return hit;
        }
    }
    return nullptr;
}

} // namespace

void PointerRouter::Update() {
    m_hasClicked = false;
    WatchTappedPlace();
    if (!m_laterClicks.empty()) {
        const LaterClick click = m_laterClicks.front();
        m_laterClicks.pop_front();
        if (IsOver(click.pressed, click.event.position))
            Click(click.pressed, click.event);
    }
    // A copy, since a handler may cancel all input.
    const std::vector<Touch> touches(Input::Touches().begin(), Input::Touches().end());
    for (const Touch& touch : touches) {
        if (touch.phase == TouchPhase::Began)
            m_fingers[touch.finger] = {.pressPosition = touch.position};
        const auto found = m_fingers.find(touch.finger);
        if (found == m_fingers.end())
            continue;
        Finger& finger = found->second;
        const PointerEvent event{touch.finger, touch.position, finger.pressPosition, touch.delta};
        finger.latest = {touch.finger, touch.position, finger.pressPosition, Vec2(0)};
        if (touch.phase == TouchPhase::Began)
            Press(finger, event);
        else if (touch.delta != Vec2(0))
            Move(finger, event);
        if (touch.IsOver()) {
            Release(finger, event, touch.phase == TouchPhase::Cancelled);
            m_fingers.erase(found);
        }
    }
    if (Input::Scroll() != 0)
        TurnWheel();
}

void PointerRouter::Press(Finger& finger, const PointerEvent& event) {
    finger.hit = TouchMap().At(event.position);
    finger.pressed = TouchMap::PressTarget(finger.hit.Get());
    for (Ref<Object> above = finger.hit; above; above = above->Parent())
        Send(above, &DragHandler::OnDragPossible, event);
    const bool isHasty = finger.pressed != m_tapped && IsHasty(event.position);
    Send(finger.pressed, &PressHandler::OnPointerDown, event);
    if (!isHasty)
        return;
    // Let go at once, it clicks nothing. What a mere touch sends away still goes.
    Send(std::exchange(finger.pressed, nullptr), &PressHandler::OnPointerUp, event);
    m_sinceChange = 0;
}

void PointerRouter::WatchTappedPlace() {
    if (m_sinceTap > kWatchedSeconds)
        return;
    const float elapsed = std::min(Time::UnscaledDelta(), kLongestWatchedFrame);
    m_sinceTap += elapsed;
    m_sinceChange += elapsed;
    const Ref<Object> now = TouchMap::PressTarget(TouchMap().At(m_tappedPlace));
    if (std::exchange(m_atThatPlace, now) != now)
        m_sinceChange = 0;
}

bool PointerRouter::IsHasty(Vec2 position) const {
    return m_sinceTap <= kWatchedSeconds && m_sinceChange < kUnseenSeconds &&
           glm::distance(position, m_tappedPlace) < kSlidingTap * Screen::Density();
}

void PointerRouter::Move(Finger& finger, const PointerEvent& event) {
    const Vec2 travelled = event.position - event.pressPosition;
    // Asked again while nothing takes it, since a thumb often sets off at a slant.
    if (!finger.dragged && glm::length(travelled) > kDragThreshold * Screen::Density()) {
        finger.dragged = DragTarget(finger.hit, travelled);
        if (finger.dragged && finger.dragged != finger.pressed)
            Send(std::exchange(finger.pressed, nullptr), &PressHandler::OnPointerUp, event);
        if (Finger* const leader = Companion(finger, true)) {
            leader->leads = false;
            Send(finger.dragged, &DragHandler::OnDragEnd, leader->latest);
        }
        finger.leads = true;
        Send(finger.dragged, &DragHandler::OnDragBegin, event);
    }
    if (finger.pressed != finger.dragged && glm::length(travelled) > kSlidingTap * Screen::Density())
        Send(std::exchange(finger.pressed, nullptr), &PressHandler::OnPointerUp, event);
    if (finger.leads)
        Send(finger.dragged, &DragHandler::OnDrag, event);
}

PointerRouter::Finger* PointerRouter::Companion(const Finger& finger, bool leading) {
    for (auto& [number, other] : m_fingers)
        if (&other != &finger && finger.dragged && other.dragged == finger.dragged && other.leads == leading)
            return &other;
    return nullptr;
}

void PointerRouter::Release(Finger& finger, const PointerEvent& event, bool cancelled) {
    const bool clicks = !cancelled && IsOver(finger.pressed, event.position);
    if (clicks) {
        m_tappedPlace = event.position;
        m_tapped = m_atThatPlace = finger.pressed;
        m_sinceTap = 0;
        m_sinceChange = Math::kInfinity;
    }
    Send(finger.pressed, &PressHandler::OnPointerUp, event);
    if (clicks && m_hasClicked)
        m_laterClicks.push_back({finger.pressed, event});
    else if (clicks)
        Click(finger.pressed, event);
    if (!std::exchange(finger.leads, false))
        return;
    Send(finger.dragged, &DragHandler::OnDragEnd, event);
    if (Finger* const next = Companion(finger, false)) {
        next->leads = true;
        Send(finger.dragged, &DragHandler::OnDragBegin, next->latest);
    }
}

bool PointerRouter::IsOver(const Ref<Object>& pressed, Vec2 position) {
    return pressed && pressed == TouchMap::PressTarget(TouchMap().At(position));
}

void PointerRouter::Click(const Ref<Object>& pressed, const PointerEvent& event) {
    m_hasClicked = true;
    Send(pressed, &PressHandler::OnPointerClick, event);
}

void PointerRouter::TurnWheel() {
    const Ref<Object> hit = TouchMap().At(Input::PointerPosition());
    const Ref<Object> column = DragTarget(hit, {0, 1});
    Send(column ? column : DragTarget(hit, {1, 0}), &DragHandler::OnWheel, Input::Scroll());
}
