/*
 * Drives scales and a shader clock for UI objects. The visibility helper builds a growing and a
 * shrinking tween once, then pauses one whenever it restarts the other, so that they do not fight
 * over the scale. The other two components work out their value on each update, one from game time
 * and one from summed real time.
 */
#include "ui_framework/widgets/widget_tweens.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(UIVisibilityHelper);
REGISTER_COMPONENT(TweenScale);
REGISTER_COMPONENT(TranslateUIUV);

namespace {

constexpr float kScaleSeconds = 0.3f;

} // namespace

void UIVisibilityHelper::Show() {
    Owner().SetActive(true);
    // An inactive ancestor keeps the object inactive even now, and the tweens are then left alone.
    if (!Owner().IsActive())
        return;
    m_despawnTween.Pause();
    m_spawnTween.Restart();
}

void UIVisibilityHelper::Hide() {
    if (!Owner().IsActive())
        return;
    m_spawnTween.Pause();
    m_despawnTween.Restart();
}

void UIVisibilityHelper::ShowIfAway() {
    if (!Owner().IsActiveSelf() || m_despawnTween.IsPlaying())
        Show();
}

void UIVisibilityHelper::Describe(Fields& fields) {
    fields.Operation("Show", this, &UIVisibilityHelper::Show);
    fields.Operation("Hide", this, &UIVisibilityHelper::Hide);
}

void UIVisibilityHelper::OnCreate() {
    // Read before the scale drops to 0 below, as both tweens need the full size.
    const float size = Owner().LocalScale().x;
    const auto resize = [this](float scale) {
        Owner().SetLocalScale(scale);
        if (const Ref<Object> parent = Owner().Parent())
            Layouts::RebuildNow(*parent);
    };
    m_despawnTween = Tween::Value(this, size, 0, kScaleSeconds, resize)
                         .Unscaled()
                         .OnComplete([this] { Owner().SetActive(false); })
                         .Pause();
    Owner().SetLocalScale(0);
    m_spawnTween = Tween::Value(this, 0, size, kScaleSeconds, resize).Unscaled();
}

void TweenScale::Describe(Fields& fields) {
    fields.Optional("minScale", minScale);
    fields.Optional("maxScale", maxScale);
    fields.Optional("speed", speed);
}

void TweenScale::OnUpdate() {
    const float range = maxScale - minScale;
    // With the defaults, 1.25 s gives PingPong(1.25, 1) = 0.75 and so a factor of 0.5 + 0.75 =
    // 1.25. Equal limits skip PingPong and hold the factor at `minScale`.
    Owner().SetLocalScale(baseScale * (minScale + (range == 0 ? 0 : Math::PingPong(Time::Now() * speed, range))));
}

void TranslateUIUV::OnCreate() {
    m_image = GetComponent<Image>();
}

void TranslateUIUV::OnStart() {
    // The copy keeps the time written in `VisibleUpdate` from reaching other images that use the
    // same material.
    if (const Ref<Material> shared = m_image->GetMaterial())
        m_image->SetMaterial(shared->Copy(this));
}

void TranslateUIUV::VisibleUpdate() {
    static const ShaderProperty kUnscaledTime = "_UnscaledTime";
    m_time += Time::UnscaledDelta();
    if (const Ref<Material> material = m_image->GetMaterial())
        material->SetFloat(kUnscaledTime, m_time);
}
