#include "engine/render/material.h"

#include "engine/assets/fields.h"
#include "engine/render/render_system.h"
#include "engine/render/shader.h"

REGISTER_ASSET(Material);

Ref<Material> Material::Create(std::string_view shader, BlendMode blend, const Referable* owner) {
    auto material = std::make_unique<Material>();
    material->SetShader(shader);
    material->blend = blend;
    return RenderSystem::Get().Keep(std::move(material), owner);
}

Ref<Material> Material::Copy(const Referable* owner) const {
    return RenderSystem::Get().Keep(std::make_unique<Material>(*this), owner);
}

void Material::Release() {
    RenderSystem::Get().Release(*this);
}

const Shader& Material::GetShader() const {
    if (!m_shader)
        m_shader = &Shader::Find(m_shaderName);
    return *m_shader;
}

void Material::SetShader(std::string_view name) {
    m_shader = &Shader::Find(name);
    m_shaderName = name;
}

int Material::Queue() const {
    return m_queue.value_or(blend == BlendMode::Opaque ? RenderQueue::kOpaque : RenderQueue::kTransparent);
}

void Material::SetKeyword(const std::string& keyword, bool enabled) {
    if (enabled)
        m_keywords.insert(keyword);
    else
        m_keywords.erase(keyword);
}

void Material::Describe(Fields& fields) {
    fields.Optional("shader", m_shaderName);
    fields.Optional("color", m_authoredColor);
    fields.Optional("values", static_cast<MaterialValues&>(*this));
    fields.Optional("keywords", m_keywords);
    fields.Optional("blend", blend);
    fields.Optional("queue", m_queue);
    fields.Optional("depthTest", depthTest);
    fields.Optional("depthWrite", m_depthWrite);
    fields.Optional("doubleSided", doubleSided);
    fields.Optional("fog", fog);
}

void Material::OnLoaded() {
    m_shader = &Shader::Find(m_shaderName);
    if (m_authoredColor)
        SetMainColor(*m_authoredColor);
}
