#pragma once

enum class AntiAliasing {
    Automatic, ///< Multisampling on a graphics chip, the filter when the processor draws.
    Off,
    Filter,
    Multisample,
};

enum class ShadowDrawing {
    Automatic, ///< By the driver on a graphics chip, in memory when the processor draws.
    ByDriver,
    InMemory,
};

/// What the picture may cost.
struct RenderSettings {
    static constexpr int kLowestTier = 1;
    static constexpr int kHighestTier = 3;

    int qualityTier = 2; ///< A higher tier spreads the bloom wider and more smoothly.
    AntiAliasing antiAliasing = AntiAliasing::Automatic;
    ShadowDrawing shadowDrawing = ShadowDrawing::Automatic;
    int shadowMapSize = 1088; ///< Texels along the view; 0 for no shadows.
};
