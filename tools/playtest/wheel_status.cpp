#include "core/shortcuts.h"
#include "registry.h"
#include "screens/wheel/wheel_of_fortune_screen.h"

#include <nlohmann/json.hpp>

namespace {

/// Goes by where things stand on the screen, not by what the wheel has chosen.
std::string SlotUnderPin() {
    const Ref<WheelOfFortuneScreen> screen = Shortcuts::Get<WheelOfFortuneScreen>();
    if (!screen)
        return {};
    const Vec3 pin = screen->Owner().FindDescendant("Pin")->Position();
    const auto distanceToPin = [pin](const Ref<WheelOfFortuneRewardSlot>& slot) {
        return glm::distance(slot->Owner().FindDescendant("Icon")->Position(), pin);
    };
    const auto slots = screen->Owner().GetComponentsInChildren<WheelOfFortuneRewardSlot>(Inactive::Include);
    return std::ranges::min(slots, {}, distanceToPin)->GetID();
}

} // namespace

REGISTER_GAME_STATUS("wheelPin", [] { return SlotUnderPin(); });
