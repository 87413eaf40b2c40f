/*
 * Reads banks of sound groups, refuses those that break the rules of playing, and merges all banks
 * into one library. Each bank checks its own groups in `OnLoaded`; `Library` then joins them by
 * name and keeps the result in an engine system. Reading a `SoundName` in a strict context looks
 * it up there, so that may be what first loads the banks.
 */
#include "engine/audio/sound_bank.h"

#include "engine/assets/fields.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/engine.h"

REGISTER_ASSET(SoundBank);

namespace {

constexpr float kLongestSound = 10; ///< Seconds.

// The mixer and the output know these groups by address, so the entries must stay where they are.
struct LibrarySystem : EngineSystem {
    SoundBank::Groups groups;
};

/// Empty when the group is sound.
std::string_view FaultOf(const SoundGroup& group) {
    for (const SoundLayer& layer : group.layers) {
        if (!layer.hz && layer.wave != Wave::Noise)
            return "a layer lacks \"hz\"";
        // `Seconds` finds the last note by `notes.size() - 1`, which would wrap round without any,
        // and the filters divide by the resonance.
        if (layer.notes.empty() || layer.at < 0 || layer.step < 0 || layer.resonance <= 0)
            return "a layer's notes, times or resonance are out of range";
        const bool steady = group.loop > 0 && layer.length == 0;
        // The envelope divides by what attack and hold leave over: a length of 0.5 with 0.25 for
        // each would leave 0. A steady layer has no envelope.
        if (!steady && layer.length <= layer.attack + layer.hold)
            return "a layer's length must exceed its attack and hold";
    }
    if (group.layers.empty() || group.scale.empty() || group.takes < 1 || group.voices < 1 || group.tail <= 0)
        return "it needs a layer, a note of its scale, a take, a voice and a tail above 0";
    return group.Seconds() > kLongestSound ? "it is too long" : "";
}

} // namespace

void SoundGroup::Describe(Fields& fields) {
    fields.Required("layers", layers);
    fields.Optional("loop", loop);
    fields.Optional("room", room);
    fields.Optional("tail", tail);
    fields.Optional("detune", detune);
    fields.Optional("volume", volume);
    fields.Optional("spread", spread);
    fields.Optional("scale", scale);
    fields.Optional("takes", takes);
    fields.Optional("voices", voices);
    fields.Optional("gap", gap);
    fields.Optional("lead", lead);
}

void SoundBank::Describe(Fields& fields) {
    fields.Required("sounds", m_sounds);
}

void SoundBank::OnLoaded() {
    for (const auto& [name, group] : m_sounds) {
        if (const std::string_view fault = FaultOf(group); !fault.empty())
            throw AssetError(fmt::format("sounds/{}.json: {}: {}", AssetName(), name, fault));
    }
}

const SoundBank::Groups& SoundBank::Library() {
    Groups& library = Engine::System<LibrarySystem>().groups;
    if (!library.empty())
        return library;
    // Built aside, so that a throw halfway leaves the library empty and the next call starts over.
    Groups groups;
    for (const std::string& bank : Assets::List(kFolder)) {
        for (const auto& [name, group] : Assets::Load<SoundBank>(bank)->m_sounds) {
            if (!groups.emplace(name, group).second)
                throw AssetError(fmt::format("sounds/{}.json: {}: another bank has this name too", bank, name));
        }
    }
    return library = std::move(groups);
}

void Codec<SoundName>::Read(SoundName& value, const Reader& reader) {
    value = reader.IsNull() ? std::string() : reader.String();
    if (reader.Context().strict && !value.IsEmpty() && !SoundBank::Library().contains(value.Text()))
        reader.Fail(fmt::format("there is no sound \"{}\"", value.Text()));
}

void Codec<SoundName>::Write(const SoundName& value, Writer writer) {
    writer.String(value.Text());
}
