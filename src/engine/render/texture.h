#pragma once

#include "engine/assets/asset.h"
#include "engine/render/draw_types.h"

#include <span>

struct TextureOptions {
    bool singleChannel = false; ///< One byte a pixel, read as red; otherwise four, RGBA.
    bool smooth = true;
    bool repeat = false;
    bool mipmaps = false;
};

/// A picture for shaders; row 0 lies at v = 0, the bottom. Its pixels stay in memory and reach the driver when first
/// drawn. In `assets/textures/` it is `{"file": "name.png"}`.
class Texture : public Asset {
public:
    static constexpr std::string_view kFolder = "textures";

    /// Transparent black. It lives until its owner goes or it is released; without an owner, for the whole run.
    static Ref<Texture> Create(glm::ivec2 size, TextureOptions options = {}, const Referable* owner = nullptr);
    static Texture& White();
    /// Frees one that code created.
    void Release();

    glm::ivec2 Size() const { return m_size; }
    int Width() const { return m_size.x; }
    const TextureOptions& Options() const { return m_options; }

    /// Replaces a rectangle with tightly packed rows.
    void SetPixels(glm::ivec2 origin, glm::ivec2 size, std::span<const std::uint8_t> bytes);
    void SetPixels(std::span<const std::uint8_t> bytes) { SetPixels({0, 0}, m_size, bytes); }
    /// Keeps the pixels that still fit, where they are.
    void Resize(glm::ivec2 size);
    /// Empty for a render texture.
    std::span<const std::uint8_t> Pixels() const { return m_pixels; }

protected:
    glm::ivec2 m_size{0};

private:
    friend class GlTexture;

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    std::size_t PixelBytes() const { return m_options.singleChannel ? 1 : 4; }
    std::size_t RowBytes() const { return PixelBytes() * m_size.x; }

    TextureOptions m_options;
    std::vector<std::uint8_t> m_pixels;
    std::pair<int, int> m_changedRows; ///< From and up to; those that the driver has not seen.
    std::unique_ptr<GpuCopy> m_gpu;

    std::string m_file;
};

/// A texture that cameras and `Rendering::Blit` draw into. Its colours are premultiplied by its alpha.
class RenderTexture : public Texture {
public:
    /// Lives until its owner goes or it is released.
    static Ref<RenderTexture> Create(glm::ivec2 size, const Referable* owner = nullptr);
    /// From a pool. It holds whatever was last drawn into it.
    static Ref<RenderTexture> GetTemporary(glm::ivec2 size);
    static void ReleaseTemporary(const Ref<RenderTexture>& texture);

    /// RGBA bytes, bottom row first. This really draws, so it needs a driver.
    std::vector<std::uint8_t> ReadPixels();
};
