#include "world/defences/defender_holder.h"

#include "core/time/behaviour_ext.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/defences/defender.h"

namespace {

constexpr float kSwapSeconds = 0.3f;
/// Long enough for a turret's panel to go and come back.
constexpr float kGuardSeconds = 1.4f;
constexpr std::string_view kGuardView = "TapGuard";

} // namespace

void DefenderHolder::Describe(Fields& fields) {
    UpgradeTrigger::Describe(fields);
    fields.Required("m_uniqueId", m_uniqueId);
    fields.Optional("m_upgradeFX", m_upgradeFX);
    fields.Optional("m_upgradeSound", m_upgradeSound);
}

void DefenderHolder::Raise(Defender& defender, float restAngle) const {
    Object& object = defender.Owner();
    Tween::Scale(object, object.LocalScale(), kSwapSeconds).From(0).Ease(Ease::OutBack);
    defender.Setup(m_currentLevel, Math::AngleAxis(restAngle, Math::kUp));
}

void DefenderHolder::Replace(Defender& defender, std::function<void()> spawnNext) {
    if (m_upgradeFX)
        m_upgradeFX->Play();
    Audio::PlayAt(m_upgradeSound, Position());
    GuardStartButton();
    if (std::exchange(m_isReplacing, true))
        return;
    const Ref<Object> old = defender.Owner();
    Tween::KillAll(old);
    Tween::Scale(old, 0, kSwapSeconds).Ease(Ease::InBack).Link(this).OnComplete([this, old, spawnNext] {
        m_isReplacing = false;
        old->Destroy();
        spawnNext();
    });
}

void DefenderHolder::GuardStartButton() {
    UIViewManager::ShowView(kGuardView, true);
    m_guarding.Stop();
    m_guarding = BehaviourExt::InvokeAfter(this, kGuardSeconds, [] { UIViewManager::HideView(kGuardView, true); });
}
