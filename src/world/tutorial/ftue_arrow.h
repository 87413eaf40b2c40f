#pragma once

#include "engine/scene/component.h"

/// An arrow that points a new player at something.
// TODO: there is no tutorial yet, so no arrow is ever registered.
class FTUEArrow : public Component {
public:
    /// Activates the arrow registered under that id. Empty when there is none.
    static Ref<FTUEArrow> SpawnArrow(std::string_view /*id*/) { return nullptr; }
};
