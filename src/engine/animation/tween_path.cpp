/*
 * Measures a chain of cubic Bezier segments once, then finds points by share of its length, so
 * steady progress gives nearly steady speed whatever the spacing of the control points.
 */
#include "engine/animation/tween_path.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace {
constexpr std::size_t kSamplesPerSegment = 10;
}

// Entry i is the summed chord length up to sample i; without segments only the 0 remains.
TweenPath::TweenPath(const glm::vec3& start, std::vector<BezierSegment> segments)
    : m_start(start), m_segments(std::move(segments)), m_distances{0} {
    for (std::size_t i = 1; i <= m_segments.size() * kSamplesPerSegment; ++i)
        m_distances.push_back(m_distances.back() + glm::distance(PointAtSample(float(i - 1)), PointAtSample(float(i))));
}

glm::vec3 TweenPath::PointAt(float fraction) const {
    const float distance = std::max(fraction, 0.0f) * m_distances.back();
    // The next entry is strictly greater than the distance, so the division below never meets a
    // zero gap.
    const auto next = std::ranges::upper_bound(m_distances, distance);
    if (next == m_distances.end())
        return m_segments.empty() ? m_start : m_segments.back().end;
    const auto previous = next - 1;
    return PointAtSample(float(previous - m_distances.begin()) + (distance - *previous) / (*next - *previous));
}

glm::vec3 TweenPath::PointAtSample(float sample) const {
    const float position = sample / kSamplesPerSegment;
    // The final sample falls just past the last segment and is drawn back to its `t` = 1. Needs at
    // least one segment.
    const std::size_t index = std::min(std::size_t(position), m_segments.size() - 1);
    const BezierSegment& segment = m_segments[index];
    const glm::vec3& start = index == 0 ? m_start : m_segments[index - 1].end;
    const float t = position - float(index);
    const float u = 1 - t;
    return u * u * u * start + 3 * u * u * t * segment.startControl + 3 * u * t * t * segment.endControl +
           t * t * t * segment.end;
}
