/*
 * Keeps a list of voices that is the record of what plays, and mirrors it to a sound output when
 * there is one. Play applies the group's limits and adds a voice; Run then counts voices down once
 * a frame, drops those that are over, looks after the device and sends out fresh levels. Since the
 * countdown needs no output, voices start and end alike on a silent machine.
 */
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
constexpr float kLongestWait = 0.5f; ///< For the lead of another sound.
/// Of all that plays, in squares of gain. Beyond it everything makes room.
constexpr float kFullPower = 0.5f;
constexpr float kRoomShare = 0.35f; ///< 0 makes none, and 0.5 lets the whole grow no louder.

bool IsLoop(const Mixer::Voice& voice) {
    return voice.group->loop > 0;
}

} // namespace

Mixer::Mixer() : m_library(SoundBank::Library()) {
    if (Engine::Get().Options().sound)
        OpenDevice();
    Engine::Get().OnPause.Add(this, &Mixer::OnApplicationPause);
}

void Mixer::OpenDevice() {
    m_opening =
        std::async(std::launch::async, [this] { return SoundOutput::Open(m_library, SoundOutput::Target::Device); });
}

SoundOutput& Mixer::Record() {
    // Waits for a device that is still opening and drops it; otherwise KeepConnected would later
    // put it in place of the memory output.
    if (m_opening.valid())
        m_opening.get();
    Disconnect();
    std::unique_ptr<SoundOutput> memory = SoundOutput::Open(m_library, SoundOutput::Target::Memory);
    if (!memory)
        throw std::runtime_error("OpenAL cannot mix into memory");
    Connect(std::move(memory));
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
    // Loops skip both tests, since a loop that is out of earshot now may come nearer later. A
    // refusal leaves the last play time alone, so it does not lengthen the gap.
    if (!IsLoop(voice) && (Time::UnscaledNow() - last.time < group.gap || Nearness(voice) <= 0))
        return {};
    // Sounds with a lead queue up behind each other. With m_leadEnd at 10.2 and the time at 10.0,
    // this one waits 0.2 seconds; a lead of 0.15 then moves m_leadEnd to 10.35.
    if (group.lead > 0) {
        voice.wait = std::max(m_leadEnd - Time::UnscaledNow(), 0.0f);
        if (voice.wait > kLongestWait)
            return {};
        m_leadEnd = Time::UnscaledNow() + voice.wait + group.lead;
    }
    if (!MakeRoom(group))
        return {};

    // The modulo wraps the step into 0 to count - 1: of 4 takes, choice 3 and a step of 2 give 1.
    // A group therefore needs at least one take and one note.
    const auto another = [this](int choice, int count) { return (choice + m_random.Range(1, count)) % count; };
    last = {Time::UnscaledNow(), another(last.take, group.takes),
            another(last.note, static_cast<int>(group.scale.size()))};
    voice.id = ++m_lastId;
    const float note = group.scale[last.note];
    // Notes and spread are in semitones, so 12 doubles the pitch and 7 makes it about 1.5 times as
    // high.
    voice.pitch *= std::exp2((note + m_random.Range(-group.spread, group.spread)) / 12);
    voice.basePitch = voice.pitch;
    // Counted before this voice joins the list: the first of its group gets 1, and one with three
    // others about 0.73. The value stays fixed for the life of the voice.
    voice.crowding = 1 / std::sqrt(1 + 0.3f * static_cast<float>(CountOf(&group)));
    voice.secondsLeft = IsLoop(voice) ? Math::kInfinity : group.Seconds();
    voice.take = last.take;
    // Comes before push_back because Start writes the channel into this local copy. A voice that
    // has to wait is started by Advance.
    if (voice.wait <= 0)
        Start(voice);
    m_voices.push_back(voice);
    if (std::ranges::find(m_playedNames, name.Text()) == m_playedNames.end())
        m_playedNames.push_back(name.Text());
    return SoundHandle(voice.id);
}

void Mixer::Start(Voice& voice) {
    if (m_output)
        voice.channel = m_output->Start(*voice.group, voice.take, LevelsOf(voice));
}

// Voices are kept in the order they were added, so the first match is the oldest. A full group
// gives up one of its own; when only the total is reached, a one-shot of any group goes.
bool Mixer::MakeRoom(const SoundGroup& group) {
    const bool groupFull = CountOf(&group) >= group.voices;
    if (!groupFull && m_voices.size() < kMaxVoices)
        return true;
    // A loop has an owner who counts on it, so only one-shots give way.
    const auto oldest = std::ranges::find_if(
        m_voices, [&](const Voice& voice) { return !IsLoop(voice) && (!groupFull || voice.group == &group); });
    if (oldest == m_voices.end())
        return false;
    // The id is copied out because erasing moves the elements that the iterator points to.
    StopIf([id = oldest->id](const Voice& voice) { return voice.id == id; });
    return true;
}

// The pointer holds only until m_voices next changes.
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
        // Disconnect clears the channels, so a voice that has one also has an output. The second
        // argument tells whether the voice is cut off before its end.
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
    // Finished voices go before KeepConnected, so that a new output does not start them again.
    StopIf([](const Voice& voice) { return voice.secondsLeft <= 0 || voice.fade <= 0; });
    KeepConnected();
    if (!m_output)
        return;
    FindListener();
    MakeRoomForAll();
    for (const Voice& voice : m_voices) {
        if (voice.channel != SoundOutput::kNoChannel)
            m_output->Adjust(voice.channel, LevelsOf(voice));
    }
    m_output->Update();
}

void Mixer::MakeRoomForAll() {
    float power = 0;
    for (const Voice& voice : m_voices) {
        // LevelsOf includes the present factor, so it is divided out; otherwise each frame's
        // result would feed into the next.
        const float gain = LevelsOf(voice).gain / m_roomForAll;
        power += gain * gain;
    }
    // A power of 2 is four times the full power and gives a factor of about 0.62; up to 0.5 the
    // factor stays 1.
    m_roomForAll = std::pow(std::max(power / kFullPower, 1.0f), -kRoomShare);
}

void Mixer::KeepConnected() {
    if (m_output && !m_output->IsConnected()) {
        Log::Info("The sound device has gone away");
        Disconnect();
        m_reopenTime = Time::UnscaledNow() + kReopenSeconds;
    }
    // A set m_reopenTime means that a device was lost, and opening is tried again every two
    // seconds. If the very first attempt fails it is unset, and the game stays silent without
    // further tries.
    if (!m_opening.valid()) {
        if (m_reopenTime && Time::UnscaledNow() >= *m_reopenTime)
            OpenDevice();
    } else if (m_opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        if (auto device = m_opening.get())
            Connect(std::move(device));
        else if (m_reopenTime)
            m_reopenTime = Time::UnscaledNow() + kReopenSeconds;
        else
            Log::Info("There is no sound device; the game runs silent");
    }
}

void Mixer::Disconnect() {
    // The voices stay and go on counting down, but their channels belonged to the old output.
    m_output = nullptr;
    for (Voice& voice : m_voices)
        voice.channel = SoundOutput::kNoChannel;
}

void Mixer::Connect(std::unique_ptr<SoundOutput> output) {
    m_reopenTime.reset();
    m_output = std::move(output);
    m_output->SetPaused(IsHeld());
    // What would be over in a moment is not worth starting again.
    for (Voice& voice : m_voices) {
        if (IsLoop(voice))
            Start(voice);
    }
}

void Mixer::Advance(Voice& voice, float seconds) {
    if (voice.wait > 0) {
        voice.wait -= seconds;
        if (voice.wait <= 0)
            Start(voice);
        return;
    }
    // At pitch 2 a second of real time uses up two seconds of sound. The floor keeps a one-shot at
    // pitch 0 from lasting forever, and LevelsOf applies the same one so that output and countdown
    // agree.
    voice.secondsLeft -= seconds * std::max(voice.pitch, kLowestPitch);
    voice.fade -= seconds * voice.fadeRate;
    // When the object is gone or inactive, a one-shot plays on at its last place, while a loop
    // gets a fade of 0 and is removed by Run.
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
        // From a height of 12 with a downward slope of 0.6, the gaze meets the floor after 20. The
        // least slope keeps a level or upward gaze from dividing by zero or landing behind the
        // camera.
        m_listener = gaze.At(gaze.origin.y / std::max(-gaze.direction.y, kLeastSlope));
    }
}

float Mixer::Nearness(const Voice& voice) const {
    if (!voice.position || !m_listener)
        return 1;
    // Falls from 1 at 7 metres to 0 at 40, with 0.5 at 23.5.
    return Math::InverseLerp(kSilentRange, kFullVolumeRange, glm::length(Math::Flat(*voice.position - *m_listener)));
}

SoundOutput::Levels Mixer::LevelsOf(const Voice& voice) const {
    // What an object in the world goes on doing stops with the game's time.
    const bool isStill = IsLoop(voice) && voice.followed.Identity().IsSet() && Time::Scale() == 0;
    if (isStill)
        return {.gain = 0};
    // Nearness is squared in the gain, so 0.5 leaves a quarter. A sound 10 metres to the side is
    // panned halfway.
    const float nearness = Nearness(voice);
    const float sideways = voice.position && m_listener ? voice.position->x - m_listener->x : 0;
    return {m_roomForAll * m_masterVolume * voice.group->volume * voice.volume * voice.crowding * voice.fade *
                nearness * nearness,
            std::max(voice.pitch, kLowestPitch), Math::Clamp(sideways / kFullPanRange, -1, 1)};
}
