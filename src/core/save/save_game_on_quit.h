#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Saves when the game loses focus, is paused or quits. Every component has heard of it by then, so what their hooks
/// settle is in the save.
class SaveGameOnQuit : public Component {
public:
    static void RunOnStart();

private:
    void OnCreate() override;
};

} // namespace QuillLib
