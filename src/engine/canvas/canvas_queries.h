#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"

#include <string>
#include <vector>

class Object;

/// Questions about what all the canvases together show. None needs graphics. Positions are screen pixels.
namespace Canvases {

/// The topmost thing that would stop a finger there.
Ref<Object> ObjectAt(Vec2 pixel);
/// False for a finger that is not down.
bool IsFingerOverUi(int finger);

/// Without tags, from back to front. A text that is transparent, scaled away, clipped or off the screen is left out.
std::vector<std::string> VisibleTexts();

/// A button, toggle or other press handler of which some part is on the screen.
struct ButtonOnScreen {
    Ref<Object> object;
    std::string path;
    Vec2 point{0}; ///< Where to tap: its middle, or else another point of it that nothing covers.
    bool interactable = true;
    Ref<Object> coveredBy; ///< What a tap would hit instead; empty when it is free.

    bool CanPress() const { return interactable && !coveredBy; }
};

/// From front to back.
std::vector<ButtonOnScreen> Buttons();

} // namespace Canvases
