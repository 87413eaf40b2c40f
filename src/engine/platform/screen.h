#pragma once

#include <glm/vec2.hpp>

/// A rectangle of pixels, measured from the bottom left.
struct PixelRect {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool Contains(glm::vec2 point) const;
    bool operator==(const PixelRect&) const = default;
};

/// The part of the window that the game occupies. A window wider than 3:4 gets bars at its sides, which belong to
/// neither the screen nor its coordinates. Without a window the screen still has a size, 540 x 960 unless it is set.
class Screen {
public:
    static int Width();
    static int Height();
    static glm::ivec2 Size();

    /// The part of the screen that no notch or system bar covers.
    static PixelRect SafeArea();
    static void SetSafeInsets(int left, int bottom, int right, int top);

    /// Pixels to a density-independent unit, taking the screen for a phone's: 360 units wide.
    static float Density();

    /// The whole window in pixels, bars included, and where the screen lies in it.
    static glm::ivec2 WindowSize();
    static void SetWindowSize(glm::ivec2 size);
    static PixelRect Viewport();

    /// The world is drawn at this fraction of the screen's size and scaled up. Coordinates do not change with it.
    static float RenderScale();
    static void SetRenderScale(float scale);
    /// For the window's loop, which lowers it while the machine cannot keep up.
    static void LimitRenderScale(float most);
    static glm::ivec2 RenderSize();

    /// Frames a second that the window's loop aims at; zero or less leaves the pace to the display.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);
};
