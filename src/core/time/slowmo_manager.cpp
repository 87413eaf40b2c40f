/*
 * Slow motion is a tween on the pause manager's running time scale, and one tween slot is shared
 * by pulses and plain moves, so a new request replaces what was moving the scale. A pulse chains
 * two tweens, down and then back to 1, and holds its priority until the second completes.
 */
#include "core/time/slowmo_manager.h"

#include "core/shortcuts.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(SlowmoManager);

void SlowMoParameters::Describe(Fields& fields) {
    fields.Optional("TimeScale", TimeScale);
    fields.Optional("Attack", Attack);
    fields.Optional("Sustain", Sustain);
    fields.Optional("Decay", Decay);
    fields.Optional("Priority", Priority);
}

void SlowmoManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
}

void SlowmoManager::SlowMoPulse(float targetTimescale, float attack, float sustain, float decay, int priority) {
    // Only a strictly lower priority is turned away: during a pulse of 5, a request of 3 is
    // dropped, while 5 or 9 takes over. The idle value is the smallest int, so any priority passes
    // then.
    if (priority < m_lastSlowmoPriority)
        return;
    m_lastSlowmoPriority = priority;
    TweenTimeScale(targetTimescale, attack).Ease(Ease::OutCubic).OnComplete([this, sustain, decay] {
        // The sustain is not a tween of its own but the delay before the way back starts.
        TweenTimeScale(1, decay).Delay(sustain).Ease(Ease::InCubic).OnComplete([this] {
            m_lastSlowmoPriority = kNoPulse;
        });
    });
}

void SlowmoManager::SlowMoPulse(const SlowMoParameters& parameters) {
    SlowMoPulse(parameters.TimeScale, parameters.Attack, parameters.Sustain, parameters.Decay, parameters.Priority);
}

void SlowmoManager::SmoothTimeScale(float targetTimescale, float duration) {
    TweenTimeScale(targetTimescale, duration).Ease(Ease::OutCubic);
}

Tween SlowmoManager::TweenTimeScale(float target, float seconds) {
    // The old tween has to go first, or two would write the same scale. The new one runs unscaled
    // because it slows the very clock it would otherwise follow, and at scale 0 it would never
    // end.
    m_previousTweener.Kill();
    m_previousTweener = Tween::Property(QuillLibCoreShortcuts::Get<PauseManager>(), &PauseManager::RunningTimeScale,
                                        &PauseManager::SetRunningTimeScale, target, seconds)
                            .Unscaled()
                            .Link(this);
    return m_previousTweener;
}
