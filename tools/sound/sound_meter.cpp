/*
 * Measures loudness in LUFS in the manner of ITU-R BS.1770. Add weights each sample by two filters
 * in turn and gathers the power into steps of a tenth of a second. Blocks joins these into
 * overlapping stretches, from which Loudness takes a gated average and Loudest the highest.
 */
#include "sound_meter.h"

#include "engine/audio/synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

constexpr std::size_t kStepFrames = kSampleRate / 10;
constexpr std::size_t kBlockSteps = 4;
constexpr double kSilence = -100;

double ToLufs(double power) {
    // The logarithm of zero is minus infinity, so silence gets a floor of its own. A power of 1
    // gives -0.691.
    return power > 0 ? std::max(10 * std::log10(power) - 0.691, kSilence) : kSilence;
}

double Mean(const std::vector<double>& values) {
    return values.empty() ? 0 : std::reduce(values.begin(), values.end()) / static_cast<double>(values.size());
}

} // namespace

SoundMeter::SoundMeter() : m_weighting{HeadShelf(), BassCut()} {}

// Worked out from the sample rate, so the curve keeps its place in hertz if the rate changes.
SoundMeter::Stage SoundMeter::HeadShelf() {
    constexpr double kHertz = 1681.974, kQuality = 0.707175;
    const double k = std::tan(std::numbers::pi * kHertz / kSampleRate);
    const double gain = std::pow(10, 3.99984 / 20);
    const double middle = std::pow(gain, 0.499667) * k / kQuality;
    const double scale = 1 + k / kQuality + k * k;
    return {.b = {(gain + middle + k * k) / scale, 2 * (k * k - gain) / scale, (gain - middle + k * k) / scale},
            .a = {2 * (k * k - 1) / scale, (1 - k / kQuality + k * k) / scale}};
}

SoundMeter::Stage SoundMeter::BassCut() {
    constexpr double kHertz = 38.13547, kQuality = 0.500327;
    const double k = std::tan(std::numbers::pi * kHertz / kSampleRate);
    const double scale = 1 + k / kQuality + k * k;
    return {.b = {1, -2, 1}, .a = {2 * (k * k - 1) / scale, (1 - k / kQuality + k * k) / scale}};
}

double SoundMeter::Stage::operator()(int channel, double sample) {
    // Each channel has its own memory; sharing it would mix the ears.
    auto& [first, second] = memory[channel];
    const double out = b[0] * sample + first;
    first = b[1] * sample - a[0] * out + second;
    second = b[2] * sample - a[1] * out;
    return out;
}

void SoundMeter::Add(std::span<const float> samples) {
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const int channel = static_cast<int>(i % 2);
        m_peak = std::max(m_peak, std::abs(samples[i]));
        m_clipped += std::abs(samples[i]) >= 1;
        const double heard = m_weighting[1](channel, m_weighting[0](channel, samples[i]));
        m_power += heard * heard;
        // A frame is complete at its right sample. The power of both ears is added and divided by
        // frames, not samples, so the same sound in both is 3 dB louder than in one.
        if (channel == 1 && ++m_frames % kStepFrames == 0)
            m_steps.push_back(std::exchange(m_power, 0) / kStepFrames);
    }
}

float SoundMeter::Seconds() const {
    return static_cast<float>(m_frames) / kSampleRate;
}

std::vector<double> SoundMeter::Blocks() const {
    std::vector<double> blocks;
    // Six steps give three blocks, ending at steps 4, 5 and 6; fewer than four give none.
    for (std::size_t end = kBlockSteps; end <= m_steps.size(); ++end) {
        const auto last = m_steps.begin() + static_cast<std::ptrdiff_t>(end);
        blocks.push_back(std::reduce(last - kBlockSteps, last) / kBlockSteps);
    }
    return blocks;
}

float SoundMeter::Loudness() const {
    constexpr double kInaudible = -70; ///< LUFS.
    std::vector<double> blocks = Blocks();
    std::erase_if(blocks, [](double power) { return ToLufs(power) <= kInaudible; });
    // Near silence goes first, or it would drag down this mean. Powers of 0.1, 0.1 and 0.001
    // average 0.067, so the limit is 0.0067 and the third is dropped.
    const double lull = Mean(blocks) / 10;
    std::erase_if(blocks, [lull](double power) { return power <= lull; });
    return static_cast<float>(ToLufs(Mean(blocks)));
}

float SoundMeter::Loudest() const {
    const std::vector<double> blocks = Blocks();
    return static_cast<float>(ToLufs(blocks.empty() ? 0 : *std::ranges::max_element(blocks)));
}

float SoundMeter::Peak() const {
    // A peak of 0.5 gives about -6 dB.
    return m_peak > 0 ? std::max(20 * std::log10(m_peak), static_cast<float>(kSilence)) : static_cast<float>(kSilence);
}
