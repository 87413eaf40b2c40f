#include "engine/audio/mixer.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/render/camera.h"
#include "engine/scene/object.h"

namespace {

constexpr size_t kMaxVoices = 40;
constexpr float kFullVolumeRange = 7; ///< Metres from the listener.
constexpr float kSilentRange = 40;
constexpr float kFullPanRange = 20;
constexpr float kLowestPitch = 0.05f;
constexpr float kReopenSeconds = 2;

bool IsLoop(const Mixer::Voice& voice) {
    return voice.group->loop > 0;
}

} // namespace

Mixer::Mixer() : m_library(SoundBank::Library()) {
    if (Engine::Get().Options().sound) {
        m_output = SoundOutput::Open(m_library, SoundOutput::Target::Device);
        if (!m_output)
            Log::Info("There is no sound device; the game runs silent");
    }
    Engine::Get().OnPause.Add(this, &Mixer::OnApplicationPause);
}

SoundOutput& Mixer::Record() {
    m_output = nullptr;
    m_output = SoundOutput::Open(m_library, SoundOutput::Target::Memory);
    if (!m_output)
        throw std::runtime_error("OpenAL cannot mix into memory");
    return *m_output;
}

const SoundGroup* Mixer::GroupNamed(const SoundName& name) const {
    if (const auto found = m_library.find(name.Text()); found != m_library.end())
        return &found->second;
    if (!name.IsEmpty())
        Log::Error("There is no sound \"{}\"", name.Text());
    return nullptr;
}

SoundHandle Mixer::Play(const SoundName& name, Voice voice) {
    voice.group = GroupNamed(name);
    if (!voice.group)
        return {};
    const SoundGroup& group = *voice.group;
    LastPlay& last = m_lastPlays[&group];
    if (voice.position)
        FindListener();
    if (!IsLoop(voice) && (Time::UnscaledNow() - last.time < group.gap || Nearness(voice) <= 0))
        return {};
    if (!MakeRoom(group))
        return {};

    last = {Time::UnscaledNow(), (last.take + m_random.Range(1, group.takes)) % group.takes};
    voice.id = ++m_lastId;
    voice.pitch *= std::exp2(m_random.Range(-group.spread, group.spread) / 12);
    voice.basePitch = voice.pitch;
    voice.crowding = 1 / std::sqrt(1 + 0.3f * static_cast<float>(CountOf(&group)));
    voice.secondsLeft = IsLoop(voice) ? Math::kInfinity : group.Seconds();
    if (m_output)
        voice.channel = m_output->Start(group, last.take, LevelsOf(voice));
    m_voices.push_back(voice);
    if (std::ranges::find(m_playedNames, name.Text()) == m_playedNames.end())
        m_playedNames.push_back(name.Text());
    return SoundHandle(voice.id);
}

bool Mixer::MakeRoom(const SoundGroup& group) {
    const bool groupFull = CountOf(&group) >= group.voices;
    if (!groupFull && m_voices.size() < kMaxVoices)
        return true;
    // A loop has an owner who counts on it, so only one-shots give way.
    const auto oldest = std::ranges::find_if(
        m_voices, [&](const Voice& voice) { return !IsLoop(voice) && (!groupFull || voice.group == &group); });
    if (oldest == m_voices.end())
        return false;
    StopIf([id = oldest->id](const Voice& voice) { return voice.id == id; });
    return true;
}

Mixer::Voice* Mixer::Find(int id) {
    const auto found = std::ranges::find(m_voices, id, &Voice::id);
    return found == m_voices.end() ? nullptr : &*found;
}

int Mixer::CountOf(const SoundGroup* group) const {
    return static_cast<int>(std::ranges::count(m_voices, group, &Voice::group));
}

void Mixer::StopIf(const std::function<bool(const Voice&)>& test) {
    std::erase_if(m_voices, [&](const Voice& voice) {
        if (!test(voice))
            return false;
        if (voice.channel != SoundOutput::kNoChannel)
            m_output->Release(voice.channel, voice.secondsLeft > 0);
        return true;
    });
}

void Mixer::SetPaused(bool paused) {
    m_paused = paused;
    if (m_output)
        m_output->SetPaused(IsHeld());
}

void Mixer::OnApplicationPause(bool paused) {
    m_applicationPaused = paused;
    SetPaused(m_paused);
}

void Mixer::Run(FrameStage stage) {
    if (stage != FrameStage::Effects)
        return;
    for (Voice& voice : m_voices)
        Advance(voice, IsHeld() ? 0 : Time::UnscaledDelta());
    StopIf([](const Voice& voice) { return voice.secondsLeft <= 0 || voice.fade <= 0; });
    KeepConnected();
    if (!m_output)
        return;
    FindListener();
    for (const Voice& voice : m_voices) {
        if (voice.channel != SoundOutput::kNoChannel)
            m_output->Adjust(voice.channel, LevelsOf(voice));
    }
    m_output->Update();
}

void Mixer::KeepConnected() {
    if (m_output && !m_output->IsConnected()) {
        Log::Info("The sound device has gone away");
        m_output = nullptr;
        for (Voice& voice : m_voices)
            voice.channel = SoundOutput::kNoChannel;
        m_reopenTime = Time::UnscaledNow() + kReopenSeconds;
    }
    if (!m_reopenTime || Time::UnscaledNow() < *m_reopenTime)
        return;
    m_output = SoundOutput::Open(m_library, SoundOutput::Target::Device);
    if (!m_output) {
        m_reopenTime = Time::UnscaledNow() + kReopenSeconds;
        return;
    }
    m_reopenTime.reset();
    m_output->SetPaused(IsHeld());
    // What would be over in a moment is not worth starting again.
    for (Voice& voice : m_voices) {
        if (IsLoop(voice))
            voice.channel = m_output->Start(*voice.group, 0, LevelsOf(voice));
    }
}

void Mixer::Advance(Voice& voice, float seconds) const {
    voice.secondsLeft -= seconds * std::max(voice.pitch, kLowestPitch);
    voice.fade -= seconds * voice.fadeRate;
    if (voice.followed && voice.followed->IsActive())
        voice.position = voice.followed->Position();
    else if (voice.followed.Identity().IsSet() && IsLoop(voice))
        voice.fade = 0;
}

void Mixer::FindListener() {
    m_listener.reset();
    if (const Ref<Camera> camera = Camera::Main()) {
        // The camera hangs far above the fight, so the ears go where it looks.
        constexpr float kLeastSlope = 0.3f;
        const Ray gaze{camera->Position(), camera->Owner().Forward()};
        m_listener = gaze.At(gaze.origin.y / std::max(-gaze.direction.y, kLeastSlope));
    }
}

float Mixer::Nearness(const Voice& voice) const {
    if (!voice.position || !m_listener)
        return 1;
    return Math::InverseLerp(kSilentRange, kFullVolumeRange, glm::length(Math::Flat(*voice.position - *m_listener)));
}

SoundOutput::Levels Mixer::LevelsOf(const Voice& voice) const {
    const float nearness = Nearness(voice);
    const float sideways = voice.position && m_listener ? voice.position->x - m_listener->x : 0;
    return {m_masterVolume * voice.group->volume * voice.volume * voice.crowding * voice.fade * nearness * nearness,
            std::max(voice.pitch, kLowestPitch), Math::Clamp(sideways / kFullPanRange, -1, 1)};
}
