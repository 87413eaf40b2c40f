#include "screens/hud/boss_call.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/canvas/canvas.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(BossCall);

namespace {

constexpr float kTrauma = 0.6f;
constexpr float kSlamSeconds = 0.25f;
constexpr float kReadSeconds = 1.1f;
constexpr float kFadeSeconds = 0.3f;
constexpr float kSlamScale = 1.5f;

} // namespace

void BossCall::Describe(Fields& fields) {
    fields.Required("m_band", m_band);
    fields.Required("m_name", m_name);
    fields.Required("m_shakeProfile", m_shakeProfile);
}

void BossCall::OnStart() {
    m_band->Owner().SetActive(false);
    Shortcuts::Get<CrowdController>()->OnBossArrivedEvent.Add(this, &BossCall::OnBossArrived);
}

void BossCall::OnBossArrived(ZombieInfo& boss) {
    if (std::ranges::find(m_uncalled, boss.ZombieType) != m_uncalled.end())
        return;
    m_uncalled.push_back(boss.ZombieType);
    if (!m_call)
        m_call = StartRoutine(Call());
}

Routine BossCall::Call() {
    const Ref<Object> band = m_band->Owner();
    while (!m_uncalled.empty()) {
        m_name->SetKey("ui_boss_call_" + Strings::ToLower(EnumName(m_uncalled.front())));
        m_uncalled.erase(m_uncalled.begin());
        band->SetActive(true);
        m_band->SetAlpha(1);
        m_shakeProfile->AddTrauma(kTrauma);
        co_await Tween::Scale(m_name->Owner(), 1, kSlamSeconds).From(kSlamScale).Ease(Ease::OutBack);
        co_await Seconds(kReadSeconds);
        co_await Tween::Value(this, 1, 0, kFadeSeconds, [this](float alpha) { m_band->SetAlpha(alpha); });
        band->SetActive(false);
    }
}
