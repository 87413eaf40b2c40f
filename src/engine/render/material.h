#pragma once

#include "engine/assets/asset.h"
#include "engine/render/draw_types.h"
#include "engine/render/material_values.h"

#include <set>

class Shader;

/// A shader, its values and how it blends: a file in `assets/materials/`, or one made by code. A change shows on
/// everything that uses it; see `Renderer::OwnMaterial` and `Renderer::Values` for changing one renderer.
class Material : public Asset, public MaterialValues {
public:
    static constexpr std::string_view kFolder = "materials";

    /// These two live until their owner goes or they are released; without an owner, for the whole run.
    static Ref<Material> Create(std::string_view shader, BlendMode blend = BlendMode::Opaque,
                                const Referable* owner = nullptr);
    Ref<Material> Copy(const Referable* owner) const;
    /// Frees one that code created.
    void Release();

    const Shader& GetShader() const;
    void SetShader(std::string_view name);

    /// "_Color". It multiplies the parts of a model that take a tint, and every vertex of a stream.
    Color MainColor() const { return GetColor(ShaderProperty::MainColor()); }
    void SetMainColor(Color color) { SetColor(ShaderProperty::MainColor(), color); }
    /// "_MainTex".
    Ref<Texture> MainTexture() const { return GetTexture(ShaderProperty::MainTexture()); }
    void SetMainTexture(const Ref<Texture>& texture) { SetTexture(ShaderProperty::MainTexture(), texture); }

    /// Until they are set, these two follow `blend`. See `RenderQueue`.
    int Queue() const;
    void SetQueue(int queue) { m_queue = queue; }
    bool WritesDepth() const { return m_depthWrite.value_or(blend == BlendMode::Opaque); }
    void SetWritesDepth(bool writes) { m_depthWrite = writes; }

    /// A keyword is a macro defined for the shader.
    void SetKeyword(const std::string& keyword, bool enabled);
    const std::set<std::string>& Keywords() const { return m_keywords; }

    BlendMode blend = BlendMode::Opaque;
    bool depthTest = true;
    bool doubleSided = false;
    bool fog = true;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;

    std::string m_shaderName = "lit";
    mutable const Shader* m_shader = nullptr;
    std::optional<int> m_queue;
    std::optional<bool> m_depthWrite;
    std::set<std::string> m_keywords;
    std::optional<Color> m_authoredColor;
};
