#pragma once

#include "engine/audio/sound_bank.h"

#include <memory>
#include <span>

/// The way to the loudspeaker: renders the takes of a library on a worker and plays them on numbered channels through
/// a limiter, so that no pile of sounds can clip.
class SoundOutput {
public:
    enum class Target {
        Device,
        Memory, ///< Mixes only when `Capture` asks, for measuring.
    };
    struct Levels {
        float gain = 1;
        float pitch = 1;
        float pan = 0; ///< From -1, left, to 1.
    };
    static constexpr int kNoChannel = -1;

    /// Null when there is no device. The library must outlive the output.
    static std::unique_ptr<SoundOutput> Open(const SoundBank::Groups& library, Target target);
    virtual ~SoundOutput() = default;

    /// The channel is the caller's until it is released.
    virtual int Start(const SoundGroup& group, int take, const Levels& levels) = 0;
    virtual void Adjust(int channel, const Levels& levels) = 0;
    /// With `cut`, silences the channel without a click; otherwise the last of its sound plays out.
    virtual void Release(int channel, bool cut) = 0;
    virtual void SetPaused(bool paused) = 0;
    /// False for good once the device has gone away.
    virtual bool IsConnected() const = 0;
    /// Once a frame.
    virtual void Update() = 0;
    /// Fills the buffer with the next stereo samples of `Target::Memory`.
    virtual void Capture(std::span<float> samples) = 0;
};
