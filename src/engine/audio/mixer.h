#pragma once

#include "engine/audio/audio.h"
#include "engine/audio/sound_output.h"
#include "engine/math/random.h"
#include "engine/scene/engine.h"

#include <future>

/// The system behind `Audio`. It alone decides what plays, how loud and for how long, from the recipes and the engine's
/// clock; the output, when there is one, only follows.
class Mixer : public EngineSystem {
public:
    struct Voice {
        int id = 0;
        const SoundGroup* group = nullptr;
        std::optional<Vec3> position;
        Ref<Object> followed;
        float volume = 1;
        float basePitch = 1;
        float pitch = 1;
        float crowding = 1; ///< Makes room for the others of its group that were playing when it started.
        float fade = 1;
        float fadeRate = 0;    ///< A second.
        float secondsLeft = 0; ///< At pitch 1.
        float wait = 0;        ///< Seconds until it starts.
        int take = 0;
        int channel = SoundOutput::kNoChannel;
    };

    Mixer();

    /// `voice` brings the volume, the pitch and the place.
    SoundHandle Play(const SoundName& name, Voice voice);
    Voice* Find(int id);
    void StopIf(const std::function<bool(const Voice&)>& test);
    int CountOf(const SoundGroup* group) const;
    /// Null for an empty name, and after logging an unknown one.
    const SoundGroup* GroupNamed(const SoundName& name) const;

    float MasterVolume() const { return m_masterVolume; }
    void SetMasterVolume(float volume) { m_masterVolume = Math::Clamp01(volume); }
    bool IsPaused() const { return m_paused; }
    void SetPaused(bool paused);
    std::vector<std::string> TakePlayedNames() { return std::exchange(m_playedNames, {}); }

    /// From now on, mixes into memory instead of a device. What is playing falls silent, except for loops.
    SoundOutput& Record();

private:
    struct LastPlay {
        float time = -Math::kInfinity;
        int take = 0;
        int note = 0; ///< Of the group's scale.
    };

    void Run(FrameStage stage) override;
    void OnApplicationPause(bool paused);
    bool IsHeld() const { return m_paused || m_applicationPaused; }
    /// On a thread of its own, since a sound server that hangs is given up only after half a minute.
    void OpenDevice();
    void KeepConnected();
    void Disconnect();
    void Connect(std::unique_ptr<SoundOutput> output);
    bool MakeRoom(const SoundGroup& group);
    void MakeRoomForAll();
    void Start(Voice& voice);
    void Advance(Voice& voice, float seconds);
    void FindListener();
    float Nearness(const Voice& voice) const;
    SoundOutput::Levels LevelsOf(const Voice& voice) const;

    const SoundBank::Groups& m_library;
    std::unique_ptr<SoundOutput> m_output;
    std::future<std::unique_ptr<SoundOutput>> m_opening;
    std::optional<float> m_reopenTime; ///< Unscaled; set while the device is lost.
    std::vector<Voice> m_voices;       ///< Oldest first.
    std::unordered_map<const SoundGroup*, LastPlay> m_lastPlays;
    std::vector<std::string> m_playedNames;
    float m_leadEnd = 0;      ///< When the next sound with a lead may start.
    RandomGenerator m_random; ///< Its own, so that what is heard never changes what happens.
    std::optional<Vec3> m_listener;
    float m_masterVolume = 1;
    float m_roomForAll = 1;
    int m_lastId = 0;
    bool m_paused = false;
    bool m_applicationPaused = false;
};
