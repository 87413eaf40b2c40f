/*
 * Holds the window's size, insets, scales and frame rate as shared state and works out the rest on
 * each call, so a new window size shows in the next answer with nothing to refresh.
 */
#include "engine/platform/screen.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kPhoneWidthInUnits = 360;
constexpr float kSmallestRenderScale = 0.05f;

struct Insets {
    int left = 0;
    int bottom = 0;
    int right = 0;
    int top = 0;
};

glm::ivec2 s_windowSize{540, 960};
Insets s_insets;
float s_renderScale = 1;
float s_mostRenderScale = 1;
int s_targetFrameRate = 60;

} // namespace

bool PixelRect::Contains(glm::vec2 point) const {
    return point.x >= float(x) && point.x < float(x + width) && point.y >= float(y) && point.y < float(y + height);
}

int Screen::Width() {
    // A 1920 x 1080 window gives 810, and one of 540 x 960 is held to its own 540 instead of 720.
    // At a height of 1 the division gives 0, which the lower bound lifts to 1.
    return std::clamp(s_windowSize.y * 3 / 4, 1, s_windowSize.x);
}

int Screen::Height() {
    return s_windowSize.y;
}

glm::ivec2 Screen::Size() {
    return {Width(), Height()};
}

PixelRect Screen::SafeArea() {
    return {s_insets.left, s_insets.bottom, std::max(0, Width() - s_insets.left - s_insets.right),
            std::max(0, Height() - s_insets.bottom - s_insets.top)};
}

void Screen::SetSafeInsets(int left, int bottom, int right, int top) {
    s_insets = {left, bottom, right, top};
}

float Screen::Density() {
    return float(Width()) / kPhoneWidthInUnits;
}

glm::ivec2 Screen::WindowSize() {
    return s_windowSize;
}

void Screen::SetWindowSize(glm::ivec2 size) {
    // Width needs at least 1 here, or the bounds of its clamp would cross.
    s_windowSize = {std::max(size.x, 1), std::max(size.y, 1)};
}

PixelRect Screen::Viewport() {
    // The bars share what is left: (1920 - 810) / 2 = 555 on each side.
    return {(s_windowSize.x - Width()) / 2, 0, Width(), Height()};
}

float Screen::RenderScale() {
    return s_renderScale;
}

void Screen::SetRenderScale(float scale) {
    // Clamping would let NaN through.
    s_renderScale = std::isnan(scale) ? 1 : std::clamp(scale, kSmallestRenderScale, 1.0f);
}

void Screen::LimitRenderScale(float most) {
    s_mostRenderScale = most;
}

glm::ivec2 Screen::RenderSize() {
    // The lower of the two wins: 540 x 960 at 0.7 becomes 378 x 672.
    const float scale = std::min(s_renderScale, s_mostRenderScale);
    const auto scaled = [scale](int pixels) { return std::max(1, int(std::lrint(float(pixels) * scale))); };
    return {scaled(Width()), scaled(Height())};
}

int Screen::TargetFrameRate() {
    return s_targetFrameRate;
}

void Screen::SetTargetFrameRate(int framesPerSecond) {
    s_targetFrameRate = framesPerSecond;
}
