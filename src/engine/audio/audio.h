#pragma once

#include "engine/audio/sound_name.h"
#include "engine/base/ref.h"
#include "engine/math/math.h"

#include <vector>

class Object;

/// A sound that was started. The handle may be empty or outlive its sound; its methods then do nothing.
class SoundHandle {
public:
    SoundHandle() = default;

    bool IsPlaying() const;
    /// The pitch that the sound started with, its random part included; 1 when it is not playing.
    float BasePitch() const;
    /// A factor of speed and frequency: 2 is an octave up.
    float Pitch() const;
    void SetPitch(float pitch) const;
    /// Fades over that many real seconds, then stops.
    void FadeOut(float seconds) const;
    void Stop() const;

private:
    friend class Mixer;

    explicit SoundHandle(int id) : m_id(id) {}

    int m_id = 0;
};

/// Plays the sound groups of `assets/sounds/` by name. A group that loops plays until it is stopped. Sounds run on real
/// time, and everything here behaves the same with and without a sound device.
///
/// A group limits how many of its sounds play at once and how closely they follow each other, so callers need not: a
/// sound that is left out gives an empty handle. An unknown name logs an error.
namespace Audio {

/// Plays it flat, in both ears.
SoundHandle Play(const SoundName& name, float volume = 1, float pitch = 1);
/// Plays it at a place, quieter the farther that is from the spot of floor that the main camera looks at.
SoundHandle PlayAt(const SoundName& name, Vec3 position, float volume = 1, float pitch = 1);
/// As `PlayAt`, following an object. A loop ends when the object is deactivated or destroyed.
SoundHandle PlayOn(const SoundName& name, const Ref<Object>& object, float volume = 1, float pitch = 1);

void StopAll(const SoundName& name);
void StopAllOn(const Ref<Object>& object);
int PlayingCount(const SoundName& name);

float MasterVolume();
void SetMasterVolume(float volume);
/// Holds every sound where it is. The application's own pause does so too, independently of this.
void SetPaused(bool paused);
bool IsPaused();

/// Opens the device, if the engine has sound, and starts rendering the library on a worker. The first use of any
/// function here would do it too, but at a worse moment than start-up.
void Prepare();
/// The groups played since the last call, each once, in the order that they were first played.
std::vector<std::string> TakePlayedNames();

} // namespace Audio
