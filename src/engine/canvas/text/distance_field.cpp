#include "engine/canvas/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kFar = 1e9f;

/// The exact squared distance transform of a grid, one line at a time: the lower envelope of a parabola on each cell.
class DistanceTransform {
public:
    explicit DistanceTransform(glm::ivec2 size) : m_size(size) {
        const size_t longest = std::max(size.x, size.y);
        m_line.resize(longest);
        m_roots.resize(longest);
        m_bounds.resize(longest + 1);
    }

    /// Only every `rowStep`th row is finished, since no other is sampled.
    void Run(std::vector<float>& grid, int rowStep) {
        for (int x = 0; x < m_size.x; ++x)
            RunLine(&grid[x], m_size.x, m_size.y);
        for (int y = rowStep / 2; y < m_size.y; y += rowStep)
            RunLine(&grid[size_t(y) * m_size.x], 1, m_size.x);
    }

private:
    void RunLine(float* cells, ptrdiff_t stride, int count) {
        int top = -1;
        for (int i = 0; i < count; ++i) {
            m_line[i] = cells[i * stride];
            if (m_line[i] >= kFar)
                continue;
            float crossing = -kFar;
            for (; top >= 0; --top) {
                const int root = m_roots[top];
                crossing = (m_line[i] - m_line[root] + float(i * i - root * root)) / float(2 * (i - root));
                if (crossing > m_bounds[top])
                    break;
            }
            m_roots[++top] = i;
            m_bounds[top] = top == 0 ? -kFar : crossing;
        }
        if (top < 0)
            return;
        m_bounds[top + 1] = kFar;
        for (int i = 0, k = 0; i < count; ++i) {
            while (m_bounds[k + 1] < float(i))
                ++k;
            const int root = m_roots[k];
            cells[i * stride] = m_line[root] + float((i - root) * (i - root));
        }
    }

    glm::ivec2 m_size;
    std::vector<float> m_line, m_bounds;
    std::vector<int> m_roots;
};

} // namespace

GlyphBitmap MakeDistanceField(const GlyphBitmap& coverage, int oversample) {
    if (coverage.pixels.empty())
        return {};
    const float emsPerPixel = (coverage.max.x - coverage.min.x) / float(coverage.size.x);
    const float spread = Font::kFieldSpread / emsPerPixel;
    const int border = int(std::ceil(spread));

    GlyphBitmap field;
    field.size = (coverage.size + 2 * border + oversample - 1) / oversample;
    const glm::ivec2 size = field.size * oversample;
    field.min = coverage.min - float(border) * emsPerPixel;
    field.max = field.min + glm::vec2(size) * emsPerPixel;

    // A partly covered pixel says how far from its centre the edge runs, which keeps curves smooth.
    std::vector<float> outside(size_t(size.x) * size.y, kFar), inside(outside.size(), 0);
    for (int y = 0; y < coverage.size.y; ++y) {
        for (int x = 0; x < coverage.size.x; ++x) {
            const uint8_t covered = coverage.pixels[size_t(y) * coverage.size.x + x];
            if (covered == 0)
                continue;
            const size_t cell = size_t(y + border) * size.x + x + border;
            const float toEdge = 0.5f - float(covered) / 255;
            outside[cell] = toEdge > 0 ? toEdge * toEdge : 0;
            inside[cell] = covered == 255 ? kFar : toEdge < 0 ? toEdge * toEdge : 0;
        }
    }
    DistanceTransform transform(size);
    transform.Run(outside, oversample);
    transform.Run(inside, oversample);

    field.pixels.reserve(size_t(field.size.x) * field.size.y);
    for (int y = oversample / 2; y < size.y; y += oversample) {
        for (int x = oversample / 2; x < size.x; x += oversample) {
            const size_t cell = size_t(y) * size.x + x;
            const float distance = std::sqrt(inside[cell]) - std::sqrt(outside[cell]);
            field.pixels.push_back(uint8_t(std::lround(std::clamp(0.5f + 0.5f * distance / spread, 0.f, 1.f) * 255)));
        }
    }
    return field;
}
