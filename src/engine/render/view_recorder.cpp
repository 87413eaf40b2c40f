#include "engine/render/view_recorder.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/render/camera.h"
#include "engine/render/draw_host.h"
#include "engine/render/draw_recorder.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/render_system.h"
#include "engine/render/renderer.h"
#include "engine/render/shadow_fit.h"
#include "engine/scene/lifecycle.h"

#include <bit>
#include <glm/ext/matrix_clip_space.hpp>
#include <unordered_set>

namespace {

using Pass = DrawRecorder::Pass;

constexpr float kSunShare = 0.58f;    ///< Of the light on a face; the rest is ambient.
constexpr float kFlatOnFloor = 0.06f; ///< Metres. Nothing lower than this casts a shadow.
constexpr float kShadowPushTexels = 0.9f;
constexpr float kOverlayDepth = 10000;

class Frustum {
public:
    explicit Frustum(const Mat4& viewProjection) {
        const Mat4 rows = glm::transpose(viewProjection);
        for (int axis = 0; axis < 3; ++axis) {
            const int first = axis * 2;
            m_planes[first] = rows[3] + rows[axis];
            m_planes[first + 1] = rows[3] - rows[axis];
        }
    }

    bool Touches(const DrawBounds& bounds) const {
        return std::ranges::all_of(m_planes, [&](const Vec4& plane) {
            const Vec3 normal(plane);
            return glm::dot(normal, bounds.center) + plane.w + glm::dot(glm::abs(normal), bounds.extents) >= 0;
        });
    }

private:
    std::array<Vec4, 6> m_planes;
};

/// Views without light or fog.
std::vector<ViewUniforms> PlainViews(const Mat4& viewProjection, glm::ivec2 size, Vec4 eye) {
    ViewUniforms view;
    view.viewProjection = viewProjection;
    view.eye = eye;
    view.time = {Time::Now(), Time::UnscaledNow(), 0, 0};
    view.targetSize = {Vec2(size), 1.0f / Vec2(size)};
    return std::vector(DrawRecorder::kViewCount, view);
}

/// From over the viewer's left shoulder.
void LightStudio(ViewUniforms& view, const Mat4& viewerToWorld) {
    view.toSun = viewerToWorld * Vec4(glm::normalize(Vec3(-0.45f, 0.65f, -0.6f)), 0);
    view.sunColor = {0.5f, 0.47f, 0.38f, 0};
    view.ambientSky = {0.76f, 0.77f, 0.86f, 0};
    view.ambientGround = {0.58f, 0.56f, 0.66f, 0};
}

/// A view in which a unit is a pixel.
DrawRecorder BeginPixelView(DrawList& list, glm::ivec2 size) {
    const Vec2 pixels = size;
    list.views =
        PlainViews(glm::orthoLH_NO(0.0f, pixels.x, 0.0f, pixels.y, -kOverlayDepth, kOverlayDepth), size, {0, 0, -1, 0});
    LightStudio(list.views[DrawRecorder::kStudioView], Mat4(1));
    return DrawRecorder(list, nullptr, size, Math::Compose({pixels / 2.0f, -kOverlayDepth}, {}, Vec3(1)));
}

void DrawHosted(DrawRecorder& recorder, DrawHost& host) {
    recorder.Begin(Pass::Everything);
    recorder.SetLighting(true, false);
    Log::Guard("Drawing a canvas", [&] { host.DrawHosted(recorder); });
}

/// Works out one camera's list.
class CameraRecording {
public:
    CameraRecording(const Camera& camera, glm::ivec2 size)
        : m_system(RenderSystem::Get()), m_camera(camera),
          m_toWorld(Math::Compose(camera.Position(), camera.Owner().Rotation(), Vec3(1))),
          m_recorder(m_list, &camera, size, m_toWorld) {
        const Vec4 eye = camera.orthographic ? -m_toWorld[2] : m_toWorld[3];
        m_list.views = PlainViews(camera.ProjectionMatrix() * camera.ViewMatrix(), size, eye);
    }

    DrawList Record() && {
        SetUpLight();
        Gather();
        DrawBackground();

        m_recorder.Begin(Pass::Shadow);
        for (Renderer* caster : m_casters)
            m_recorder.Record(*caster, false);

        // Seen from above, the tallest things are the nearest.
        std::ranges::stable_sort(m_opaque, std::greater{}, &Opaque::top);
        m_recorder.Begin(Pass::Opaque);
        for (const Opaque& item : m_opaque)
            m_recorder.Record(*item.renderer, false);
        for (const RenderSystem::LooseDraw* draw : m_opaqueLoose)
            DrawLoose(*draw);
        m_recorder.Begin(Pass::Sorted);
        m_recorder.Mark(DrawCommand::Kind::EndOfOpaque);

        std::ranges::stable_sort(m_sorted, {}, &Sorted::key);
        for (const Sorted& item : m_sorted)
            DrawSorted(item);
        return std::move(m_list);
    }

private:
    struct Opaque {
        Renderer* renderer;
        float top;
    };
    /// One of a renderer, a canvas or a loose draw.
    struct Sorted {
        std::tuple<SortingLayer, int, int, float> key; ///< Then order, queue and nearness.
        Renderer* renderer = nullptr;
        DrawHost* host = nullptr;
        const RenderSystem::LooseDraw* loose = nullptr;
    };

    const Sun* ChooseSun() const {
        const Sun* best = nullptr;
        for (const Sun* sun : m_system.suns) {
            const bool lightsAll = (m_camera.cullingMask.bits & ~sun->cullingMask.bits) == 0;
            if (lightsAll && (!best || std::popcount(sun->cullingMask.bits) <= std::popcount(best->cullingMask.bits)))
                best = sun;
        }
        return best;
    }

    void SetUpLight() {
        const Sun* sun = ChooseSun();
        const Sun::Light light = sun ? sun->light : Sun::Light{};
        const Vec3 direction = sun ? sun->Owner().Forward() : Math::Euler(Sun::kDefaultAngles) * Math::kForward;
        const Environment& environment = m_system.environment;
        LightStudio(m_list.views[DrawRecorder::kStudioView], m_toWorld);

        ViewUniforms& view = m_list.views[DrawRecorder::kWorldView];
        view.toSun = Vec4(-direction, 0);
        view.sunColor = light.color.ToVec4() * light.intensity * kSunShare;
        view.ambientSky = environment.ambientSky.ToVec4();
        view.ambientGround = environment.ambientGround.ToVec4();
        // Pictures of single things have no floor for shadows to fall on.
        if (light.shadows && m_system.settings.shadowMapSize > 0 && !m_camera.targetTexture) {
            const ShadowFit fit =
                FitShadows(m_camera, direction, light.shadowDistance, m_system.settings.shadowMapSize);
            m_list.shadowMapSize = fit.mapSize;
            m_list.views[DrawRecorder::kSunView].viewProjection = fit.viewProjection;
            view.worldToShadow = Math::Compose(Vec3(0.5f), {}, Vec3(0.5f)) * fit.viewProjection;
            view.toSun.w = fit.texelSize * kShadowPushTexels;
        }
        m_list.views[DrawRecorder::kClearAirView] = view;

        if (environment.fog) {
            const Vec3 forward = m_toWorld[2];
            view.fogColor = environment.fogColor.ToVec4();
            view.fogPlane = Vec4(forward, -glm::dot(forward, m_camera.Position()) - environment.fogStart) /
                            std::max(environment.fogEnd - environment.fogStart, 0.001f);
        }
    }

    void Gather() {
        for (const auto& [host, root] : m_system.hosts) {
            if (!root)
                continue;
            m_hostRoots.insert(root.Get());
            const DrawHost::Placement place = host->HostPlacement();
            if (place.visible && !place.overlay &&
                (place.only ? place.only == &m_camera : m_camera.cullingMask.Contains(root->Layer())))
                m_sorted.push_back(
                    {{place.layer, place.order, RenderQueue::kTransparent, Nearness(root->Position())}, nullptr, host});
        }

        const Frustum view(m_list.views[DrawRecorder::kWorldView].viewProjection);
        const Frustum sunView(m_list.views[DrawRecorder::kSunView].viewProjection);
        for (Renderer* renderer : m_system.Renderers())
            if (m_camera.cullingMask.Contains(renderer->Owner().Layer()) && !renderer->IsBlank())
                Lifecycle::Guard(*renderer, [&] { Gather(*renderer, view, sunView); });

        for (const RenderSystem::LooseDraw& draw : m_system.looseDraws) {
            if (!draw.model || !draw.material || !m_camera.cullingMask.Contains(draw.layer))
                continue;
            if (draw.material->Queue() < RenderQueue::kFirstSorted)
                m_opaqueLoose.push_back(&draw);
            else
                m_sorted.push_back({{SortingLayer::Default, 0, draw.material->Queue(), 0}, nullptr, nullptr, &draw});
        }
    }

    void Gather(Renderer& renderer, const Frustum& view, const Frustum& sunView) {
        const DrawBounds bounds = renderer.WorldBounds();
        const bool inWorld = renderer.sortingLayer == SortingLayer::Default;
        const bool seen = view.Touches(bounds);
        const bool casts = m_list.shadowMapSize.x > 0 && renderer.castShadows && inWorld &&
                           bounds.Max().y > kFlatOnFloor && sunView.Touches(bounds);
        if ((!seen && !casts) || IsHosted(renderer.Owner()))
            return;

        int firstQueue = std::numeric_limits<int>::max();
        int lastQueue = 0;
        for (int slot = 0; slot < renderer.MaterialCount(); ++slot) {
            const int queue = renderer.GetMaterial(slot)->Queue();
            firstQueue = std::min(firstQueue, queue);
            lastQueue = std::max(lastQueue, queue);
        }
        const bool opaque = inWorld && firstQueue < RenderQueue::kFirstSorted;
        if (casts && opaque)
            m_casters.push_back(&renderer);
        if (seen && opaque)
            m_opaque.push_back({&renderer, bounds.Max().y});
        if (seen && (!inWorld || lastQueue >= RenderQueue::kFirstSorted))
            m_sorted.push_back(
                {{renderer.sortingLayer, renderer.sortingOrder, lastQueue, Nearness(bounds.center)}, &renderer});
    }

    bool IsHosted(const Object& object) const {
        for (const Object* above = &object; above && !m_hostRoots.empty(); above = above->Parent().Get())
            if (m_hostRoots.contains(above))
                return true;
        return false;
    }

    float Nearness(Vec3 point) const {
        const float nearness = glm::dot(m_camera.Position() - point, Vec3(m_toWorld[2]));
        return std::isnan(nearness) ? 0 : nearness;
    }

    void DrawBackground() {
        if (!m_camera.clearsColor && !m_camera.targetTexture)
            return;
        const Environment& environment = m_system.environment;
        m_list.clearColor = m_camera.background.value_or(environment.fogColor).ToVec4();
        if (!m_camera.background && environment.sky)
            m_recorder.Cover(*environment.sky, nullptr);
    }

    void DrawSorted(const Sorted& item) {
        if (item.host)
            return DrawHosted(m_recorder, *item.host);
        const SortingLayer layer = std::get<SortingLayer>(item.key);
        m_recorder.Begin(layer == SortingLayer::Default ? Pass::Sorted : Pass::Everything);
        if (item.renderer)
            m_recorder.Record(*item.renderer, layer == SortingLayer::Ui);
        else
            DrawLoose(*item.loose);
    }

    void DrawLoose(const RenderSystem::LooseDraw& draw) {
        m_recorder.SetLighting(false, false);
        MaterialValues values;
        for (int slot = 0; slot < std::ssize(draw.model->Mesh().slots); ++slot) {
            for (std::size_t i = 0; i < draw.matrices.size(); ++i) {
                if (i < draw.values.size())
                    values.SetFloat(draw.property, draw.values[i]);
                m_recorder.DrawModel({*draw.model, *draw.material, &values, draw.matrices[i], slot});
            }
        }
    }

    RenderSystem& m_system;
    const Camera& m_camera;
    Mat4 m_toWorld;
    DrawList m_list;
    DrawRecorder m_recorder;

    std::unordered_set<const Object*> m_hostRoots;
    std::vector<Renderer*> m_casters;
    std::vector<Opaque> m_opaque;
    std::vector<const RenderSystem::LooseDraw*> m_opaqueLoose;
    std::vector<Sorted> m_sorted;
};

} // namespace

DrawList RecordCamera(const Camera& camera, glm::ivec2 size) {
    Log::Guard("Before drawing", [&] { Camera::OnBeforeDraw()(camera); });
    DrawList list = CameraRecording(camera, size).Record();
    if (camera.depthTexture) {
        list.depthCopy = camera.depthTexture;
        list.globals.SetTexture("_CameraDepthTexture", camera.depthTexture);
    }
    return list;
}

DrawList RecordOverlay(glm::ivec2 size) {
    std::vector<std::pair<int, DrawHost*>> hosts;
    for (const auto& [host, root] : RenderSystem::Get().hosts) {
        if (!root)
            continue;
        if (const DrawHost::Placement place = host->HostPlacement(); place.visible && place.overlay)
            hosts.emplace_back(place.order, host);
    }
    std::ranges::stable_sort(hosts, {}, &std::pair<int, DrawHost*>::first);

    DrawList list;
    DrawRecorder recorder = BeginPixelView(list, size);
    for (const auto& [order, host] : hosts)
        DrawHosted(recorder, *host);
    return list;
}

DrawList RecordModel(ModelDraw draw, glm::ivec2 size) {
    DrawList list;
    list.clearColor = Vec4(0);
    DrawRecorder recorder = BeginPixelView(list, size);
    recorder.SetLighting(true, false);
    for (draw.slot = 0; draw.slot < std::ssize(draw.model.Mesh().slots); ++draw.slot)
        recorder.DrawModel(draw);
    return list;
}

DrawList RecordBlit(const Ref<Texture>& source, glm::ivec2 size, const Material& material) {
    DrawList list;
    list.clearColor = Vec4(0);
    list.views = PlainViews(Mat4(1), size, {0, 0, -1, 0});
    MaterialValues values;
    values.SetTexture(ShaderProperty::MainTexture(), source);
    DrawRecorder(list, nullptr, size, Mat4(1)).Cover(material, &values);
    return list;
}
