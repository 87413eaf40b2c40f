#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/render_settings.h"

#include <functional>

/// Everything that one frame on the screen consists of.
struct FramePlan {
    struct Glow {
        float intensity = 0;
        float threshold = 1;
        int levels = 0;
    };

    glm::ivec2 size{1};
    glm::ivec2 worldSize{1}; ///< What the cameras draw at.
    AntiAliasing antiAliasing = AntiAliasing::Off;
    ShadowDrawing shadowDrawing = ShadowDrawing::Automatic;
    std::vector<DrawList> cameras; ///< None when the overlay hides the world, or an earlier picture of it will do.
    bool keepsWorld = false;       ///< Leaves the cameras' picture for the next frame, or uses the one that was left.
    Glow bloom;
    DrawList overlay;
};

/// The passes of a frame and the pictures between them. Every call makes a context if there is none yet.
namespace GlPipeline {

/// A picture's place in the window, which is black beside it.
struct WindowPlace {
    glm::ivec2 windowSize{1};
    glm::ivec2 origin{0};
    std::function<void()> beforeUse;
};

/// These two answer with the number of draw calls they made. Without a place in the window, the frame is left for
/// `ReadFrame`.
int DrawFrame(const FramePlan& plan, const std::optional<WindowPlace>& place);
int DrawTexture(const DrawList& list, Texture& target);
/// Draws into a few pixels of the kind that a frame has, and forgets them.
void DrawUnseen(DrawList list, const RenderSettings& settings);

/// RGBA bytes, bottom row first.
std::vector<std::uint8_t> ReadFrame();
std::vector<std::uint8_t> ReadTexture(Texture& texture);
/// Throws when the shader is broken.
void Compile(const Shader& shader, unsigned variant, const std::vector<std::string>& keywords);

} // namespace GlPipeline
