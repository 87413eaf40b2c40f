#pragma once

#include "debug/gui/on_gui_manager.h"

#include <string>

inline namespace QuillLib {

/// Shows the frame rate and the memory in use in the top left corner. It exists from when it is first wanted.
class PerformanceGUI : public Component, public IOnGUIHandler {
public:
    static constexpr const char* kFpsTag = "dm_perf_display_fps";
    static constexpr const char* kMemoryTag = "dm_perf_display_memory";

    bool DisplayFPS = false;
    bool DisplayMemory = false;

    static Ref<PerformanceGUI> GetOrCreate();
    /// Brings the overlay back if it was on when the game was saved.
    static void OnInit();

    bool ShouldShow() override { return DisplayFPS || DisplayMemory; }
    void OnGUINoAlloc() override;

private:
    void OnStart() override;
    void OnUpdate() override;

    // Of the window being measured, which is as many frames long as the target frame rate.
    float m_minFPS = 0;
    float m_avgFPS = 0;
    float m_maxFPS = 0;
    int m_currentFPSIndex = 0;

    // Of the last whole window.
    std::string m_lastMinFPS;
    std::string m_lastAvgFPS;
    std::string m_lastMaxFPS;
};

} // namespace QuillLib
