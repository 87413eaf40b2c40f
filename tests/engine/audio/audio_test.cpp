/*
 * Checks the mixer, the sound groups and the synthesised recipes. Most tests play sounds by name
 * and look at their handles. Others call Record first, which makes the mixer's output available,
 * then run frames through Listen and measure the captured samples for loudness, pitch or silence.
 * The last one runs against a real OpenAL device that writes to a file.
 */
#include "engine/assets/serial.h"
#include "engine/audio/mixer.h"
#include "engine/audio/synth.h"
#include "engine/base/time.h"
#include "engine/platform/files.h"
#include "support/engine_test.h"

#include <fstream>
#include <numeric>
#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Needs at least one sample.
float PeakOf(std::span<const float> samples) {
    const auto [lowest, highest] = std::ranges::minmax(samples);
    return std::max(-lowest, highest);
}

float LevelOf(std::span<const float> samples) {
    // The root of the mean square. An empty span would divide zero by zero.
    return std::sqrt(std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0f) / samples.size());
}

/// The level of the loudest twentieth of a second.
float LoudestPartOf(std::span<const float> samples) {
    constexpr size_t kPart = kSampleRate / 20;
    float loudest = 0;
    // Windows overlap by three quarters, so a short burst is not split between two of them. The
    // last ones are cut at the end and averaged over their own length.
    for (size_t start = 0; start < samples.size(); start += kPart / 4)
        loudest = std::max(loudest, LevelOf(samples.subspan(start, std::min(kPart, samples.size() - start))));
    return loudest;
}

class AudioTest : public EngineTest {
protected:
    AudioTest() {
        // The recipes have known numbers for the tests to count with: Tone lasts a second, allows
        // two voices and needs 0.1 seconds between plays, while Hum loops every half second with a
        // single voice.
        WriteAsset("sounds/test.json", R"({ "sounds": {
            "Tone": { "spread": 0, "voices": 2, "gap": 0.1, "layers": [{ "hz": 441, "length": 1, "hold": 0.9 }] },
            "Hum": { "loop": 0.5, "voices": 1, "layers": [{ "hz": 200 }] },
            "Coin": { "spread": 0, "scale": [0, 12], "gap": 0, "layers": [{ "hz": 441, "length": 0.1 }] },
            "Fanfare": { "lead": 0.3, "layers": [{ "hz": 441, "length": 1 }] },
            "Jingle": { "lead": 0.3, "layers": [{ "hz": 441, "length": 0.1 }] },
            "Whoosh": { "lead": 0.1, "layers": [{ "hz": 441, "length": 0.1 }] } } })");
    }

    /// Runs frames and returns what the left and the right loudspeaker got.
    std::array<std::vector<float>, 2> Listen(int frames, const std::function<void()>& eachFrame = [] {}) {
        std::array<std::vector<float>, 2> heard;
        // Room for one frame of a sixtieth of a second, with two samples for each moment.
        std::vector<float> block(2 * kSampleRate / 60);
        for (int frame = 0; frame < frames; ++frame) {
            eachFrame();
            RunFrames();
            m_output->Capture(block);
            // Left and right alternate, starting with left.
            for (size_t i = 0; i < block.size(); ++i)
                heard[i % 2].push_back(block[i]);
        }
        return heard;
    }

    // Has to be called before Listen, which reads from this output.
    void Record() { m_output = &Engine::System<Mixer>().Record(); }

    SoundOutput* m_output = nullptr;
};

TEST_F(AudioTest, ASoundLastsItsLengthOverItsPitchInRealTimeAndWaitsOutAPause) {
    // With game time standing still, the sound can progress by real time alone.
    Time::SetScale(0);
    const SoundHandle sound = Audio::Play("Tone");
    RunSeconds(0.5);
    Audio::SetPaused(true);
    RunSeconds(2);
    Audio::SetPaused(false);
    sound.SetPitch(2);
    // Half a second at normal pitch and 0.2 at double pitch make 0.9 of the one second. The next
    // 0.1 takes it to 1.1, past the end.
    RunSeconds(0.2);
    EXPECT_TRUE(sound.IsPlaying());
    EXPECT_EQ(sound.BasePitch(), 1);
    RunSeconds(0.1);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(AudioTest, AGroupLimitsItsRateAndItsVoices) {
    const SoundHandle first = Audio::Play("Tone");
    // Refused because the gap since the first play is not over.
    EXPECT_FALSE(Audio::Play("Tone").IsPlaying());
    for (int i = 0; i < 2; ++i) {
        RunSeconds(0.15);
        EXPECT_TRUE(Audio::Play("Tone").IsPlaying());
    }
    // The third tone exceeded the two voices, and the oldest one gave way.
    EXPECT_FALSE(first.IsPlaying());
    // A handle whose sound has ended must not stop the one that took its voice.
    first.Stop();
    EXPECT_EQ(Audio::PlayingCount("Tone"), 2);

    const SoundHandle loop = Audio::Play("Hum");
    // A loop keeps its voice, so here the newcomer is refused.
    EXPECT_FALSE(Audio::Play("Hum").IsPlaying());
    EXPECT_TRUE(loop.IsPlaying());
    EXPECT_THAT(Audio::TakePlayedNames(), ElementsAre("Tone", "Hum"));
    EXPECT_THAT(Audio::TakePlayedNames(), ElementsAre());
}

TEST_F(AudioTest, EachPlayTakesAnotherNoteOfTheScale) {
    const float first = Audio::Play("Coin").BasePitch();
    // Twelve semitones double the pitch, so the two notes are 1 and 2. Which comes first is open,
    // but they must alternate.
    EXPECT_EQ(Audio::Play("Coin").BasePitch(), first == 1 ? 2 : 1);
    EXPECT_EQ(Audio::Play("Coin").BasePitch(), first);
}

TEST_F(AudioTest, SoundsWithALeadTakeTurns) {
    Record();
    Audio::Play("Fanfare").FadeOut(0.2f);
    const SoundHandle second = Audio::Play("Jingle");
    EXPECT_FALSE(Audio::Play("Whoosh").IsPlaying()) << "its turn would come too late";
    // 13 frames are about 0.22 seconds, when the fade is over. The next three stay silent, because
    // the jingle waits for the fanfare's lead of 0.3 seconds to pass.
    Listen(13);
    EXPECT_LT(LevelOf(Listen(3)[0]), 0.001f);
    Listen(3);
    EXPECT_GT(LevelOf(Listen(3)[0]), 0.01f);
    EXPECT_TRUE(second.IsPlaying());
    // The jingle began at 0.3 and lasts 0.1 seconds. By now about 0.47 have passed.
    RunSeconds(0.1);
    EXPECT_FALSE(second.IsPlaying());
}

TEST_F(AudioTest, ALoopOnAnObjectStopsWithTheGamesTime) {
    Record();
    const SoundHandle sound = Audio::PlayOn("Hum", Object::Create("Source"));
    EXPECT_GT(LevelOf(Listen(10)[0]), 0.02f);
    Time::SetScale(0);
    // Skips the frames in which the level is still changing.
    Listen(3);
    EXPECT_LT(LevelOf(Listen(10)[0]), 1e-4f);
    Time::SetScale(1);
    Listen(3);
    EXPECT_GT(LevelOf(Listen(10)[0]), 0.02f);
    EXPECT_TRUE(sound.IsPlaying());
}

TEST_F(AudioTest, ALoopFadesInAndIsThenEquallyLoudThroughout) {
    Record();
    Audio::Play("Hum");
    // 90 frames are 1.5 seconds, three rounds of the loop, so the windows below also cross its
    // seams.
    const std::vector<float> heard = Listen(90)[0];
    constexpr size_t kTenth = kSampleRate / 10;
    EXPECT_LT(PeakOf(std::span(heard).first(kSampleRate / 500)), 0.15f * PeakOf(heard));
    // Starts after the fade-in. A tenth of a second holds 20 whole waves of 200 Hz, so the level
    // does not depend on where a window begins.
    const float level = LevelOf(std::span(heard).subspan(kTenth, kTenth));
    for (size_t start = kTenth; start + kTenth <= heard.size(); start += kTenth / 2)
        EXPECT_NEAR(LevelOf(std::span(heard).subspan(start, kTenth)) / level, 1, 0.05f) << start;
}

TEST_F(AudioTest, ALoopPlaysUntilSomethingEndsIt) {
    const std::function<void(SoundHandle, Object&)> endings[] = {
        [](SoundHandle sound, Object&) { sound.Stop(); },
        [](SoundHandle sound, Object&) { sound.FadeOut(0.4f); },
        [](SoundHandle, Object&) { Audio::StopAll("Hum"); },
        [](SoundHandle, Object& source) { Audio::StopAllOn(source); },
        [](SoundHandle, Object& source) { source.SetActive(false); },
        [](SoundHandle, Object& source) { source.Destroy(); },
    };
    for (const auto& end : endings) {
        const Ref<Object> source = Object::Create("Source");
        const SoundHandle sound = Audio::PlayOn("Hum", source);
        // Four rounds of the loop, to show that it does not end by itself.
        RunSeconds(2);
        ASSERT_TRUE(sound.IsPlaying());
        end(sound, *source);
        // Long enough for the fade of 0.4 seconds. As Hum has a single voice, a sound left over
        // would also block the next case.
        RunSeconds(0.5);
        EXPECT_FALSE(sound.IsPlaying()) << &end - endings;
    }
}

TEST_F(AudioTest, AnEmptyNameIsSilenceAndAnUnknownOneIsAnError) {
    EXPECT_FALSE(Audio::Play("").IsPlaying());
    EXPECT_THAT(TakeErrors(), ElementsAre());
    EXPECT_FALSE(Audio::Play("Kazoo").IsPlaying());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Kazoo")));

    const auto readStrictly = [](std::string_view json) {
        // The reader handed in is a loose one, so its JSON is wrapped in another that does check
        // names.
        Serial::ReadText(json, "test", [](const Reader& loose) { Reader(loose.Json(), {"test"}).As<SoundName>(); });
    };
    EXPECT_NO_THROW(readStrictly(R"("Tone")"));
    EXPECT_THROW(readStrictly(R"("Kazoo")"), AssetError);
}

TEST_F(AudioTest, PlayingLeavesTheGamesGeneratorAlone) {
    // A copy, which can still tell what the shared generator would have returned if no sound had
    // been played.
    RandomGenerator before = Random::State();
    Audio::Play("Zombie_Death");
    EXPECT_EQ(Random::Shared().Next(), before.Next());
}

TEST_F(AudioTest, TheOutputFollowsPitchPlaceAndMasterVolume) {
    Record();
    // Looks down at the origin from behind, so a sound at x = 6 is on the right.
    Spawn(R"({ "name": "Eye", "tag": "MainCamera", "position": [0, 20, -20], "rotation": [45, 0, 0], "Camera": {} })");
    Audio::PlayAt("Tone", {6, 0, 0}, 1, 2);
    const auto [left, right] = Listen(15);
    EXPECT_GT(LevelOf(right), 1.5f * LevelOf(left));
    int rises = 0;
    // Counts the waves by their upward crossings of zero. 441 Hz at double pitch is 882 Hz, and 15
    // frames are a quarter of a second, which gives about 220.
    for (size_t i = 1; i < right.size(); ++i)
        rises += right[i - 1] < 0 && right[i] >= 0;
    EXPECT_NEAR(rises, 882 / 4.0, 6);

    Audio::SetMasterVolume(0);
    Listen(3);
    EXPECT_LT(LevelOf(Listen(3)[1]), 1e-4f);
    EXPECT_FALSE(Audio::PlayAt("Tone", {0, 0, 60}).IsPlaying());
}

TEST_F(AudioTest, APauseIsSilentAndWhatBeganBeforeOrInItIsHeardAfterwards) {
    Record();
    const SoundHandle tone = Audio::Play("Tone");
    EXPECT_GT(LevelOf(Listen(10)[0]), 0.01f);
    Audio::SetPaused(true);
    const SoundHandle hum = Audio::Play("Hum");
    // Lets the output die away before silence is measured.
    Listen(5);
    EXPECT_LT(PeakOf(Listen(60)[0]), 1e-4f);
    Audio::SetPaused(false);
    EXPECT_GT(LevelOf(Listen(10)[0]), 0.01f);
    // With the tone gone, what is heard next can only be the hum that was started during the
    // pause.
    tone.Stop();
    Listen(5);
    EXPECT_GT(LevelOf(Listen(10)[0]), 0.01f);
    EXPECT_TRUE(hum.IsPlaying());
}

TEST_F(AudioTest, AHordeDoesNotClip) {
    Record();
    const auto heard = Listen(120, [] {
        for (const char* name : {"Zombie_Hit", "Zombie_Death", "Zombie_Groan", "Barricade_Hit", "Barricade_Break",
                                 "Minigun_Shot", "Shotgun_Shot", "Turret_Shot", "Explosion", "Explosion_Big",
                                 "Kamikaze_Explosion", "Meteor_Impact", "Tank_Shot", "Coin_Pickup", "Boss_Roar"})
            Audio::Play(name);
    });
    // Makes sure that the checks below are not passed by a silent mix.
    EXPECT_GT(LevelOf(heard[0]), 0.1f);
    // A limiter lets the odd peak touch full scale; clipping would leave thousands of samples there.
    EXPECT_LT(PeakOf(heard[0]), 1.001f);
    EXPECT_LT(std::ranges::count_if(heard[0], [](float sample) { return std::abs(sample) > 0.9999f; }), 100);
}

TEST_F(AudioTest, EveryRecipeIsAboutAsLoudAsTheOthersAndFreeOfClicks) {
    for (const auto& [name, group] : SoundBank::Library()) {
        SCOPED_TRACE(name);
        const std::vector<float> samples = Synthesise(group, 0);
        EXPECT_GT(LoudestPartOf(samples), 0.23f);
        EXPECT_LT(PeakOf(samples), 1);
        // The way from the last sample to the first, or to silence, must be no steeper than the sound is elsewhere.
        std::vector<float> steps(samples.size());
        // The first entry is the first sample itself and not a step, so it is left out of the
        // comparison below.
        std::adjacent_difference(samples.begin(), samples.end(), steps.begin());
        const float seam = std::abs(samples.back() - (group.loop > 0 ? samples.front() : 0));
        EXPECT_LE(seam, PeakOf(std::span(steps).subspan(1)));
    }
}

// OpenAL's wave writer is the device. It loses its connection when its file is full.
TEST_F(AudioTest, ALoopGoesOnWhenALostDeviceComesBack) {
    const std::filesystem::path folder = Options().dataFolder;
    std::filesystem::create_directories(folder);
    // Writes to this device always fail as if the disk were full, so the connection is lost soon
    // after the start.
    std::filesystem::create_symlink("/dev/full", folder / "out.wav");
    std::ofstream(folder / "openal.conf") << "drivers = wave\n[wave]\nfile = " << (folder / "out.wav").string() << "\n";
    // OpenAL reads this when it starts, so it has to be set before the engine restarts.
    setenv("ALSOFT_CONF", (folder / "openal.conf").c_str(), 1);
    Options().sound = true;
    RestartEngine();
    const SoundHandle hum = Audio::Play("Hum");
    // With the link gone, the device can create an ordinary file when it is opened again.
    std::filesystem::remove(folder / "out.wav");

    const auto isHeard = [&] {
        // Skips the start of the file, whose header bytes are not zero and would pass for sound.
        constexpr std::size_t kHeaderBytes = 128;
        // The device mixes on its own thread, in real time.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        return Files::Read(folder / "out.wav").value_or("").find_first_not_of('\0', kHeaderBytes) != std::string::npos;
    };
    EXPECT_TRUE(RunUntil(isHeard, 120));
    EXPECT_TRUE(hum.IsPlaying());
}

} // namespace
