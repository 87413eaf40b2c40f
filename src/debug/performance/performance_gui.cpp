/*
 * Measures the frame rate over windows of frames and draws it, with the memory in use, as an
 * overlay. OnInit creates the overlay only if a saved tag asks for it, and GetOrCreate makes it on
 * first use otherwise. Once started it registers as a GUI handler. OnUpdate then collects figures
 * and turns them into text once per window, and OnGUINoAlloc draws the latest texts.
 */
#include "debug/performance/performance_gui.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(PerformanceGUI);

namespace {

constexpr int kWindowWithoutTarget = 60;

/// "1,234.50".
std::string FormatRate(float rate) {
    // The last three characters are the point and two decimals. For "1234.50" the count starts at
    // 4, one comma goes in at 1, and the loop ends; "123.00" starts at 3 and gets none.
    std::string text = fmt::format("{:.2f}", rate);
    for (auto digits = std::ssize(text) - 3; digits > 3;)
        text.insert(static_cast<std::size_t>(digits -= 3), ",");
    return text;
}

std::int64_t Megabytes(std::int64_t bytes) {
    // Whole units of 1048576 bytes, rounded down.
    return bytes >> 20;
}

} // namespace

Ref<PerformanceGUI> PerformanceGUI::GetOrCreate() {
    if (!QuillLibCoreShortcuts::IsSingletonSet<PerformanceGUI>())
        QuillLibCoreShortcuts::InitSingleton(CreateHolder<PerformanceGUI>("Performance Debugger").Get());
    return QuillLibCoreShortcuts::Get<PerformanceGUI>();
}

void PerformanceGUI::OnInit() {
    if (!QuillLibCoreShortcuts::IsSingletonSet<DebugManager>())
        return;
    const auto manager = QuillLibCoreShortcuts::Get<DebugManager>();
    const bool fps = manager->GetTagOrDefault(kFpsTag, false);
    const bool memory = manager->GetTagOrDefault(kMemoryTag, false);
    if (!fps && !memory)
        return;
    const Ref<PerformanceGUI> overlay = GetOrCreate();
    overlay->DisplayFPS = fps;
    overlay->DisplayMemory = memory;
}

void PerformanceGUI::OnStart() {
    QuillLibCoreShortcuts::Get<OnGUIManager>()->RegisterHandler(this);
}

void PerformanceGUI::OnUpdate() {
    // A delta of zero would give an infinite rate, so such a frame is not counted.
    if (!DisplayFPS || Time::UnscaledDelta() <= 0)
        return;
    // A new window begins: the old figures become text and each sum or extreme goes back to its
    // neutral start. On the very first pass there is no window yet, so the texts read "0.00" until
    // one is complete.
    if (m_currentFPSIndex == 0) {
        m_lastMinFPS = FormatRate(std::exchange(m_minFPS, std::numeric_limits<float>::infinity()));
        m_lastAvgFPS = FormatRate(std::exchange(m_avgFPS, 0.0f));
        m_lastMaxFPS = FormatRate(std::exchange(m_maxFPS, -std::numeric_limits<float>::infinity()));
    }
    const int window = Screen::TargetFrameRate() > 0 ? Screen::TargetFrameRate() : kWindowWithoutTarget;
    const float fps = 1 / Time::UnscaledDelta();
    m_minFPS = std::min(m_minFPS, fps);
    m_maxFPS = std::max(m_maxFPS, fps);
    // Each frame adds its share, which makes this the mean of the rates and not frames over time:
    // frames at 60 and 20 average to 40.
    m_avgFPS += fps / static_cast<float>(window);
    m_currentFPSIndex = (m_currentFPSIndex + 1) % window;
}

void PerformanceGUI::OnGUINoAlloc() {
    BetterGUI::BeginBetter(4, 4);
    if (DisplayFPS) {
        BetterGUI::ShadowLabel("FPS:");
        BetterGUI::ShadowLabel("Avg: " + m_lastAvgFPS);
        BetterGUI::ShadowLabel("Min: " + m_lastMinFPS);
        BetterGUI::ShadowLabel("Max: " + m_lastMaxFPS);
    }
    if (DisplayMemory) {
        const MemoryUse memory = Device::Memory();
        BetterGUI::ShadowLabel("Memory Usage:");
        BetterGUI::ShadowLabel(fmt::format("Reserved: {0}Mb", Megabytes(memory.mapped)));
        BetterGUI::ShadowLabel(fmt::format("Allocated: {0}Mb", Megabytes(memory.resident)));
        BetterGUI::ShadowLabel(
            fmt::format("Heap: {0}Mb / {1}Mb", Megabytes(memory.heapInUse), Megabytes(memory.heapReserved)));
    }
    BetterGUI::EndBetter();
}
