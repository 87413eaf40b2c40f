#pragma once

/// Smooth two-dimensional Perlin noise in several octaves. The same seed and point always give the same value.
struct FractalNoise {
    int seed = 0;
    float frequency = 0.01f;
    int octaves = 3;
    float gain = 0.5f;    ///< Each octave's weight against the one before.
    float lacunarity = 2; ///< Each octave's frequency against the one before.

    /// About -1 to 1.
    float Sample(float x, float y) const;
};
