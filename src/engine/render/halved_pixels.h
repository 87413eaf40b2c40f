#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

/// A picture at half its size, rounded down but at least one: each pixel is the mean of four.
std::vector<std::uint8_t> HalvedPixels(std::span<const std::uint8_t> pixels, glm::ivec2 size, std::size_t channels);
