#pragma once

#include "engine/render/draw_types.h"
#include "engine/scene/component.h"

#include <string>
#include <vector>

struct DrawState;

/// What a graphics driver compiles code for, which it does at the first draw: a variant of a shader, how its pixels are
/// combined with the picture, and the kind of its main texture.
struct ShaderUse {
    static ShaderUse Of(const DrawState& state);
    void Describe(Fields& fields);
    auto operator<=>(const ShaderUse&) const = default;

    std::string shader;
    std::vector<std::string> macros; ///< Of the variant, then the material's keywords.
    BlendMode blend = BlendMode::Opaque;
    bool depthTest = true;
    bool depthWrite = true;
    bool singleChannel = false;
    bool mipmaps = false;
};

/// Has shaders compiled over its first frames, while a loading screen waits anyway, so that none stalls the game.
class ShaderWarmUp : public Component {
public:
    std::vector<ShaderUse> uses;

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    std::size_t m_done = 0;
};
