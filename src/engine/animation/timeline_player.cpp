/*
 * Drives a private state machine from a single timeline and copies its pose onto the objects below
 * the owner. `Play` and `Stop` only set the playing flag and the machine's position; `Animate`
 * moves time on, shows the pose, then sends clip events and finally `OnFinished`. The binding is
 * made on the first pose shown, so a player that never ran has touched no object.
 */
#include "engine/animation/timeline_player.h"

#include "engine/animation/animation_system.h"
#include "engine/animation/pose_binding.h"
#include "engine/animation/state_machine.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(TimelinePlayer);

TimelinePlayer::TimelinePlayer() : m_machine(std::make_unique<StateMachine>()) {}
TimelinePlayer::~TimelinePlayer() = default;

void TimelinePlayer::Describe(Fields& fields) {
    fields.Required("timeline", m_timeline);
    fields.Optional("playOnEnable", m_playOnEnable);
    fields.Optional("unscaled", m_unscaled);
    fields.Operation("Play", this, &TimelinePlayer::Play);
    fields.Operation("Pause", this, &TimelinePlayer::Pause);
    fields.Operation("Stop", this, &TimelinePlayer::Stop);
}

void TimelinePlayer::OnEnable() {
    AnimationSystem<TimelinePlayer>::Add(*this);
    if (m_playOnEnable) {
        m_machine->RestartStates();
        Play();
    }
}

float TimelinePlayer::Seconds() const {
    return m_timeline->Clips().front().SecondsAt(m_machine->Current(0).normalizedTime);
}

void TimelinePlayer::Play() {
    if (!m_machine->Controller())
        m_machine->SetController(m_timeline);
    // At or past the end there is nothing left to resume, so it rewinds; after a pause the
    // position is short of the end and is kept.
    if (Seconds() >= m_timeline->Clips().front().length)
        m_machine->RestartStates();
    m_playing = true;
}

void TimelinePlayer::Stop() {
    m_playing = false;
    m_machine->RestartStates();
    if (m_binding)
        ShowPose();
}

void TimelinePlayer::ShowPose() {
    if (!m_binding) {
        m_binding = std::make_unique<PoseBinding>();
        m_binding->Bind(Owner(), *m_timeline);
    }
    m_binding->Apply(m_machine->Pose());
}

void TimelinePlayer::Animate() {
    if (!m_playing)
        return;
    m_machine->Advance(m_unscaled ? Time::UnscaledDelta() : Time::Delta());
    ShowPose();
    const Clip& clip = m_timeline->Clips().front();
    const bool finished = !clip.loop && Seconds() >= clip.length;
    // Settled before any callback runs, so that a handler calling `Play` or `Stop` has the last
    // word.
    m_playing = !finished;
    // Takes the list out of the machine, leaving it empty for notices that handlers cause. Calls
    // to state behaviours carry no event and are dropped.
    for (const StateMachine::Notice& notice : std::exchange(m_machine->Notices(), {})) {
        if (notice.event)
            notice.event->Send(Owner());
    }
    if (finished)
        Log::Guard(Owner().Path(), OnFinished);
}
