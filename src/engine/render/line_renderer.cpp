#include "engine/render/line_renderer.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/draw_context.h"

REGISTER_COMPONENT(LineRenderer);
// Late, so that it sees where the frame left its object.
REGISTER_COMPONENT(TrailRenderer, 20000);

void RibbonRenderer::SetStartColor(Color color) {
    colors = {{{0, color}, {1, colors.Evaluate(1)}}};
}

void RibbonRenderer::SetEndColor(Color color) {
    colors = {{{0, colors.Evaluate(0)}, {1, color}}};
}

DrawBounds RibbonRenderer::WorldBounds() const {
    const std::vector<Vec3> points = WorldPoints();
    if (points.empty())
        return {Position()};
    Bounds bounds{points.front(), points.front()};
    for (const Vec3& point : points)
        bounds.Include(point);
    return DrawBounds::Between(bounds.min - width, bounds.max + width);
}

void RibbonRenderer::Draw(DrawContext& context) {
    std::vector<Vec3> points = WorldPoints();
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (points.size() < 2)
        return;
    std::vector<float> distances{0};
    for (std::size_t i = 1; i < points.size(); ++i)
        distances.push_back(distances.back() + glm::distance(points[i - 1], points[i]));

    const std::size_t last = points.size() - 1;
    const Vec3 eye = context.ViewerToWorld()[3];
    std::vector<StreamVertex> vertices;
    std::vector<std::uint32_t> indices;
    for (std::size_t i = 0; i <= last; ++i) {
        const Vec3& before = points[i > 0 ? i - 1 : 0];
        const Vec3& after = points[i < last ? i + 1 : last];
        const Vec3 facing = flat ? Math::kUp : eye - points[i];
        const float u = distances[i] / distances.back();
        const Vec3 side = Math::Normalized(glm::cross(after - before, facing)) * (width * widthCurve.Evaluate(u) / 2);
        const Vec4 color = colors.Evaluate(u).ToVec4();
        vertices.push_back({points[i] - side, {u, 0}, color});
        vertices.push_back({points[i] + side, {u, 1}, color});
        if (const auto first = static_cast<std::uint32_t>(i * 2); i < last)
            indices.insert(indices.end(), {first, first + 1, first + 3, first, first + 3, first + 2});
    }
    context.DrawTriangles(*GetMaterial(), &Values(), vertices, indices);
}

void RibbonRenderer::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields.Optional("width", width);
    fields.Optional("widthCurve", widthCurve);
    fields.Optional("colors", colors);
    fields.Optional("flat", flat);
}

void TrailRenderer::Describe(Fields& fields) {
    RibbonRenderer::Describe(fields);
    fields.Optional("time", time);
    fields.Optional("minDistance", minDistance);
    fields.Optional("emitting", emitting);
}

void TrailRenderer::OnLateUpdate() {
    std::erase_if(m_marks, [oldest = Time::Now() - time](const Mark& mark) { return mark.time < oldest; });
    if (emitting && (m_marks.empty() || glm::distance(m_marks.back().position, Position()) >= minDistance))
        m_marks.push_back({Position(), Time::Now()});
}

void TrailRenderer::OnDisable() {
    RibbonRenderer::OnDisable();
    Clear();
}

std::vector<Vec3> TrailRenderer::WorldPoints() const {
    std::vector<Vec3> points;
    if (emitting && !m_marks.empty())
        points.push_back(Position());
    for (auto mark = m_marks.rbegin(); mark != m_marks.rend(); ++mark)
        points.push_back(mark->position);
    return points;
}
