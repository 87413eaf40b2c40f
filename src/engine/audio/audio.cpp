/*
 * Forwards sound calls to the one Mixer system and keeps the muted state beside it. A handle holds
 * just the id of a voice and looks it up anew at each call, so once the voice has ended it finds
 * nothing and falls back to defaults. Stopping goes through the mixer's StopIf, which also gives
 * back the output channel.
 */
#include "engine/audio/audio.h"

#include "engine/audio/mixer.h"
#include "engine/audio/mute_state.h"
#include "engine/scene/object.h"

namespace {

struct MuteState final : EngineSystem {
    bool muted = false;
    Event<bool> changed;
};

Mixer& TheMixer() {
    return Engine::System<Mixer>();
}

Mixer::Voice* VoiceOf(int id) {
    return id == 0 ? nullptr : TheMixer().Find(id);
}

} // namespace

bool SoundHandle::IsPlaying() const {
    return VoiceOf(m_id) != nullptr;
}

float SoundHandle::BasePitch() const {
    const Mixer::Voice* voice = VoiceOf(m_id);
    return voice ? voice->basePitch : 1;
}

float SoundHandle::Pitch() const {
    const Mixer::Voice* voice = VoiceOf(m_id);
    return voice ? voice->pitch : 1;
}

void SoundHandle::SetPitch(float pitch) const {
    // A NaN or infinite pitch is ignored, as it would spoil the countdown in Mixer::Advance.
    if (Mixer::Voice* voice = VoiceOf(m_id); voice && std::isfinite(pitch))
        voice->pitch = pitch;
}

// The rate counts from the present fade: a voice at 0.5 that fades over 2 seconds loses 0.25 a
// second.
void SoundHandle::FadeOut(float seconds) const {
    if (seconds <= 0)
        Stop();
    else if (Mixer::Voice* voice = VoiceOf(m_id))
        voice->fadeRate = voice->fade / seconds;
}

void SoundHandle::Stop() const {
    if (IsPlaying())
        TheMixer().StopIf([this](const Mixer::Voice& voice) { return voice.id == m_id; });
}

namespace Audio {

SoundHandle Play(const SoundName& name, float volume, float pitch) {
    return TheMixer().Play(name, {.volume = volume, .pitch = pitch});
}

SoundHandle PlayAt(const SoundName& name, Vec3 position, float volume, float pitch) {
    return TheMixer().Play(name, {.position = position, .volume = volume, .pitch = pitch});
}

// The position is read at once, so the object must exist here; afterwards the mixer follows it.
SoundHandle PlayOn(const SoundName& name, const Ref<Object>& object, float volume, float pitch) {
    return TheMixer().Play(name,
                           {.position = object->Position(), .followed = object, .volume = volume, .pitch = pitch});
}

void StopAll(const SoundName& name) {
    // An unknown name gives null, which matches no voice, since Play starts none without a group.
    const SoundGroup* group = TheMixer().GroupNamed(name);
    TheMixer().StopIf([group](const Mixer::Voice& voice) { return voice.group == group; });
}

void StopAllOn(const Ref<Object>& object) {
    if (object)
        TheMixer().StopIf([&object](const Mixer::Voice& voice) { return voice.followed == object; });
}

int PlayingCount(const SoundName& name) {
    return TheMixer().CountOf(TheMixer().GroupNamed(name));
}

float MasterVolume() {
    return TheMixer().MasterVolume();
}

void SetMasterVolume(float volume) {
    TheMixer().SetMasterVolume(volume);
    MuteState& state = Engine::System<MuteState>();
    // The event fires only when the volume changes to or from zero. The state is stored first, so
    // a handler that calls IsMuted gets the new value.
    if (const bool muted = MasterVolume() == 0; std::exchange(state.muted, muted) != muted)
        state.changed(muted);
}

bool IsMuted() {
    return Engine::System<MuteState>().muted;
}

Event<bool>& OnMuteChanged() {
    return Engine::System<MuteState>().changed;
}

void SetPaused(bool paused) {
    TheMixer().SetPaused(paused);
}

bool IsPaused() {
    return TheMixer().IsPaused();
}

void Prepare() {
    TheMixer();
}

std::vector<std::string> TakePlayedNames() {
    return TheMixer().TakePlayedNames();
}

} // namespace Audio
