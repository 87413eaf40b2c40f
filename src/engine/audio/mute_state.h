#pragma once

#include "engine/base/event.h"

namespace Audio {

/// Whether the master volume is 0, which is all that a desktop tells of a mute switch.
bool IsMuted();
/// Gives the new state. Its listeners go with the engine.
Event<bool>& OnMuteChanged();

} // namespace Audio
