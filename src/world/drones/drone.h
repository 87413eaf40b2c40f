#pragma once

#include "core/shortcuts.h"
#include "engine/scene/component.h"

/// The player's companion. Its freeze thrower sprays from where it hovers, along where it faces.
// TODO: it neither flies nor carries modules yet.
class Drone : public Component {
private:
    void OnCreate() override { Shortcuts::InitSingleton(this); }
};
