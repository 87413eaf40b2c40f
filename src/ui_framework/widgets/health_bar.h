#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class IHealthEntity;
class Renderer;

/// The pooled bar that floats above anything with health. It follows its owner and eases toward the owner's health; the
/// owner says when it is taken, hit, killed and given back.
///
///     m_bar = HealthBar::AttachTo(this, Shortcuts::Get<MasterPoolReference>()->PlayerHealthBar);
class HealthBar : public Component {
public:
    /// The bar starts full, at its authored size and in its resting colours, whatever its last owner did to it.
    static Ref<HealthBar> AttachTo(const Ref<IHealthEntity>& entity, const Ref<Object>& barTemplate);
    void ReturnToPool(const Ref<Object>& barTemplate);

    /// One step of the fill toward the owner's health.
    void Refresh();
    void ToggleHealthBarVisibility(bool visible) { Owner().SetActive(visible); }
    void OnDamageTaken();
    /// Shrinks it away. It stays bound until it is returned.
    void OnKilled();
    void ResetScale();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    void BuildDamageTween();
    void SetDamageFactor(float factor);

    bool m_displayTick = false;
    Ref<Renderer> m_meshRenderer;
    Color m_hitColor = Color::White();

    Ref<IHealthEntity> m_healthEntity;
    Tween m_damageTakenTween;
    Tween m_killTween;
    Vec3 m_originalScale{1};
    float m_lastHealth = 1;
    float m_healthVelocity = 0;
    int m_lastTickCount = -1;
};
