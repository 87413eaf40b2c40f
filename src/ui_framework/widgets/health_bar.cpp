#include "ui_framework/widgets/health_bar.h"

#include "core/pools/master_pool.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "ui_framework/widgets/i_health_entity.h"

REGISTER_COMPONENT(HealthBar);

namespace {

constexpr float kFillSmoothTime = 0.15f;
constexpr float kFlashSeconds = 0.1f;
constexpr int kSortingOrder = 10;

struct BarProperties {
    ShaderProperty progress = "_Progress";
    ShaderProperty tickCount = "_TickCount";
    std::array<ShaderProperty, 2> gradientEnds{"_LowLifeColor", "_HighLifeColor"};
};

const BarProperties& Properties() {
    static const BarProperties properties;
    return properties;
}

} // namespace

Ref<HealthBar> HealthBar::AttachTo(const Ref<IHealthEntity>& entity, const Ref<Object>& barTemplate) {
    const auto bar = MasterPool::SpawnObject<HealthBar>(barTemplate, entity->GetHealthBarPosition());
    bar->m_healthEntity = entity;
    bar->m_lastHealth = 1;
    bar->m_healthVelocity = 0;
    bar->SetDamageFactor(0);
    bar->ResetScale();
    bar->Refresh();
    return bar;
}

void HealthBar::ReturnToPool(const Ref<Object>& barTemplate) {
    m_healthEntity = nullptr;
    m_damageTakenTween.Pause();
    m_killTween.Kill();
    MasterPool::ReturnObject(barTemplate, this);
}

void HealthBar::Refresh() {
    if (!m_healthEntity)
        return;
    m_lastHealth = Math::SmoothDamp(m_lastHealth, m_healthEntity->GetHealthPercent(), m_healthVelocity, kFillSmoothTime,
                                    Time::Delta());
    MaterialValues& values = m_meshRenderer->Values();
    values.SetFloat(Properties().progress, m_lastHealth);
    if (m_displayTick) {
        m_lastTickCount = m_healthEntity->GetHealthSegmentToDisplay();
        values.SetFloat(Properties().tickCount, static_cast<float>(m_lastTickCount));
    }
}

void HealthBar::OnDamageTaken() {
    if (!m_damageTakenTween.IsActive() && !m_damageTakenTween.IsComplete())
        BuildDamageTween();
    m_damageTakenTween.Restart();
}

void HealthBar::OnKilled() {
    m_killTween.Kill();
    m_killTween = Tween::Scale(Owner(), 0, 0.3f).Delay(0.3f).Ease(Ease::InBack);
}

void HealthBar::ResetScale() {
    m_killTween.Kill();
    Owner().SetLocalScale(m_originalScale);
}

void HealthBar::Describe(Fields& fields) {
    fields.Optional("m_displayTick", m_displayTick);
    fields.Required("m_meshRenderer", m_meshRenderer);
    fields.Optional("m_hitColor", m_hitColor);
}

void HealthBar::OnCreate() {
    m_originalScale = Owner().LocalScale();
    m_meshRenderer->sortingLayer = SortingLayer::WorldUi;
    m_meshRenderer->sortingOrder = kSortingOrder;
}

void HealthBar::OnLateUpdate() {
    if (!m_healthEntity)
        return;
    if (!Math::Approximately(m_healthEntity->GetHealthPercent(), m_lastHealth))
        Refresh();
    if (m_displayTick && m_healthEntity->GetHealthSegmentToDisplay() != m_lastTickCount)
        Refresh();
    Owner().SetPosition(m_healthEntity->GetHealthBarPosition());
}

void HealthBar::BuildDamageTween() {
    const auto flash = [this](float factor) { SetDamageFactor(factor); };
    m_damageTakenTween = Tween::Sequence(Owner())
                             .Append(Tween::PunchScale(Owner(), m_originalScale * 0.2f, 0.3f, 10, 1))
                             .Join(Tween::Value(this, 0, 1, kFlashSeconds, flash))
                             .AppendInterval(kFlashSeconds)
                             .Append(Tween::Value(this, 1, 0, kFlashSeconds, flash));
}

void HealthBar::SetDamageFactor(float factor) {
    const Ref<Material> resting = m_meshRenderer->GetMaterial();
    for (const ShaderProperty end : Properties().gradientEnds) {
        // At rest the material's own colours show, so that the bar can share a draw with others.
        if (factor <= 0)
            m_meshRenderer->Values().Remove(end);
        else
            m_meshRenderer->Values().SetColor(end, Math::Lerp(resting->GetColor(end), m_hitColor, factor));
    }
}
