#pragma once

#include <glm/vec3.hpp>

#include <vector>

/// One cubic Bezier segment. It starts where the one before it ends.
struct BezierSegment {
    glm::vec3 startControl{0};
    glm::vec3 endControl{0};
    glm::vec3 end{0};
};

/// A chain of cubic Bezier segments that is walked at constant speed.
class TweenPath {
public:
    TweenPath(const glm::vec3& start, std::vector<BezierSegment> segments);

    /// The point after `fraction` (clamped to 0..1) of the path's length.
    glm::vec3 PointAt(float fraction) const;

private:
    glm::vec3 PointAtSample(float sample) const;

    glm::vec3 m_start;
    std::vector<BezierSegment> m_segments;
    std::vector<float> m_distances; ///< From the start to each sample.
};
