#include "engine/audio/synth.h"

#include "engine/audio/sound_recipe.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>
#include <span>

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kStep = 1.0f / kSampleRate;
constexpr size_t kControlBlock = 16;  ///< Samples between updates of sweeps and filters.
constexpr float kLoopOverlap = 0.08f; ///< Seconds of a loop's tail that are faded into its head.
constexpr float kTargetLoudness = 0.25f;
constexpr float kPeakKnee = 0.5f; ///< What rises above it is bent towards the ceiling.
constexpr float kPeakCeiling = 0.95f;

size_t SamplesIn(float seconds) {
    return static_cast<size_t>(seconds * kSampleRate);
}

float Ratio(float semitones) {
    return std::exp2(semitones / 12);
}

float Sine(float turns) {
    return std::sin(2 * kPi * turns);
}

class Noise {
public:
    explicit Noise(uint32_t seed) : m_bits(seed) {}

    /// Uniform in [-1, 1].
    float operator()() { return static_cast<float>(m_bits()) * (2.0f / 4294967295.0f) - 1; }

private:
    std::mt19937 m_bits;
};

/// A state-variable filter, which stays stable while its cutoff is swept.
class Filter {
public:
    struct Bands {
        float low, band, high;
    };

    void Tune(float hz, float resonance) {
        m_gain = std::tan(kPi * std::clamp(hz * kStep, 0.0002f, 0.45f));
        m_damping = 1 / resonance;
        m_scale = 1 / (1 + m_gain * (m_gain + m_damping));
    }

    Bands operator()(float input) {
        const float high = (input - (m_damping + m_gain) * m_first - m_second) * m_scale;
        const float band = m_gain * high + m_first;
        const float low = m_gain * band + m_second;
        m_first = m_gain * high + band;
        m_second = m_gain * band + low;
        return {low, band * m_damping, high};
    }

private:
    float m_gain = 0, m_damping = 1, m_scale = 1, m_first = 0, m_second = 0;
};

/// Rounds off the jump of a saw or square wave, which would otherwise alias into a whistle.
float EdgeCorrection(float phase, float step) {
    if (phase < step) {
        const float t = phase / step;
        return 2 * t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + 2 * t + 1;
    }
    return 0;
}

class Oscillator {
public:
    Oscillator(const SoundLayer& layer, Noise& noise) : m_layer(layer), m_noise(noise) {}

    /// `level` is the note's envelope: like a struck bar, a modulated tone mellows as it fades.
    float operator()(float hz, float level) {
        const float step = std::min(hz * kStep, 0.45f);
        m_phase += step;
        m_phase -= std::floor(m_phase);
        switch (m_layer.wave) {
        case Wave::Sine:
            return Sine(m_phase + Modulation(step, level));
        case Wave::Triangle:
            return 4 * std::abs(m_phase - 0.5f) - 1;
        case Wave::Saw:
            return Saw(m_phase, step);
        case Wave::Square:
            return Saw(m_phase, step) - Saw(std::fmod(m_phase + 0.5f, 1.0f), step);
        case Wave::Noise:
            return m_noise();
        case Wave::Crackle:
            m_spark = std::abs(m_noise()) < step ? 2 + m_noise() : m_spark * 0.985f;
            return m_spark * m_noise();
        }
        return 0;
    }

private:
    static float Saw(float phase, float step) { return 2 * phase - 1 - EdgeCorrection(phase, step); }

    float Modulation(float step, float level) {
        if (m_layer.fm.y == 0)
            return 0;
        m_modulatorPhase += step * m_layer.fm.x;
        m_modulatorPhase -= std::floor(m_modulatorPhase);
        return Sine(m_modulatorPhase) * m_layer.fm.y * level / (2 * kPi);
    }

    const SoundLayer& m_layer;
    Noise& m_noise;
    float m_phase = 0, m_modulatorPhase = 0, m_spark = 0;
};

/// The filters of one layer, in the order the signal meets them.
class FilterChain {
public:
    explicit FilterChain(const SoundLayer& layer) : m_layer(layer) {}

    void Tune(float progress, float detune) {
        constexpr float kVowelResonance = 5, kThroatHertz = 2500;
        m_low.Tune(m_layer.lowpass.At(progress) * detune, m_layer.resonance);
        m_high.Tune(m_layer.highpass.At(progress) * detune, m_layer.resonance);
        m_band.Tune(m_layer.bandpass.At(progress) * detune, m_layer.resonance);
        // Two resonances of a mouth rise and fall together between "oo" and "ah"; the throat's stays where it is.
        const float mouth = m_layer.vowel.At(progress) * detune;
        m_jaw.Tune(mouth, kVowelResonance);
        m_lips.Tune(mouth * 1.2f + 420, kVowelResonance);
        m_throat.Tune(kThroatHertz * detune, kVowelResonance);
    }

    float operator()(float sample) {
        if (m_layer.vowel)
            sample = 3 * m_jaw(sample).band + 2 * m_lips(sample).band + 3 * m_throat(sample).band;
        if (m_layer.lowpass)
            sample = m_low(sample).low;
        if (m_layer.highpass)
            sample = m_high(sample).high;
        if (m_layer.bandpass)
            sample = 2 * m_band(sample).band;
        return sample;
    }

private:
    const SoundLayer& m_layer;
    Filter m_low, m_high, m_band, m_jaw, m_lips, m_throat;
};

float Envelope(const SoundLayer& layer, float time) {
    if (time < layer.attack)
        return time / layer.attack;
    const float fading = time - layer.attack - layer.hold;
    if (fading <= 0)
        return 1;
    return std::pow(std::max(0.0f, 1 - fading / (layer.length - layer.attack - layer.hold)), layer.decay);
}

/// Adds one note of a layer to `out`, which is as long as the note. A steady note has no envelope.
void AddNote(std::span<float> out, const SoundLayer& layer, float transpose, float detune, bool steady, Noise& noise) {
    Oscillator oscillator(layer, noise);
    FilterChain filters(layer);
    float hz = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const float time = static_cast<float>(i) * kStep;
        if (i % kControlBlock == 0) {
            const float progress = static_cast<float>(i) / static_cast<float>(out.size());
            hz = layer.hz.At(progress) * detune * Ratio(transpose + layer.vibrato.y * Sine(time * layer.vibrato.x));
            filters.Tune(progress, detune);
        }
        float level = steady ? 1 : Envelope(layer, time);
        if (layer.tremolo.y > 0)
            level *= 1 - layer.tremolo.y * (0.5f - 0.5f * Sine(time * layer.tremolo.x + 0.25f));
        float sample = filters(oscillator(hz, level)) * level;
        if (layer.drive > 0)
            sample = std::tanh(sample * (1 + layer.drive));
        out[i] += sample * layer.gain;
    }
}

/// A small, dull room: parallel echoes of unrelated lengths that die away over the recipe's tail.
void AddRoom(std::vector<float>& samples, float amount, float tailSeconds) {
    constexpr std::array kDelays{0.0231f, 0.0297f, 0.0371f, 0.0437f, 0.0533f, 0.0619f};
    const std::vector<float> dry = samples;
    for (const float delay : kDelays) {
        std::vector<float> line(SamplesIn(delay));
        const float feedback = std::pow(0.003f, delay / tailSeconds);
        float dulled = 0;
        for (size_t i = 0; i < dry.size(); ++i) {
            float& slot = line[i % line.size()];
            dulled += 0.45f * (slot - dulled);
            samples[i] += dulled * amount * 0.4f;
            slot = dry[i] - dulled * feedback;
        }
    }
}

void RemoveRumble(std::vector<float>& samples) {
    Filter filter;
    filter.Tune(30, 0.7f);
    for (float& sample : samples)
        sample = filter(sample).high;
}

/// Fades what lies past `length` into the start, so that the end of a loop runs on into its beginning. A tone meets
/// itself there in step, and noise does not, so they need different fades to stay as loud as they are elsewhere.
void CloseLoop(std::vector<float>& samples, size_t length, bool isTonal) {
    const size_t overlap = std::min(samples.size() - length, length);
    for (size_t i = 0; i < overlap; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(overlap);
        const float head = isTonal ? share : std::sin(0.5f * kPi * share);
        const float tail = isTonal ? 1 - share : std::cos(0.5f * kPi * share);
        samples[i] = samples[i] * head + samples[length + i] * tail;
    }
    samples.resize(length);
}

void FadeEnd(std::vector<float>& samples) {
    const size_t count = std::min(samples.size(), SamplesIn(0.008f));
    for (size_t i = 0; i < count; ++i)
        samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(count);
}

/// The loudest tenth of a second, not counting the bass that ears and phones make little of.
float LoudnessOf(const std::vector<float>& samples) {
    const float smoothing = 1.0f / static_cast<float>(SamplesIn(0.05f));
    Filter weighting;
    weighting.Tune(150, 0.6f);
    float power = 0, loudest = 0;
    for (const float sample : samples) {
        const float heard = weighting(sample).high;
        power += (heard * heard - power) * smoothing;
        loudest = std::max(loudest, power);
    }
    return std::sqrt(loudest);
}

float RoundPeak(float sample) {
    constexpr float kRoom = kPeakCeiling - kPeakKnee;
    const float excess = std::abs(sample) - kPeakKnee;
    return excess <= 0 ? sample : std::copysign(kPeakKnee + kRoom * std::tanh(excess / kRoom), sample);
}

/// Scales the samples to the loudness that all recipes share. What a spiky sound loses by its rounded peaks is made up.
void Normalise(std::vector<float>& samples) {
    constexpr int kRounds = 4;
    const std::vector<float> original = samples;
    float gain = 1;
    for (int round = 0; round < kRounds; ++round) {
        const float loudness = LoudnessOf(samples);
        if (loudness <= 0)
            return;
        gain *= kTargetLoudness / loudness;
        std::ranges::transform(original, samples.begin(), [gain](float sample) { return RoundPeak(sample * gain); });
    }
}

bool IsTonal(const SoundLayer& layer) {
    return layer.wave != Wave::Noise && layer.wave != Wave::Crackle;
}

/// Adds all notes of a layer. One without a length goes on to the end.
void AddLayer(std::span<float> out, const SoundLayer& layer, float detune, Noise& noise) {
    const bool steady = layer.length <= 0;
    for (size_t note = 0; note < layer.notes.size(); ++note) {
        const size_t start = std::min(SamplesIn(layer.StartOf(note)), out.size());
        const size_t room = out.size() - start;
        const size_t count = steady ? room : std::min(room, SamplesIn(layer.length));
        AddNote(out.subspan(start, count), layer, layer.notes[note], detune, steady, noise);
    }
}

} // namespace

std::vector<float> Synthesise(const SoundRecipe& recipe, uint32_t take) {
    const bool isLoop = recipe.loop > 0;
    const size_t length = SamplesIn(recipe.Seconds());
    std::vector<float> samples(length + (isLoop ? SamplesIn(kLoopOverlap) : 0));
    std::vector<float> tones(isLoop ? samples.size() : 0); // Those of a loop, which are closed apart.
    Noise noise(take * 7919 + 1);
    for (const SoundLayer& layer : recipe.layers) {
        const float detune = take == 0 ? 1 : Ratio(noise() * recipe.detune);
        AddLayer(isLoop && IsTonal(layer) ? tones : samples, layer, detune, noise);
    }
    for (std::vector<float>* part : {&samples, &tones}) {
        if (recipe.room > 0)
            AddRoom(*part, recipe.room, recipe.tail);
        RemoveRumble(*part);
        if (isLoop)
            CloseLoop(*part, length, part == &tones);
        else
            FadeEnd(*part);
    }
    std::ranges::transform(tones, samples, samples.begin(), std::plus());
    Normalise(samples);
    return samples;
}
