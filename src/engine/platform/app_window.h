#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>

class Engine;
class ExitWatch;

/// The game's window, its OpenGL ES 3.0 context, and the loop that turns real time and real input into frames.
class AppWindow {
public:
    /// Is called after each frame, and can ask whether the next one is still some way off.
    using SpareTimeWork = std::function<void(const std::function<bool()>& hasTime)>;

    /// Without a size it is a portrait window that fits the display. Throws, with a line fit to show the player,
    /// when there is no display or no OpenGL ES. It touches no object and no asset. The watch outlives the window, and
    /// all else whose closing may hang.
    AppWindow(const std::string& title, std::optional<glm::ivec2> size, ExitWatch& watch);
    ~AppWindow();

    /// Runs frames until the window is closed, a signal arrives, the game asks to quit or the limit is reached, and
    /// then sends pause and quit. The first `unseenFrames` have nothing to show: only one of them is drawn, and none
    /// waits for the display.
    void Run(Engine& engine, std::optional<int> frameLimit, const SpareTimeWork& work, int unseenFrames = 0);

private:
    class Native;

    std::unique_ptr<Native> m_native;
};

/// Reads "540x960". Throws std::invalid_argument for anything else, or for a size that no screen has.
glm::ivec2 ParseWindowSize(const std::string& text);

/// Waits until the player has closed it. Without a display it does nothing.
void ShowErrorBox(const std::string& title, std::string text);
