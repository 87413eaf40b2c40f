#pragma once

#include "engine/assets/asset.h"
#include "engine/audio/sound_recipe.h"

#include <map>

/// A named sound: its recipe and the rules by which it is played.
struct SoundGroup : SoundRecipe {
    float volume = 0.5f;
    float spread = 1; ///< Semitones of random pitch, up or down.
    /// Semitones, of which each play takes another one. A pile of sounds then makes a chord, where it would clash.
    std::vector<float> scale{0};
    int takes = 1;     ///< Variations, of which no two in a row are the same.
    int voices = 4;    ///< At most this many at once. One more cuts the oldest short; one more loop is left out.
    float gap = 0.02f; ///< A one-shot that comes sooner after the last, in seconds, is left out.
    /// Seconds that it begins with alone. Another sound with a lead waits until they are over, or is left out when it
    /// would come too late.
    float lead = 0;

    void Describe(Fields& fields);
};

/// A file of sound groups. Their names are unique across all banks.
class SoundBank : public Asset {
public:
    static constexpr std::string_view kFolder = "sounds";
    using Groups = std::map<std::string, SoundGroup, std::less<>>;

    /// The groups of every bank, loaded at the first call.
    static const Groups& Library();

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;

    Groups m_sounds;
};
