#pragma once

#include "engine/base/event.h"

class Scene;

namespace Scenes {

/// Raised by `Unload`, once the scene's objects are destroyed and another scene has become the active one.
Event<Scene&>& OnUnloaded();

} // namespace Scenes
