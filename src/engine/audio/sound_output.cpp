/*
 * Plays sound groups through OpenAL and renders their takes ahead of time. `Open` hands a device
 * and a context to an `OpenAlOutput`, whose worker only synthesises and makes no OpenAL calls.
 * `Start` takes a free channel and the take's buffer; if the worker has not finished that take,
 * the caller waits for it or renders it itself. `Release` gives the channel back, but it is reused
 * only once its source has stopped, which takes a cut one at most four calls of `Update`.
 */
#include "engine/audio/sound_output.h"

#include "engine/audio/synth.h"
#include "engine/platform/muted_error_stream.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>
#include <thread>

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace {

constexpr int kChannelCount = 64;
constexpr size_t kLoopRampSamples = kSampleRate / 50;
constexpr int kCutFrames = 4; ///< The device ramps a change of gain over one of its own periods, which is shorter.

/// One rendering of a group. Whichever thread wants it first makes it.
class Take {
public:
    void Render(const SoundRecipe& recipe, int index) {
        std::call_once(m_rendered, [&] {
            // `Synthesise` bends peaks to stay within 0.95, so the product is at most 31128 and
            // fits into 16 bits.
            for (const float sample : Synthesise(recipe, static_cast<uint32_t>(index)))
                m_samples.push_back(static_cast<int16_t>(sample * INT16_MAX));
        });
    }

    /// Main thread only.
    ALuint Buffer(const SoundRecipe& recipe, int index) {
        if (m_buffer == 0) {
            Render(recipe, index);
            const size_t ramp = recipe.loop > 0 ? AddRamp() : 0;
            alGenBuffers(1, &m_buffer);
            alBufferData(m_buffer, AL_FORMAT_MONO16, m_samples.data(),
                         static_cast<ALsizei>(m_samples.size() * sizeof(int16_t)), kSampleRate);
            // Counted in samples, and accepted by OpenAL only while no source holds the buffer. A
            // loop of 1 second gives a buffer of 1.02: the first 0.02 play once, then the rest
            // repeats.
            const std::array loop{static_cast<ALint>(ramp), static_cast<ALint>(m_samples.size())};
            alBufferiv(m_buffer, AL_LOOP_POINTS_SOFT, loop.data());
            m_samples = std::vector<int16_t>();
        }
        return m_buffer;
    }

    void DeleteBuffer() { alDeleteBuffers(1, &m_buffer); }

private:
    /// Leads into a loop with its own end, faded in, since it may start at any height. Returns how long that takes.
    size_t AddRamp() {
        const size_t count = std::min(kLoopRampSamples, m_samples.size());
        std::vector<int16_t> ramp(m_samples.end() - static_cast<std::ptrdiff_t>(count), m_samples.end());
        // Multiplies before it divides, since `i / count` alone would be 0 in whole numbers.
        // Halfway, a sample of 8000 becomes 4000.
        for (size_t i = 0; i < count; ++i)
            ramp[i] = static_cast<int16_t>(ramp[i] * static_cast<int>(i) / static_cast<int>(count));
        m_samples.insert(m_samples.begin(), ramp.begin(), ramp.end());
        return count;
    }

    std::once_flag m_rendered;
    std::vector<int16_t> m_samples;
    ALuint m_buffer = 0;
};

class OpenAlOutput final : public SoundOutput {
public:
    OpenAlOutput(ALCdevice* device, ALCcontext* context, const SoundBank::Groups& library)
        : m_device(device), m_context(context) {
        alcMakeContextCurrent(context);
        alDistanceModel(AL_NONE);
        for (Channel& channel : m_channels)
            alGenSources(1, &channel.source);
        // A `Take` holds a `once_flag` and cannot move, so each vector gets its full size at once.
        // The worker starts only when the map is complete, and nothing is added later, so both
        // threads can look up takes without a lock.
        for (const auto& [name, group] : library)
            m_takes.try_emplace(&group, group.takes);
        m_renderer = std::jthread([this](const std::stop_token& stop) { RenderAll(stop); });
    }

    ~OpenAlOutput() override {
        // The order counts. Assigning an empty thread stops and joins the worker, which uses the
        // takes. Sources go before buffers, as OpenAL refuses to delete a buffer that a source
        // holds, and the context goes before its device.
        m_renderer = {};
        for (Channel& channel : m_channels)
            alDeleteSources(1, &channel.source);
        for (auto& [group, takes] : m_takes)
            std::ranges::for_each(takes, &Take::DeleteBuffer);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(m_context);
        alcCloseDevice(m_device);
    }

    int Start(const SoundGroup& group, int take, const Levels& levels) override {
        const auto free = std::ranges::find_if(m_channels, &Channel::IsFree);
        if (free == m_channels.end())
            return kNoChannel;
        // The reset below also drops a countdown left by a cut, which would otherwise stop the new
        // sound.
        const int channel = static_cast<int>(free - m_channels.begin());
        *free = {.source = free->source, .taken = true};
        alSourcei(free->source, AL_BUFFER, static_cast<ALint>(m_takes.at(&group).at(take).Buffer(group, take)));
        alSourcei(free->source, AL_LOOPING, group.loop > 0);
        Adjust(channel, levels);
        // Rewinding puts the source into its initial state, by which `SetPaused` recognises a
        // sound started during a pause and plays it afterwards.
        alSourceRewind(free->source);
        if (!m_paused)
            alSourcePlay(free->source);
        return channel;
    }

    void Adjust(int channel, const Levels& levels) override {
        const ALuint source = m_channels.at(channel).source;
        alSourcef(source, AL_GAIN, levels.gain);
        alSourcef(source, AL_PITCH, levels.pitch);
        // Without a distance model the position gives only a direction. A pan of 1 lies as far
        // right as ahead, so at 45 degrees.
        alSource3f(source, AL_POSITION, levels.pan, 0, -1);
    }

    void Release(int index, bool cut) override {
        Channel& channel = m_channels.at(index);
        channel.taken = false;
        if (cut) {
            alSourcef(channel.source, AL_GAIN, 0);
            // Three updates count this down to 1 and the fourth stops the source. Until then it
            // runs on at gain 0, and `IsFree` holds the channel back.
            channel.framesToStop = kCutFrames;
        }
    }

    // The device itself goes on. To pause it is to ask the sound server, which may never answer.
    void SetPaused(bool paused) override {
        m_paused = paused;
        for (const Channel& channel : m_channels) {
            const ALint state = channel.State();
            if (paused)
                alSourcePause(channel.source);
            else if (state == AL_PAUSED || (state == AL_INITIAL && channel.taken))
                alSourcePlay(channel.source);
        }
    }

    bool IsConnected() const override {
        // Starts as true, so that a query that yields nothing counts as connected.
        ALCint connected = ALC_TRUE;
        alcGetIntegerv(m_device, ALC_CONNECTED, 1, &connected);
        return connected != ALC_FALSE;
    }

    void Update() override {
        for (Channel& channel : m_channels) {
            if (channel.framesToStop == 1)
                alSourceStop(channel.source);
            if (channel.framesToStop > 0)
                --channel.framesToStop;
        }
    }

    void Capture(std::span<float> samples) override {
        // OpenAL counts frames of two floats here: a span of 1024 is 512 frames.
        alcRenderSamplesSOFT(m_device, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
    }

private:
    struct Channel {
        ALuint source = 0;
        bool taken = false;
        int framesToStop = 0;

        ALint State() const {
            ALint state = AL_STOPPED;
            alGetSourcei(source, AL_SOURCE_STATE, &state);
            return state;
        }
        bool IsFree() const { return !taken && State() != AL_PLAYING && State() != AL_PAUSED; }
    };

    void RenderAll(const std::stop_token& stop) {
        for (auto& [group, takes] : m_takes) {
            for (int take = 0; take < group->takes && !stop.stop_requested(); ++take)
                takes[take].Render(*group, take);
        }
    }

    ALCdevice* m_device;
    ALCcontext* m_context;
    std::array<Channel, kChannelCount> m_channels;
    std::map<const SoundGroup*, std::vector<Take>> m_takes;
    bool m_paused = false;
    std::jthread m_renderer;
};

ALCdevice* OpenDefaultDevice() {
    const MutedErrorStream quiet;
    return alcOpenDevice(nullptr);
}

} // namespace

std::unique_ptr<SoundOutput> SoundOutput::Open(const SoundBank::Groups& library, Target target) {
    ALCdevice* device = target == Target::Device ? OpenDefaultDevice() : alcLoopbackOpenDeviceSOFT(nullptr);
    if (!device)
        return nullptr;
    std::vector<ALCint> settings{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE,   ALC_HRTF_SOFT, ALC_FALSE,
                                 ALC_FREQUENCY,           kSampleRate};
    // A loopback device has no format of its own, so the context must name one.
    if (target == Target::Memory)
        settings.insert(settings.end(),
                        {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT});
    settings.push_back(0);
    ALCcontext* context = alcCreateContext(device, settings.data());
    if (!context) {
        alcCloseDevice(device);
        return nullptr;
    }
    return std::make_unique<OpenAlOutput>(device, context, library);
}
