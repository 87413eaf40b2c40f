#pragma once

#include "engine/base/ref.h"
#include "engine/render/material_values.h"
#include "engine/render/render_settings.h"

#include <filesystem>
#include <functional>
#include <span>

class DrawHost;
class Material;
class Model;
class Object;
class RenderTexture;
struct ShaderUse;

struct DrawStatistics {
    int drawCalls = 0; ///< With shadows, render textures and the passes over the whole picture.
    int triangles = 0; ///< Seen by the screen's cameras and in the overlay.
    int shadowTriangles = 0;
    bool drewWorld = false; ///< Not when the overlay hid it, or its last picture would do.
};

/// RGBA bytes, top row first.
struct Picture {
    glm::ivec2 size{0};
    std::vector<std::uint8_t> pixels;

    /// Counted from the bottom left, as the screen is.
    Color At(int x, int y) const;
    /// Throws when the file cannot be written.
    void SavePng(const std::filesystem::path& file) const;
};

/// The renderer as a whole. Nothing touches the graphics driver before a frame is really drawn.
namespace Rendering {

RenderSettings& Settings();
/// Shader values for draws that set none of their own.
MaterialValues& Globals();

/// A float for each instance, under one of the names that travel with instances (see `MaterialValues`).
struct InstanceValues {
    ShaderProperty property;
    std::span<const float> values;
};
/// Shows a model at each matrix for this frame only, as one draw, with no part in shadows.
void DrawInstanced(const Model& model, const Material& material, std::span<const glm::mat4> matrices, int layer = 0,
                   InstanceValues perInstance = {});
/// Replaces `destination` with `source` drawn through the material, as its "_MainTex"; see
/// `shaders/include/picture.glsl`.
void Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination, const Material& material);

void AddHost(DrawHost& host, Object& root);
void RemoveHost(DrawHost& host);

/// For the window: draw with the context that is current, and stop before it is destroyed.
void UseCurrentContext();
void ReleaseContext();
/// Draws the scene as it stands, and shows it in the window's back buffer if there is one. Without a window it makes a
/// context of its own, and throws a message for the player if it cannot. `beforeWindow` is called when the world is on
/// its way, and the picture that was last drawn into the window can still be shown.
void DrawFrame(const std::function<void()>& beforeWindow = {});
/// The processor draws, and goes on with a frame after the last command for it was given.
bool IsSoftware();
/// These two draw a frame.
Picture CaptureFrame();
void SaveFrame(const std::filesystem::path& file);
/// What drawing the scene as it stands would use, with repeats. It needs no driver.
std::vector<ShaderUse> ShaderUses();
/// Of the frame drawn last.
const DrawStatistics& Statistics();

} // namespace Rendering
