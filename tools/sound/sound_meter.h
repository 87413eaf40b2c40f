#pragma once

#include <array>
#include <span>
#include <vector>

/// Measures stereo sound as ITU-R BS.1770 does. Loudness is in LUFS; silence measures -100.
class SoundMeter {
public:
    SoundMeter();

    /// The next samples, left and right in turn.
    void Add(std::span<const float> samples);

    float Seconds() const;
    /// Of the whole, without its lulls.
    float Loudness() const;
    /// Of the loudest 400 ms.
    float Loudest() const;
    /// In dB below full scale.
    float Peak() const;
    /// Samples at full scale or over, which a device cuts off.
    int Clipped() const { return m_clipped; }

private:
    /// One stage of the weighting that stands for the head and the ear.
    struct Stage {
        std::array<double, 3> b;
        std::array<double, 2> a;
        std::array<std::array<double, 2>, 2> memory{}; ///< Of each channel.

        double operator()(int channel, double sample);
    };
    static Stage HeadShelf();
    static Stage BassCut();
    /// The power of each 400 ms, a tenth of a second apart.
    std::vector<double> Blocks() const;

    std::array<Stage, 2> m_weighting;
    std::vector<double> m_steps; ///< The power of each tenth of a second.
    double m_power = 0;          ///< Of the step that is not full yet, summed.
    std::size_t m_frames = 0;
    float m_peak = 0;
    int m_clipped = 0;
};
