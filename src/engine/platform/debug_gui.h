#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <span>
#include <string>
#include <string_view>

struct ImFont;

/// Runs Dear ImGui on the engine's input and renderer, with or without a window. It does nothing, and holds nothing,
/// until somebody runs a frame.
namespace DebugGui {

/// Something that a finger can press, by the name that a script would call it.
struct Control {
    std::string name;
    glm::vec2 point{}; ///< In screen pixels.
};

/// Lays out this frame's GUI by calling `draw`; it appears over everything else. A GUI unit is `scale` pixels, and
/// (0, 0) is the top left of the screen. Fingers that come down on a window that takes input never reach the game.
void RunFrame(float scale, float fontSize, const std::function<void()>& draw);

ImFont* BoldFont();

/// Tell the playtest driver of the item just drawn, unless it is disabled or scrolled out of sight.
void NoteControl(std::string name);
void NoteText(std::string text);

/// What the latest frame showed; empty when it ran no GUI.
std::span<const Control> Controls();
std::span<const std::string> Texts();

} // namespace DebugGui
