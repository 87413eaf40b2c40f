#pragma once

#include <glm/vec2.hpp>
#include <vector>

class Fields;

enum class Wave {
    Sine,
    Triangle,
    Saw,
    Square,
    Noise,
    Crackle, ///< Random pops, `hz` of them a second.
};

/// Frequencies, evenly spaced over a note, with an even glide in pitch between them. One number is a constant.
struct Sweep {
    std::vector<float> hz;

    explicit operator bool() const { return !hz.empty(); }
    /// 0 for an empty sweep.
    float At(float progress) const;
};

/// One oscillator with its filters and envelope, played once for each note. Times are in seconds.
struct SoundLayer {
    Wave wave = Wave::Sine;
    Sweep hz;
    std::vector<float> notes{0}; ///< Semitones above `hz`.
    float at = 0;                ///< When the first note starts.
    float step = 0;              ///< From one note to the next; 0 makes a chord.
    float length = 0;            ///< Of a note. In a loop, 0 is a steady tone throughout.
    float attack = 0.002f;
    float hold = 0;
    float decay = 3; ///< How the rest of the note falls: 1 is a straight line, more is snappier.
    float gain = 1;
    float drive = 0; ///< Distortion.
    Sweep lowpass;
    Sweep highpass;
    Sweep bandpass;
    Sweep vowel; ///< A mouth's first resonance: 300 is "oo", 750 is "ah".
    float resonance = 0.8f;
    glm::vec2 fm{0}; ///< For a sine: the modulator's frequency as a ratio, and its strength. Makes bells and knocks.
    glm::vec2 vibrato{0}; ///< Hertz and semitones.
    glm::vec2 tremolo{0}; ///< Hertz and depth, from 0 to 1.

    float StartOf(std::size_t note) const { return at + step * static_cast<float>(note); }
    void Describe(Fields& fields);
};

/// All that the synthesiser needs to make a sound.
struct SoundRecipe {
    std::vector<SoundLayer> layers;
    float loop = 0;      ///< The length of a loop in seconds; 0 for a one-shot.
    float room = 0;      ///< How much reverberation.
    float tail = 0.35f;  ///< Seconds that the reverberation lasts.
    float detune = 0.8f; ///< Semitones by which a layer may differ from take to take.

    float Seconds() const;
};
