/*
 * Reads sound recipes, and works out how high a sweep stands at a point of its note and how long a
 * whole sound lasts.
 */
#include "engine/audio/sound_recipe.h"

#include "engine/assets/fields.h"

template <>
struct Codec<Sweep> {
    static void Read(Sweep& sweep, const Reader& reader) {
        sweep.hz = reader.IsArray() ? reader.As<std::vector<float>>() : std::vector{reader.As<float>()};
        // `At` divides by these, so 0 cannot pass. An empty list does, and leaves the sweep off.
        if (std::ranges::any_of(sweep.hz, [](float hz) { return hz <= 0; }))
            reader.Fail("a frequency must be above 0");
    }
};

float Sweep::At(float progress) const {
    if (hz.size() < 2)
        return hz.empty() ? 0 : hz.front();
    const float place = progress * static_cast<float>(hz.size() - 1);
    // Stops one short of the last key, so that a progress of 1 still has a pair to glide between.
    // With 100, 400 and 200 Hz, 0.25 gives place 0.5 and 200 Hz, halfway in pitch.
    const size_t key = std::min(static_cast<size_t>(place), hz.size() - 2);
    return hz[key] * std::pow(hz[key + 1] / hz[key], place - static_cast<float>(key));
}

void SoundLayer::Describe(Fields& fields) {
    fields.Optional("wave", wave);
    fields.Optional("hz", hz);
    fields.Optional("notes", notes);
    fields.Optional("at", at);
    fields.Optional("step", step);
    fields.Optional("length", length);
    fields.Optional("attack", attack);
    fields.Optional("hold", hold);
    fields.Optional("decay", decay);
    fields.Optional("gain", gain);
    fields.Optional("drive", drive);
    fields.Optional("lowpass", lowpass);
    fields.Optional("highpass", highpass);
    fields.Optional("bandpass", bandpass);
    fields.Optional("vowel", vowel);
    fields.Optional("resonance", resonance);
    fields.Optional("fm", fm);
    fields.Optional("vibrato", vibrato);
    fields.Optional("tremolo", tremolo);
}

float SoundRecipe::Seconds() const {
    if (loop > 0)
        return loop;
    float end = 0;
    // Each layer needs a note. Three notes of 0.3 seconds, from 0.1 in steps of 0.2, end at 0.8.
    for (const SoundLayer& layer : layers)
        end = std::max(end, layer.StartOf(layer.notes.size() - 1) + layer.length);
    return end + (room > 0 ? tail : 0);
}
