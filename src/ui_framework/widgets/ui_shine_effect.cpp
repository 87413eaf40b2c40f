/*
 * Lends a set of graphics one material and animates two of its shader values through a repeating
 * cycle of four steps. The component forwards its view's callbacks to the handler: creation and
 * enabling swap the material in, each visible update advances the cycle, and disabling puts the
 * old materials back and rewinds to the first step.
 */
#include "ui_framework/widgets/ui_shine_effect.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/graphic.h"
#include "engine/render/material.h"

namespace {

constexpr float kBarSlowdown = 0.7f;

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(UIShineEffect);

void ShineEffectHandler::Describe(Fields& fields) {
    fields.Optional("m_barSpeed", m_barSpeed);
    fields.Optional("m_glowSpeed", m_glowSpeed);
    fields.Optional("m_delayBetweenShineAndBar", m_delayBetweenShineAndBar);
    fields.Optional("m_delayBetweenLoop", m_delayBetweenLoop);
    fields.Required("m_elementsToShine", m_elementsToShine);
}

void ShineEffectHandler::Init() {
    if (Initialized())
        return;
    if (!s_material)
        s_material = Material::Create("UI/Shine");
    m_material = s_material->Copy(this);
    for (const Ref<Graphic>& graphic : m_elementsToShine) {
        // A null graphic still takes a slot, so that both lists share their indices in `Reset`.
        m_originalMaterials.push_back(graphic ? graphic->GetMaterial() : nullptr);
        if (graphic)
            graphic->SetMaterial(m_material);
    }
}

void ShineEffectHandler::Reset() {
    if (!Initialized())
        return;
    for (std::size_t i = 0; i < m_elementsToShine.size(); ++i) {
        if (m_elementsToShine[i])
            m_elementsToShine[i]->SetMaterial(m_originalMaterials[i]);
    }
    m_originalMaterials.clear();
    // Emptying the member makes `Initialized` false, so the next `Init` starts afresh with a new
    // copy.
    std::exchange(m_material, nullptr)->Release();
    m_step = ShineStep::IDLE;
    m_time = 0;
}

void ShineEffectHandler::Shine() {
    Init();
    if (m_time >= 1) {
        // Puts the finished step's value back to 0 while `m_step` still names it.
        ShowProgress(0);
        m_step = m_step == ShineStep::BAR ? ShineStep::IDLE : static_cast<ShineStep>(static_cast<int>(m_step) + 1);
        m_time = 0;
    }
    ShowProgress(m_time);
    // Indexed by `ShineStep`, so the order must match the enum. At the default speeds of 3 the
    // glow takes 1 / 3 = 0.33 s and the bar 1 / (3 * 0.7) = 0.48 s.
    const float seconds[] = {m_delayBetweenLoop, 1 / m_glowSpeed, m_delayBetweenShineAndBar,
                             1 / (m_barSpeed * kBarSlowdown)};
    const float stepSeconds = seconds[static_cast<int>(m_step)];
    // A step of no length is over at once and ends on the next call.
    m_time += stepSeconds > 0 ? Time::UnscaledDelta() / stepSeconds : 1;
}

void ShineEffectHandler::ShowProgress(float progress) const {
    static const ShaderProperty GlowPercent("_OverallShinePercent");
    static const ShaderProperty ShineBarPercent("_ShineBarPercent");
    if (m_step == ShineStep::GLOW || m_step == ShineStep::BAR)
        m_material->SetFloat(m_step == ShineStep::GLOW ? GlowPercent : ShineBarPercent, progress);
}

void UIShineEffect::Describe(Fields& fields) {
    fields.Required("m_shineHandler", m_shineHandler);
}

void UIShineEffect::OnEnable() {
    UIBehaviour::OnEnable();
    m_shineHandler.Init();
}

void UIShineEffect::OnDisable() {
    UIBehaviour::OnDisable();
    m_shineHandler.Reset();
}

} // namespace QuillLib
