#pragma once

#include "engine/render/gl/gl_objects.h"

#include <span>

/// One compilation of a shader.
class GlProgram {
public:
    /// The engine's own textures; a material's follow them.
    static constexpr int kShadowUnit = 0;
    static constexpr int kPoseUnit = 1;
    static constexpr int kViewBinding = 0;

    /// Throws with the compiler's words when the shader is broken.
    GlProgram(const Shader& shader, unsigned variant, std::span<const std::string> keywords);

    /// Makes it current and sets each uniform from `values`, else `globals`, else the shader's own fallback.
    void Use(std::span<const MaterialValues::Entry> values, const MaterialValues& globals);
    /// After `Use`, puts one of the driver's textures in place of "_MainTex".
    void SetMainTexture(GLuint texture, glm::ivec2 size);

private:
    struct Uniform {
        ShaderProperty property;
        GLint location = -1;
        GLenum type = GL_FLOAT;
        glm::vec4 fallback{0};
        glm::vec4 current{0};
    };
    struct Sampler {
        ShaderProperty property;
        int unit = 0;
        GLint texelSize = -1; ///< Where its "_TexelSize" uniform is.

        void Bind(GLuint texture, glm::ivec2 size) const;
    };

    void FindUniforms(const Shader& shader);

    GlName m_program{GlName::Kind::Program};
    std::vector<Uniform> m_uniforms;
    std::vector<Sampler> m_samplers;
};
