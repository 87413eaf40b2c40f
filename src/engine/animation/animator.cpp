/*
 * Turns requests by state name into a layer and a state index for the state machine, which holds
 * the parameters and the playback. Each update advances that machine, applies its pose through the
 * binding and only then hands out the notices gathered on the way. The rest reaches the machine
 * through `Machine()`, which first brings it in line with the current controller.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animation_system.h"
#include "engine/animation/pose_binding.h"
#include "engine/animation/state_machine.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(Animator);
REGISTER_SHORTHAND("animator", Animator, "controller");

namespace {

// The first layer that has the state wins when any layer will do. A null controller gives -1.
int FindLayer(const AnimatorController* controller, std::string_view state, int wanted) {
    for (int i = 0; controller && i < std::ssize(controller->Layers()); ++i) {
        if ((wanted == Animator::kAnyLayer || wanted == i) && controller->Layers()[i].FindState(state) >= 0)
            return i;
    }
    return -1;
}

} // namespace

Animator::Animator() : m_machine(std::make_unique<StateMachine>()), m_binding(std::make_unique<PoseBinding>()) {}
Animator::~Animator() = default;

void Animator::Describe(Fields& fields) {
    fields.Optional("controller", m_controller);
    fields.Optional("speed", m_speed);
    fields.Optional("unscaled", m_unscaled);
}

void Animator::OnEnable() {
    AnimationSystem<Animator>::Add(*this);
}

void Animator::OnDisable() {
    // What comes out of a pool starts afresh; an animator that is only switched off goes on where it was.
    if (!Owner().IsActive())
        Machine().RestartStates();
}

// The controller can also change through `Describe`, so the machine is compared with it on each
// access rather than told once.
StateMachine& Animator::Machine() const {
    if (m_machine->Controller() != m_controller.Get())
        m_machine->SetController(m_controller);
    return *m_machine;
}

void Animator::SetController(const Ref<AnimatorController>& controller) {
    m_controller = controller;
    Machine();
}

void Animator::SetFloat(std::string_view name, float value) {
    Machine().SetParameter(name, value);
}

// The exponential makes the result independent of the frame rate: with 0.1 for `dampSeconds`, one
// step of 0.1 s covers about 63% of the gap, and so do two of 0.05 s. Without damping the share is
// 1, which sets the value at once.
void Animator::SetFloat(std::string_view name, float value, float dampSeconds, float delta) {
    SetFloat(name, Math::Lerp(GetFloat(name), value, dampSeconds > 0 ? 1 - std::exp(-delta / dampSeconds) : 1));
}

float Animator::GetFloat(std::string_view name) const {
    return Machine().Parameter(name);
}

bool Animator::HasState(std::string_view state, int layer) const {
    return FindLayer(m_controller.Get(), state, layer) >= 0;
}

int Animator::RequireLayer(std::string_view state, int layer) const {
    layer = FindLayer(m_controller.Get(), state, layer);
    if (layer < 0)
        Log::Error("{}: the animator has no state \"{}\"", Owner().Path(), state);
    return layer;
}

void Animator::Play(std::string_view state, int layer, float normalizedTime) {
    if (layer = RequireLayer(state, layer); layer >= 0)
        Machine().Play(layer, m_controller->Layers()[layer].FindState(state), std::max(0.0f, normalizedTime));
}

void Animator::CrossFade(std::string_view state, float seconds, int layer) {
    if (layer = RequireLayer(state, layer); layer < 0)
        return;
    // Compared with the destination rather than the current state, so that asking again on every
    // frame does not restart a running fade.
    if (const int index = m_controller->Layers()[layer].FindState(state); index != Machine().Destination(layer))
        Machine().CrossFade(layer, index, seconds);
}

void Animator::CrossFadeNormalized(std::string_view state, float share, int layer) {
    // The layer is settled first, because the length has to come from the layer that will fade.
    if (layer = RequireLayer(state, layer); layer >= 0)
        CrossFade(state, share * CurrentState(layer).length, layer);
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
    return Machine().Current(layer);
}

AnimatorStateInfo Animator::NextState(int layer) const {
    return Machine().Next(layer);
}

void Animator::Rebind() {
    Machine().RestartStates();
    Machine().ResetParameters();
}

void Animator::Animate() {
    Update(m_unscaled ? Time::UnscaledDelta() : Time::Delta());
}

void Animator::Update(float seconds) {
    if (!m_controller)
        return;
    // Bound as late as this, because a model makes its joints when it is created.
    if (m_boundController != m_controller) {
        m_boundController = m_controller;
        m_binding->Bind(Owner(), *m_controller);
    }
    // A negative speed holds the animation still instead of playing it backwards. This call also
    // syncs the machine, so `m_machine` can be used directly below.
    Machine().Advance(std::max(0.0f, seconds * m_speed));
    m_binding->Apply(m_machine->Pose());
    DeliverNotices();
}

void Animator::DeliverNotices() {
    // A receiver that calls `Update` only adds to the list that is being walked.
    if (std::exchange(m_delivering, true))
        return;
    std::vector<StateMachine::Notice>& notices = m_machine->Notices();
    for (size_t i = 0; i < notices.size() && !Owner().IsDestroyed(); ++i) {
        // A copy, because a receiver may add notices and so move the list's storage.
        const StateMachine::Notice notice = notices[i];
        try {
            if (notice.event) {
                notice.event->Send(Owner());
                OnClipEvent(*notice.event);
            } else {
                for (const auto& behaviour : notice.state->behaviours)
                    ((*behaviour).*notice.hook)(*this, notice.info, notice.layer);
            }
        } catch (...) {
            // Caught for each notice, so one failing receiver neither stops the later ones nor
            // leaves `m_delivering` set.
            Log::Exception(Owner().Path());
        }
    }
    notices.clear();
    m_delivering = false;
}
