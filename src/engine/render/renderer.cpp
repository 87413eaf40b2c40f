/*
 * Settles which material and colour a renderer is drawn with. A slot's own copy wins over the
 * material set for it, and that over the default. For the colour, the renderer's values come
 * first, then the material of slot 0, then the default. Enabling and disabling put the renderer
 * into RenderSystem's list and take it out.
 */
#include "engine/render/renderer.h"

#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/render_system.h"

namespace {

Ref<Material> At(const std::vector<Ref<Material>>& materials, int slot) {
    // The cast makes a negative slot a huge number, so it gives null just like one past the end.
    return static_cast<std::size_t>(slot) < materials.size() ? materials[slot] : nullptr;
}

void Put(std::vector<Ref<Material>>& materials, int slot, const Ref<Material>& material) {
    materials.resize(std::max<std::size_t>(materials.size(), slot + 1));
    materials.at(slot) = material;
}

} // namespace

Ref<Material> Renderer::GetMaterial(int slot) const {
    if (const Ref<Material> own = At(m_ownMaterials, slot))
        return own;
    const Ref<Material> shared = At(m_materials, slot);
    return shared ? shared : DefaultMaterial(slot);
}

void Renderer::SetMaterial(const Ref<Material>& material, int slot) {
    // The copy that this replaces is not freed: code often keeps it, to put it back later.
    Put(m_materials, slot, material);
    // An own copy would win over the new material, so it has to go, unless it is the very material
    // being set.
    if (At(m_ownMaterials, slot) != material)
        Put(m_ownMaterials, slot, nullptr);
}

Ref<Material> Renderer::OwnMaterial(int slot) {
    if (!At(m_ownMaterials, slot)) {
        const Ref<Material> copy = GetMaterial(slot)->Copy(this);
        // Without a main colour the copy would not show what GetColor reports, so the default is
        // written into it.
        if (!copy->Has(ShaderProperty::MainColor()))
            copy->SetMainColor(DefaultColor());
        Put(m_ownMaterials, slot, copy);
    }
    return m_ownMaterials[slot];
}

Color Renderer::GetColor() const {
    const ShaderProperty color = ShaderProperty::MainColor();
    if (m_values.Has(color))
        return m_values.GetColor(color);
    return GetMaterial()->Has(color) ? GetMaterial()->MainColor() : DefaultColor();
}

void Renderer::SetFlash(float amount) {
    static const ShaderProperty kFlash("_Flash");
    m_values.SetFloat(kFlash, amount);
}

void Renderer::Describe(Fields& fields) {
    fields.Optional("material", m_authoredMaterial);
    fields.Optional("materials", m_materials);
    fields.Optional("color", m_authoredColor);
    fields.Optional("values", m_values);
    fields.Optional("sortingLayer", sortingLayer);
    fields.Optional("sortingOrder", sortingOrder);
    fields.Optional("castShadows", castShadows);
    fields.Optional("receiveShadows", receiveShadows);
}

void Renderer::OnLoaded() {
    // Applied after all fields are read, so "material" wins over the first of "materials", and
    // "color" over a main colour in "values". The exchange empties the member, so a second call
    // would not undo later changes.
    if (const Ref<Material> material = std::exchange(m_authoredMaterial, nullptr))
        SetMaterial(material);
    if (const std::optional<Color> color = std::exchange(m_authoredColor, std::nullopt))
        SetColor(*color);
}

void Renderer::OnEnable() {
    RenderSystem::Get().Add(*this);
}

void Renderer::OnDisable() {
    RenderSystem::Get().Remove(*this);
}

Ref<Material> Renderer::DefaultMaterial(int /*slot*/) const {
    static Ref<Material> transparent;
    if (!transparent)
        transparent = Assets::Load<Material>("transparent");
    return transparent;
}
