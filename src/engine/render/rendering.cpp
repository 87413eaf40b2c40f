/*
 * Turns the scene into a FramePlan on the processor and hands it to GlPipeline to be drawn.
 * DrawFrame and CaptureFrame both go through Draw, which plans, flushes the pictures waiting in
 * `pendingPictures`, draws and fills the statistics; ShaderUses stops after the plan and reads the
 * shaders from it. What outlives a call sits in the RenderSystem, apart from `s_hasWindow`, which
 * decides whether DrawFrame has a window to show its picture in. DrawInstanced and Blit only queue
 * work for a later draw.
 */
#include "engine/render/rendering.h"

#include "engine/base/time.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/gl/gl_context.h"
#include "engine/render/gl/gl_pipeline.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/render_system.h"
#include "engine/render/shader_warm_up.h"
#include "engine/render/texture.h"
#include "engine/render/view_recorder.h"

#include <stb/stb_image_write.h>

namespace {

// The window may be opened before the engine and closed after it.
bool s_hasWindow = false;

int CountTriangles(const std::vector<DrawCommand>& commands) {
    std::size_t triangles = 0;
    for (const DrawCommand& command : commands)
        triangles += command.TriangleCount();
    return static_cast<int>(triangles);
}

/// Those that draw to the screen, in their order. The others' pictures are recorded on the way.
std::vector<const Camera*> ScreenCameras(const RenderSystem& system) {
    std::vector<Camera*> cameras = system.cameras;
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    std::vector<const Camera*> screen;
    for (Camera* camera : cameras) {
        if (camera->targetTexture)
            camera->Render();
        else
            screen.push_back(camera);
    }
    return screen;
}

/// Set while time stands still and an overlay leaves so little of the world to see that its last picture will do.
std::optional<RenderSystem::Moment> StillMoment(const RenderSystem& system, const FramePlan& plan,
                                                std::span<const Camera* const> cameras) {
    constexpr float kThickVeil = 0.75f;
    if (plan.overlay.veil < kThickVeil || Time::Delta() > 0)
        return std::nullopt;
    RenderSystem::Moment moment{Time::Now(), system.RendererChanges(), GlContext::Generation(), plan.worldSize, {}};
    for (const Camera* camera : cameras)
        moment.views.push_back(camera->ProjectionMatrix() * camera->ViewMatrix());
    return moment;
}

void RecordWorld(const RenderSystem& system, FramePlan& plan, std::span<const Camera* const> cameras) {
    for (const Camera* camera : cameras)
        plan.cameras.push_back(RecordCamera(*camera, plan.worldSize));
    // With no screen camera an empty list stands in, so there is still something to clear behind
    // the overlay, and nothing in it to smooth.
    if (plan.cameras.empty()) {
        plan.cameras.emplace_back();
        plan.antiAliasing = AntiAliasing::Off;
    }
    // The first list has to clear, or the frame would start from whatever the target held before;
    // later cameras may draw over it.
    if (!plan.cameras.front().clearColor)
        plan.cameras.front().clearColor = Color::Black().ToVec4();

    if (!system.blooms.empty()) {
        const int tier =
            Math::Clamp(system.settings.qualityTier, RenderSettings::kLowestTier, RenderSettings::kHighestTier);
        plan.bloom = {system.blooms.back()->intensity, system.blooms.back()->threshold, tier + 1};
    }
}

FramePlan PlanFrame(RenderSystem& system) {
    FramePlan plan;
    plan.size = glm::max(Screen::Size(), 1);
    plan.worldSize = glm::max(Screen::RenderSize(), 1);
    plan.antiAliasing = system.settings.antiAliasing;
    plan.shadowDrawing = system.settings.shadowDrawing;
    plan.overlay = RecordOverlay(plan.size);
    // Comes before the return below, so cameras with a target texture are rendered even when the
    // overlay hides the world on the screen.
    const std::vector<const Camera*> cameras = ScreenCameras(system);
    // Emptied first, so a frame that returns early leaves no moment behind and the next one
    // records the world anew.
    const auto kept = std::exchange(system.keptWorld, std::nullopt);
    if (plan.overlay.veil == 1)
        return plan;

    system.keptWorld = StillMoment(system, plan, cameras);
    plan.keepsWorld = system.keptWorld.has_value();
    // The first still frame finds nothing kept and records the world; those after it that look
    // alike leave `plan.cameras` empty and rely on that picture.
    if (plan.keepsWorld && kept && kept->LooksLike(*system.keptWorld))
        system.keptWorld = kept; // Or a slow camera would never be seen to move.
    else
        RecordWorld(system, plan, cameras);
    return plan;
}

void Draw(const std::optional<GlPipeline::WindowPlace>& place) {
    RenderSystem& system = RenderSystem::Get();
    system.scenery.Tidy();
    const FramePlan plan = PlanFrame(system);

    DrawStatistics& statistics = system.statistics;
    // Waiting pictures are flushed before the frame that may sample them, and after planning,
    // which can record more. The assignment also sets the fields it does not name back to their
    // defaults, so the sums below start afresh.
    statistics = {system.pendingPictures.Flush(), CountTriangles(plan.overlay.commands)};
    statistics.drewWorld = !plan.cameras.empty();
    statistics.drawCalls += GlPipeline::DrawFrame(plan, place);
    for (const DrawList& list : plan.cameras) {
        statistics.triangles += CountTriangles(list.commands);
        statistics.shadowTriangles += CountTriangles(list.shadowCommands);
    }
    // Asking can stall a graphics chip, so only tests and the driver do.
    if (!place)
        GlContext::LogErrors();
}

} // namespace

Color Picture::At(int x, int y) const {
    // Rows are stored from the top, so y is turned round: in a picture 4 high, y = 0 reads row 3.
    // `at` checks against the whole buffer only, so x must lie within the width.
    const std::uint8_t* pixel = &pixels.at((static_cast<std::size_t>(size.y - 1 - y) * size.x + x) * 4);
    return Color{pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void Picture::SavePng(const std::filesystem::path& file) const {
    if (!stbi_write_png(file.c_str(), size.x, size.y, 4, pixels.data(), size.x * 4))
        throw std::runtime_error("Cannot write the picture " + file.string());
}

RenderSettings& Rendering::Settings() {
    return RenderSystem::Get().settings;
}

MaterialValues& Rendering::Globals() {
    return RenderSystem::Get().globals;
}

void Rendering::DrawInstanced(const Model& model, const Material& material, std::span<const glm::mat4> matrices,
                              int layer, InstanceValues perInstance) {
    if (matrices.empty())
        return;
    std::vector<RenderSystem::LooseDraw>& draws = RenderSystem::Get().looseDraws;
    // A draw without a model is a free slot. Taking it over keeps the memory of its vectors, and
    // `assign` copies the spans, so the caller may drop its data after the call.
    const auto unused = std::ranges::find_if(draws, [](const auto& draw) { return !draw.model; });
    RenderSystem::LooseDraw& draw = unused != draws.end() ? *unused : draws.emplace_back();
    draw.model = model;
    draw.material = material;
    draw.layer = layer;
    draw.matrices.assign(matrices.begin(), matrices.end());
    draw.property = perInstance.property;
    draw.values.assign(perInstance.values.begin(), perInstance.values.end());
}

// Only records: the picture is made when the next Draw flushes, so `destination` keeps its old
// content until then. It must not be null, as its size is read here.
void Rendering::Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination, const Material& material) {
    RenderSystem::Get().pendingPictures.Add(destination, RecordBlit(source, destination->Size(), material));
}

void Rendering::AddHost(DrawHost& host, Object& root) {
    // Adding a host twice leaves one entry, with the newer root and at the end of the list.
    RemoveHost(host);
    RenderSystem::Get().hosts.push_back({&host, root});
}

void Rendering::RemoveHost(DrawHost& host) {
    std::erase_if(RenderSystem::Get().hosts, [&host](const RenderSystem::Host& entry) { return entry.host == &host; });
}

void Rendering::UseCurrentContext() {
    GlContext::AdoptCurrent();
    s_hasWindow = true;
}

void Rendering::ReleaseContext() {
    GlContext::Abandon();
    s_hasWindow = false;
}

void Rendering::DrawFrame(const std::function<void()>& beforeWindow) {
    if (!s_hasWindow)
        return Draw({});
    Draw(GlPipeline::WindowPlace{
        Screen::WindowSize(), {Screen::Viewport().x, Screen::Viewport().y}, beforeWindow ? beforeWindow : [] {}});
}

bool Rendering::IsSoftware() {
    return GlContext::IsSoftware();
}

Picture Rendering::CaptureFrame() {
    Draw({});
    Picture picture{glm::max(Screen::Size(), 1), GlPipeline::ReadFrame()};
    const std::ptrdiff_t rowBytes = std::ptrdiff_t{picture.size.x} * 4;
    const auto row = [&](int y) { return picture.pixels.begin() + y * rowBytes; };
    std::vector<std::uint8_t> alphas(rowBytes);
    for (std::size_t alpha = 3; alpha < alphas.size(); alpha += 4)
        alphas[alpha] = 255;
    // Turns the rows top first and makes each opaque with a mask of 0, 0, 0, 255. Of 5 rows, 0 and
    // 1 swap with 4 and 3, and row 2 stays. A lower row gets its mask when the loop reaches it,
    // after its swap.
    for (int y = 0; y < picture.size.y; ++y) {
        if (y < picture.size.y / 2)
            std::swap_ranges(row(y), row(y + 1), row(picture.size.y - 1 - y));
        std::transform(row(y), row(y + 1), alphas.begin(), row(y), std::bit_or{});
    }
    return picture;
}

void Rendering::SaveFrame(const std::filesystem::path& file) {
    CaptureFrame().SavePng(file);
}

std::vector<ShaderUse> Rendering::ShaderUses() {
    FramePlan plan = PlanFrame(RenderSystem::Get());
    // Planning may have noted a moment as kept; left in place, it would let the next Draw reuse an
    // older picture for it.
    RenderSystem::Get().keptWorld.reset(); // Nothing was drawn.
    plan.cameras.push_back(std::move(plan.overlay));
    std::vector<ShaderUse> uses;
    for (const DrawList& list : plan.cameras) {
        for (const std::vector<DrawCommand>* commands : {&list.shadowCommands, &list.commands}) {
            for (const DrawCommand& command : *commands) {
                if (command.state.shader)
                    uses.push_back(ShaderUse::Of(command.state));
            }
        }
    }
    return uses;
}

const DrawStatistics& Rendering::Statistics() {
    return RenderSystem::Get().statistics;
}
