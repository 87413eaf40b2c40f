#include "engine/render/texture.h"

#include "engine/assets/fields.h"
#include "engine/render/gl/gl_pipeline.h"
#include "engine/render/render_system.h"

#include <stb/stb_image.h>

REGISTER_ASSET(Texture);

namespace {

constexpr int kLargestSide = 8192;

glm::ivec2 UsableSize(glm::ivec2 size) {
    return glm::clamp(size, 1, kLargestSide);
}

} // namespace

Ref<Texture> Texture::Create(glm::ivec2 size, TextureOptions options, const Referable* owner) {
    const Ref<Texture> texture = RenderSystem::Get().Keep(std::make_unique<Texture>(), owner);
    texture->m_options = options;
    texture->Resize(size);
    return texture;
}

Texture& Texture::White() {
    static Ref<Texture> white;
    if (!white) {
        white = Create({1, 1});
        white->SetPixels(std::array<std::uint8_t, 4>{255, 255, 255, 255});
    }
    return *white;
}

void Texture::Release() {
    RenderSystem::Get().Release(*this);
}

void Texture::SetPixels(glm::ivec2 origin, glm::ivec2 size, std::span<const std::uint8_t> bytes) {
    const std::size_t rowBytes = size.x * PixelBytes();
    if (m_pixels.empty() || glm::any(glm::lessThan(glm::min(origin, size), glm::ivec2(0))) ||
        glm::any(glm::greaterThan(origin + size, m_size)) || bytes.size() < rowBytes * size.y)
        throw std::out_of_range("The pixels do not fit the texture");
    for (int y = 0; y < size.y; ++y)
        std::copy_n(bytes.data() + y * rowBytes, rowBytes,
                    m_pixels.data() + (origin.y + y) * RowBytes() + origin.x * PixelBytes());
    auto& [from, to] = m_changedRows;
    from = from < to ? std::min(from, origin.y) : origin.y;
    to = std::max(to, origin.y + size.y);
}

void Texture::Resize(glm::ivec2 size) {
    const std::size_t oldRowBytes = RowBytes();
    const int oldHeight = m_pixels.empty() ? 0 : m_size.y;
    m_size = UsableSize(size);
    std::vector<std::uint8_t> pixels(RowBytes() * m_size.y);
    for (int y = 0; y < std::min(oldHeight, m_size.y); ++y)
        std::copy_n(&m_pixels[y * oldRowBytes], std::min(oldRowBytes, RowBytes()), &pixels[y * RowBytes()]);
    m_pixels = std::move(pixels);
    m_gpu.reset();
}

void Texture::Describe(Fields& fields) {
    fields.Required("file", m_file);
    fields.Optional("smooth", m_options.smooth);
    fields.Optional("repeat", m_options.repeat);
    fields.Optional("mipmaps", m_options.mipmaps);
}

void Texture::OnLoaded() {
    const std::string file = Assets::ReadText("textures/" + m_file);
    glm::ivec2 size(0);
    stbi_set_flip_vertically_on_load(true);
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), static_cast<int>(file.size()), &size.x,
                              &size.y, nullptr, 4),
        stbi_image_free);
    stbi_set_flip_vertically_on_load(false);
    if (!pixels || size != UsableSize(size))
        throw AssetError("textures/" + m_file + ": not a usable picture");
    Resize(size);
    SetPixels({pixels.get(), m_pixels.size()});
}

Ref<RenderTexture> RenderTexture::Create(glm::ivec2 size, const Referable* owner) {
    const Ref<RenderTexture> texture = RenderSystem::Get().Keep(std::make_unique<RenderTexture>(), owner);
    texture->m_size = UsableSize(size);
    return texture;
}

Ref<RenderTexture> RenderTexture::GetTemporary(glm::ivec2 size) {
    auto& spares = RenderSystem::Get().spareTextures;
    const auto spare = std::ranges::find_if(
        spares, [size](const Ref<RenderTexture>& texture) { return texture && texture->Size() == UsableSize(size); });
    if (spare == spares.end())
        return Create(size);
    const Ref<RenderTexture> texture = *spare;
    spares.erase(spare);
    return texture;
}

void RenderTexture::ReleaseTemporary(const Ref<RenderTexture>& texture) {
    auto& spares = RenderSystem::Get().spareTextures;
    if (texture && std::ranges::find(spares, texture) == spares.end())
        spares.push_back(texture);
}

std::vector<std::uint8_t> RenderTexture::ReadPixels() {
    RenderSystem::Get().pendingPictures.Flush();
    return GlPipeline::ReadTexture(*this);
}
