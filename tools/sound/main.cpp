/*
 * Plays sounds through the game's own mixer, a frame at a time, and prints a table of their
 * length, volume, loudness and peak. main starts the engine, which Measure needs for its mixer,
 * and settles which sounds to play. Measure then feeds the same captured samples to one meter
 * directly, to another through a model of a small loudspeaker, and to a wave file if a folder was
 * given.
 */
#include "engine/audio/mixer.h"
#include "engine/audio/synth.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "sound_meter.h"
#include "wave_file.h"

#include <cxxopts.hpp>
#include <fmt/format.h>

namespace {

constexpr float kRepeatedSeconds = 4; ///< That a loop or a burst of shots is heard for.

/// A loudspeaker as small as a phone's gives less and less below 600 Hz.
class SmallLoudspeaker {
public:
    // Samples alternate between left and right. The slopes keep their state from call to call, so
    // a sound cut into frames is filtered as one piece.
    std::vector<float> operator()(std::span<const float> samples) {
        std::vector<float> heard(samples.begin(), samples.end());
        for (std::size_t i = 0; i < heard.size(); ++i) {
            float in = heard[i];
            for (Slope& slope : m_slopes[i % 2]) {
                // The low part follows the input slowly and is then taken away, which leaves the
                // highs. Two such stages in a row make the fall twice as steep.
                slope.low += kFollowing * (in - slope.low);
                in -= slope.low;
            }
            heard[i] = in;
        }
        return heard;
    }

private:
    // Holds for one sample rate only: at 44100 a second, 1 - exp(-2π * 600 / 44100) is about
    // 0.082.
    static constexpr float kFollowing = 0.082f; ///< A cutoff of 600 Hz.
    struct Slope {
        float low = 0;
    };
    std::array<std::array<Slope, 2>, 2> m_slopes; ///< Two for each ear.
};

struct Options {
    std::vector<std::string> names;
    std::filesystem::path folder;
    double every = 0;
};

/// Plays it as the game does, in both ears, and prints a line of figures.
void Measure(const std::string& name, const SoundGroup& group, const Options& options) {
    SoundOutput& output = Engine::System<Mixer>().Record();
    SoundMeter meter, phone;
    SmallLoudspeaker loudspeaker;
    std::optional<WaveFile> file;
    if (!options.folder.empty())
        file.emplace(options.folder / (name + ".wav"));

    const bool isSustained = group.loop > 0 || options.every > 0;
    // The extra half second takes even the shortest sound past the 0.4 s that the meter needs for
    // its first block.
    const double seconds = isSustained ? kRepeatedSeconds : group.Seconds() + 0.5;
    double next = 0;
    std::array<float, 2 * kSampleRate / 60> frame{};
    for (double time = 0; time < seconds; time += Engine::kFrameSeconds) {
        if (time >= next) {
            Audio::Play(name);
            // With `every` at 0.5, shots fall at 0, 0.5, 1 and so on. A loop or a single sound
            // puts the next start at the end, so it is played once.
            next = group.loop == 0 && options.every > 0 ? next + options.every : seconds;
        }
        Engine::Get().Frame();
        output.Capture(frame);
        meter.Add(frame);
        phone.Add(loudspeaker(frame));
        if (file)
            file->Add(frame);
    }
    Audio::StopAll(name);
    // Gives the stop a frame to act before the next sound is measured.
    Engine::Get().Frame();
    // The last column is a difference: -6.0 means that the small loudspeaker loses 6 LU. The
    // widths match the heading that main prints.
    fmt::print("{:<24}{:>7.2f}{:>8.2f}{:>8.1f}{:>8.1f}{:>8.1f}\n", name, group.Seconds(), group.volume, meter.Loudest(),
               meter.Peak(), phone.Loudest() - meter.Loudest());
}

} // namespace

// The try covers the whole body, so a bad option or an unknown sound ends as one line on stderr
// and a failing exit code.
int main(int argc, char** argv) try {
    Options options;
    std::string folder;
    cxxopts::Options parser("scripts/sound", "Renders and measures sounds. See docs/effects.md.");
    auto add = parser.add_options();
    add("every", "Play it again after that many seconds, as a gun does", cxxopts::value(options.every));
    add("keep", "Leave each as a wave file in this folder", cxxopts::value(folder));
    add("names", "The sounds; all of them by default", cxxopts::value(options.names));
    add("h,help", "Show this");
    parser.parse_positional("names");
    parser.positional_help("[NAME]...");
    if (parser.parse(argc, argv).count("help")) {
        fmt::print("{}", parser.help());
        return EXIT_SUCCESS;
    }
    options.folder = folder;

    // The fixed date keeps the day of the run from affecting the result.
    Engine engine({.assetFolders = {Files::ProgramFolder() / "assets"},
                   .dataFolder = Files::DataFolder(),
                   .virtualStart = DateTime::FromParts(2026, 3, 2)});
    const SoundBank::Groups& library = SoundBank::Library();
    if (options.names.empty())
        for (const auto& [name, group] : library)
            options.names.push_back(name);
    fmt::print("{:<24}{:>7}{:>8}{:>8}{:>8}{:>8}\n", "", "seconds", "volume", "LUFS", "peak", "phone");
    for (const std::string& name : options.names) {
        const auto found = library.find(name);
        // Ends the run, though the lines of earlier sounds are already printed.
        if (found == library.end())
            throw std::runtime_error(fmt::format("there is no sound \"{}\"", name));
        Measure(name, found->second, options);
    }
    return EXIT_SUCCESS;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return EXIT_FAILURE;
}
