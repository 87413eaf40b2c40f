#pragma once

#include "debug/gui/on_gui_manager.h"

inline namespace QuillLib {

/// The counts of errors, warnings and other messages, in the top left corner.
class LogNotificationGUI : public Referable, public IOnGUIHandler {
public:
    static void RunOnStart();

    bool ShouldShow() override;
    void OnGUINoAlloc() override;
};

} // namespace QuillLib
