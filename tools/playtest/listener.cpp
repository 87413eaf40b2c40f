// What the player hears, mixed into memory as fast as the game runs, and measured.

#include "driver.h"
#include "engine/audio/mixer.h"
#include "engine/audio/synth.h"
#include "sound/sound_meter.h"
#include "sound/wave_file.h"

#include <nlohmann/json.hpp>

namespace {

class Listener : public EngineSystem {
public:
    /// An empty name keeps no file.
    void Begin(Driver& driver, const std::string& file) {
        if (!m_output)
            driver.OnFrame.Add(this, &Listener::Capture);
        m_output = &Engine::System<Mixer>().Record();
        m_meter = SoundMeter();
        m_file.reset();
        if (!file.empty())
            m_file.emplace(file);
    }

    nlohmann::json Figures() const {
        if (!m_output)
            return nullptr;
        return {{"seconds", m_meter.Seconds()},
                {"whole", m_meter.Loudness()},
                {"loudest", m_meter.Loudest()},
                {"peak", m_meter.Peak()},
                {"clipped", m_meter.Clipped()}};
    }

private:
    void Capture() {
        m_output->Capture(m_frame);
        m_meter.Add(m_frame);
        if (m_file)
            m_file->Add(m_frame);
    }

    SoundOutput* m_output = nullptr; ///< Set while it listens.
    SoundMeter m_meter;
    std::optional<WaveFile> m_file;
    std::array<float, 2 * kSampleRate / 60> m_frame{};
};

} // namespace

REGISTER_COMMAND("listen", [](Driver& driver, Arguments& arguments) {
    Engine::System<Listener>().Begin(driver, arguments.IsEmpty() ? "" : arguments.Word());
});
REGISTER_STATUS("loudness", [] { return Engine::System<Listener>().Figures(); });
