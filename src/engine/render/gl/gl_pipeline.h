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
    std::vector<DrawList> cameras;
    Glow bloom;
    DrawList overlay;
};

/// The passes of a frame and the pictures between them. Every call makes a context if there is none yet.
namespace GlPipeline {

/// These two answer with the number of draw calls they made.
int DrawFrame(const FramePlan& plan);
int DrawTexture(const DrawList& list, Texture& target);
/// Draws into a few pixels of the kind that a frame has, and forgets them.
void DrawUnseen(const DrawList& list, const RenderSettings& settings);

/// Copies the last frame into the window, black around it.
void Present(glm::ivec2 origin);
/// RGBA bytes, bottom row first.
std::vector<std::uint8_t> ReadFrame();
std::vector<std::uint8_t> ReadTexture(Texture& texture);
/// Throws when the shader is broken.
void Compile(const Shader& shader, unsigned variant, const std::vector<std::string>& keywords);

} // namespace GlPipeline
