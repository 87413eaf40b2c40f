#include "screens/travel/world_recap.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/widgets/object_in_ui.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(WorldRecapCounter);
REGISTER_COMPONENT(WorldRecapMap);
REGISTER_COMPONENT(WorldRecap);

namespace {

constexpr int kHelicopterRenderOrder = 803;
constexpr float kRouteDelaySeconds = 1.3f;
constexpr float kRouteSteps = 60; ///< One to a frame, for a second.

void RaisePitch(const SoundHandle& sound, float share, float maxPitch) {
    sound.SetPitch(Math::Lerp(sound.BasePitch(), maxPitch, std::min(share, 1.0f)));
}

} // namespace

void WorldRecapCounter::Describe(Fields& fields) {
    fields.Required("m_counter", m_counter);
    fields.Optional("m_subTitle", m_subTitle);
    fields.Required("m_colorOverCounter", m_colorOverCounter);
    fields.Optional("m_counterDuration", m_counterDuration);
    fields.Optional("m_delay", m_delay);
    fields.Optional("m_sound", m_sound);
    fields.Optional("m_hitSound", m_hitSound);
    fields.Optional("m_soundMaxPitch", m_soundMaxPitch);
    fields.Optional("OnCounted", OnCounted);
    fields.Operation("PlayHitSound", this, &WorldRecapCounter::PlayHitSound);
}

void WorldRecapCounter::OnDisable() {
    UIBehaviour::OnDisable();
    // The sound is a loop, and the player may leave in the middle of the count.
    m_playSoundResult.Stop();
}

void WorldRecapCounter::StartCounter(int target) {
    StopAllRoutines();
    m_playSoundResult.Stop();
    StartRoutine(Count(target));
}

Routine WorldRecapCounter::Count(int target) {
    ShowShare(0, target);
    co_await RealSeconds(m_delay);
    m_playSoundResult = Audio::Play(m_sound);
    for (float timer = 0; timer < m_counterDuration;) {
        timer += Time::UnscaledDelta();
        ShowShare(std::min(timer / m_counterDuration, 1.0f), target);
        co_await NextFrame();
    }
    ShowShare(1, target);
    std::exchange(m_playSoundResult, {}).Stop();
    OnCounted();
}

void WorldRecapCounter::ShowShare(float share, int target) {
    m_counter->SetText(std::to_string(static_cast<int>(static_cast<double>(share) * target)));
    m_counter->SetColor(m_colorOverCounter.Evaluate(share));
    RaisePitch(m_playSoundResult, share, m_soundMaxPitch);
}

void WorldRecapMap::Describe(Fields& fields) {
    fields.Required("m_worldProgresionSlider", m_worldProgresionSlider);
    fields.Required("m_worldProgressionText", m_worldProgressionText);
    fields.Optional("m_Sound", m_Sound);
    fields.Optional("m_soundMaxPitch", m_soundMaxPitch);
}

void WorldRecapMap::Setup() {
    const int flown = Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() + 1;
    const int flights = std::max(static_cast<int>(Shortcuts::Get<WorldList>()->WorldDefinitions.size()) - 1, 1);
    StartRoutine(Fill(Math::RoundToInt(static_cast<float>(flown) / static_cast<float>(flights) * 100)));
}

Routine WorldRecapMap::Fill(int percent) {
    ShowPercent(0);
    co_await RealSeconds(kRouteDelaySeconds);
    const auto end = static_cast<float>(percent);
    m_playSoundResult = Audio::Play(m_Sound);
    for (float timer = 0; timer < 1;) {
        timer += Time::UnscaledDelta();
        ShowPercent(std::min({m_worldProgresionSlider->Value() + end / kRouteSteps, end, 100.0f}));
        RaisePitch(m_playSoundResult, timer, m_soundMaxPitch);
        co_await NextFrame();
    }
    ShowPercent(end);
    std::exchange(m_playSoundResult, {}).Stop();
}

void WorldRecapMap::ShowPercent(float percent) {
    m_worldProgresionSlider->SetValue(percent);
    m_worldProgressionText->SetTextFast("ui_worldprogression", static_cast<int>(percent));
}

void WorldRecap::Describe(Fields& fields) {
    fields.Required("m_helicoAnchor", m_helicoAnchor);
    fields.Required("m_worldTMP", m_worldTMP);
    fields.Required("m_cloudFX", m_cloudFX);
    fields.Required("m_zombieKilledCounter", m_zombieKilledCounter);
    fields.Required("m_goldEarnedCounter", m_goldEarnedCounter);
    fields.Required("m_gemEarnedCounter", m_gemEarnedCounter);
    fields.Required("m_worldRecapMap", m_worldRecapMap);
    fields.Operation("GoToNextWorld", this, &WorldRecap::GoToNextWorld);
}

void WorldRecap::Setup(const Ref<Object>& helico) {
    const WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    m_worldTMP->SetTextFast("ui_world_number", worlds.GetCurrentWorldIndex() + 1);
    ShowHelicopter(*helico);
    m_worldRecapMap->Setup();
    m_cloudFX->Stop(ParticleStop::StopEmittingAndClear);
    m_cloudFX->Play();

    const WorldData& record = worlds.CurrentWorldData();
    m_zombieKilledCounter->StartCounter(record.KillCount);
    m_goldEarnedCounter->StartCounter(record.MoneyEarned);
    m_gemEarnedCounter->StartCounter(record.GemEarned);
    m_isWaiting = true;
}

void WorldRecap::ShowHelicopter(Object& helico) const {
    helico.GetOrAddComponent<ObjectInUI>()->SetRenderOrder(kHelicopterRenderOrder);
    Animator& animator = *helico.GetComponent<Animator>();
    animator.SetUnscaled(true);
    animator.Play("HelicoIdle");
    helico.SetParent(m_helicoAnchor);
    helico.SetLocalPosition(Vec3(0));
    helico.SetLocalScale(1);
    helico.SetLocalEulerAngles({0, 90, 0});
}

void WorldRecap::GoToNextWorld() {
    if (std::exchange(m_isWaiting, false))
        Shortcuts::Get<PlayerController>()->GoToNextWorldFromWorldRecapScreen();
}
