#include "core/input/steers_through.h"

#include "core/input/virtual_joystick.h"
#include "core/shortcuts.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(SteersThrough);

namespace {

/// In density-independent units. A hasty tap slides a little, and is still a tap.
constexpr float kSlidingTap = 16;

} // namespace

bool SteersThrough::WantsDrag(Vec2 travelled) const {
    return glm::length(travelled) > kSlidingTap * Screen::Density();
}

void SteersThrough::OnDragBegin(const PointerEvent& event) {
    VirtualJoystick& joystick = *Shortcuts::Get<VirtualJoystick>();
    if (!joystick.IsJoyStickOriginSet())
        joystick.SteerWith(event.finger, event.pressPosition);
}
