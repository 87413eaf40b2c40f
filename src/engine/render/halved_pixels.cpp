#include "engine/render/halved_pixels.h"

#include <glm/common.hpp>

std::vector<std::uint8_t> HalvedPixels(std::span<const std::uint8_t> pixels, glm::ivec2 size, std::size_t channels) {
    if (pixels.empty())
        return {};
    const glm::ivec2 half = glm::max(size / 2, 1);
    const std::size_t right = size.x > 1 ? channels : 0;
    const std::size_t up = size.y > 1 ? channels * size.x : 0;
    std::vector<std::uint8_t> halved(channels * half.x * half.y);
    auto to = halved.begin();
    for (int y = 0; y < half.y; ++y) {
        for (int x = 0; x < half.x; ++x) {
            const std::uint8_t* from = &pixels[2 * (up * y + right * x)];
            for (std::size_t i = 0; i < channels; ++i, ++from)
                *to++ = static_cast<std::uint8_t>((from[0] + from[right] + from[up] + from[up + right] + 2) / 4);
        }
    }
    return halved;
}
