#include "engine/render/gl/gl_program.h"

#include "engine/render/shader.h"
#include "engine/render/texture.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace {

[[noreturn]] void Fail(const Shader& shader, std::string log) {
    std::ranges::replace(log, '\n', ' ');
    throw std::runtime_error(fmt::format("shaders/{}.glsl: {}", shader.Name(), log.c_str()));
}

void AttachStage(GLuint program, GLenum stage, const Shader& shader, const std::string& macros) {
    std::string source = "#version 300 es\nprecision highp float;\nprecision highp int;\n" + macros;
    source += Shader::Find("include/view").Source();
    if (stage == GL_VERTEX_SHADER)
        source += "#define VERTEX\n#define VARYING out\n" + Shader::Find("include/vertex").Source();
    else
        source += "#define FRAGMENT\n#define VARYING in\nout vec4 o_color;\n";
    source += "#line 1\n" + shader.Source();

    const GLuint name = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(name, 1, &text, nullptr);
    glCompileShader(name);
    glAttachShader(program, name);
    GLint compiled = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &compiled);
    std::string log(1024, '\0');
    glGetShaderInfoLog(name, static_cast<GLsizei>(log.size()), nullptr, log.data());
    glDeleteShader(name);
    if (!compiled)
        Fail(shader, log);
}

void SetUniform(GLint location, GLenum type, glm::vec4 value) {
    switch (type) {
    case GL_FLOAT:
        glUniform1f(location, value.x);
        break;
    case GL_FLOAT_VEC2:
        glUniform2fv(location, 1, &value.x);
        break;
    case GL_FLOAT_VEC3:
        glUniform3fv(location, 1, &value.x);
        break;
    case GL_FLOAT_VEC4:
        glUniform4fv(location, 1, &value.x);
        break;
    default:
        break;
    }
}

} // namespace

GlProgram::GlProgram(const Shader& shader, unsigned variant, std::span<const std::string> keywords) {
    std::string macros;
    for (unsigned bit = 0; bit < std::size(ShaderVariant::kMacros); ++bit)
        if (variant & (1u << bit))
            macros += fmt::format("#define {}\n", ShaderVariant::kMacros[bit]);
    for (const std::string& keyword : keywords)
        macros += fmt::format("#define {}\n", keyword);

    AttachStage(m_program, GL_VERTEX_SHADER, shader, macros);
    AttachStage(m_program, GL_FRAGMENT_SHADER, shader, macros);
    glLinkProgram(m_program);
    GLint linked = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &linked);
    if (!linked) {
        std::string log(1024, '\0');
        glGetProgramInfoLog(m_program, static_cast<GLsizei>(log.size()), nullptr, log.data());
        Fail(shader, log);
    }
    FindUniforms(shader);
}

void GlProgram::FindUniforms(const Shader& shader) {
    glUseProgram(m_program);
    if (const GLuint block = glGetUniformBlockIndex(m_program, "View"); block != GL_INVALID_INDEX)
        glUniformBlockBinding(m_program, block, kViewBinding);
    glUniform1i(glGetUniformLocation(m_program, "u_shadowMap"), kShadowUnit);
    glUniform1i(glGetUniformLocation(m_program, "u_poses"), kPoseUnit);

    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[128] = {};
        GLint length = 0;
        GLenum type = 0;
        glGetActiveUniform(m_program, i, sizeof text, nullptr, &length, &type, text);
        const std::string name = text;
        const GLint location = glGetUniformLocation(m_program, text);
        if (location < 0 || name == "u_shadowMap" || name == "u_poses" || name.ends_with("_TexelSize"))
            continue;
        if (type == GL_SAMPLER_2D) {
            const int unit = kPoseUnit + 1 + static_cast<int>(m_samplers.size());
            glUniform1i(location, unit);
            m_samplers.push_back({name, unit, glGetUniformLocation(m_program, (name + "_TexelSize").c_str())});
            continue;
        }
        const auto& declared = shader.Properties();
        const auto property = std::ranges::find(declared, ShaderProperty(name), &Shader::Property::name);
        m_uniforms.push_back({name, location, type, property == declared.end() ? glm::vec4(0) : property->fallback});
    }
}

void GlProgram::Use(std::span<const MaterialValues::Entry> values, const MaterialValues& globals) {
    const auto find = [&](ShaderProperty property) {
        const auto own = std::ranges::find(values, property, &MaterialValues::Entry::property);
        return own != values.end() ? &*own : globals.Find(property);
    };
    glUseProgram(m_program);
    for (Uniform& uniform : m_uniforms) {
        const auto* entry = find(uniform.property);
        const glm::vec4 value = entry ? entry->number : uniform.fallback;
        if (std::exchange(uniform.current, value) != value)
            SetUniform(uniform.location, uniform.type, value);
    }
    for (const Sampler& sampler : m_samplers) {
        const auto* entry = find(sampler.property);
        glActiveTexture(GL_TEXTURE0 + sampler.unit);
        const GlTexture& texture = GlTexture::Of(entry && entry->texture ? *entry->texture : Texture::White());
        sampler.Bind(texture.name, texture.size);
    }
}

void GlProgram::SetMainTexture(GLuint texture, glm::ivec2 size) {
    for (const Sampler& sampler : m_samplers)
        if (sampler.property == ShaderProperty::MainTexture())
            sampler.Bind(texture, size);
}

void GlProgram::Sampler::Bind(GLuint texture, glm::ivec2 size) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture);
    if (texelSize >= 0)
        SetUniform(texelSize, GL_FLOAT_VEC4, glm::vec4(1.0f / glm::vec2(size), size));
}
