#pragma once

#include "engine/scene/component.h"

/// What the drone fights with.
// TODO: there are no modules yet.
class DroneModuleBase : public Component {};
