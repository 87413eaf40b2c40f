/*
 * Sizes, fills and shows a mark on the floor, and hides it again.
 */
#include "combat/zombies/attack_warning.h"

#include "engine/assets/fields.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(AttackWarning);

void AttackWarning::Describe(Fields& fields) {
    fields.Required("m_mark", m_mark);
}

void AttackWarning::Show(float width, float length, float progress) {
    static const ShaderProperty kProgress("_Progress");
    // Dividing cancels the owner's scale: 3 metres on a zombie of scale 1.5 become 2.
    m_mark->Owner().SetLocalScale(Vec3(width, 1, length) / Owner().LocalScale());
    m_mark->Values().SetFloat(kProgress, Math::Clamp01(progress));
    m_mark->SetEnabled(true);
}

void AttackWarning::Hide() {
    m_mark->SetEnabled(false);
}
