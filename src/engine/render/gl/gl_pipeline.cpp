#include "engine/render/gl/gl_pipeline.h"

#include "engine/render/gl/gl_context.h"
#include "engine/render/gl/gl_painter.h"
#include "engine/render/texture.h"

namespace {

using Kind = GlTarget::Kind;

// Targets that are alike but for this are not shared. The bloom's levels count from 1.
constexpr int kUseForPictures = -1;
constexpr int kUseForKeeping = -2;

/// What the pipeline keeps with one context.
class Device {
public:
    static Device& Get() {
        static std::optional<Device> device;
        GlContext::Require();
        if (!device || device->m_generation != GlContext::Generation())
            device.emplace();
        return *device;
    }

    /// A target for the present frame; `use` tells apart those that are alike.
    GlTarget& Target(Kind kind, glm::ivec2 size, int use = 0) {
        auto& kept = m_targets.try_emplace({kind, size.x, size.y, use}, kind, size).first->second;
        kept.idleFrames = 0;
        return kept.target;
    }

    const GlTarget& Window(glm::ivec2 origin, glm::ivec2 size) {
        if (!m_window || m_window->Origin() != origin || m_window->Size() != size)
            m_window.emplace(origin, size);
        return *m_window;
    }

    /// Dragging the window's edge asks for a new size every frame.
    void DropIdleTargets() {
        constexpr int kMostIdleFrames = 5;
        for (auto kept = m_targets.begin(); kept != m_targets.end();)
            kept = ++kept->second.idleFrames > kMostIdleFrames ? m_targets.erase(kept) : std::next(kept);
    }

    GlPainter painter;
    const GlTarget* frame = nullptr;

private:
    struct Kept {
        Kept(Kind kind, glm::ivec2 size) : target(kind, size) {}
        GlTarget target;
        int idleFrames = 0;
    };

    int m_generation = GlContext::Generation();
    std::map<std::tuple<Kind, int, int, int>, Kept> m_targets;
    std::optional<GlTarget> m_window;
};

AntiAliasing Settled(AntiAliasing wanted) {
    if (wanted != AntiAliasing::Automatic)
        return wanted;
    return GlContext::IsSoftware() ? AntiAliasing::Filter : AntiAliasing::Multisample;
}

bool IsInMemory(ShadowDrawing wanted) {
    return wanted == ShadowDrawing::Automatic ? GlContext::IsSoftware() : wanted == ShadowDrawing::InMemory;
}

/// Leaves the cameras' picture in `world`.
void DrawCameras(Device& device, const FramePlan& plan, AntiAliasing antiAliasing, const GlTarget& world) {
    if (antiAliasing == AntiAliasing::Multisample) {
        const GlTarget& samples = device.Target(Kind::Multisampled, world.Size());
        for (const DrawList& list : plan.cameras)
            device.painter.Paint(list, samples);
        samples.ResolveInto(world.Picture());
        return;
    }

    auto lists = std::span(plan.cameras);
    if (antiAliasing == AntiAliasing::Filter) {
        // Only the opaque world is filtered: text and particles come afterwards and stay sharp.
        const GlTarget& rough = device.Target(Kind::Color, world.Size());
        rough.BorrowDepth(world);
        device.painter.Paint(lists.front(), rough,
                             [&] { device.painter.Redraw(rough, world, {"passes/smooth_edges"}); });
        lists = lists.subspan(1);
    }
    for (const DrawList& list : lists)
        device.painter.Paint(list, world);
}

void AddBloom(Device& device, const FramePlan::Glow& bloom, const GlTarget& world) {
    // The pyramid starts at about the same size on any screen, so the glow covers the same share of it.
    constexpr int kFirstLevelHeight = 240;
    glm::ivec2 size = glm::max(world.Size() * kFirstLevelHeight / world.Size().y, 1);
    std::vector<const GlTarget*> levels;
    for (int i = 0; i < bloom.levels; ++i, size = glm::max(size / 2, 1))
        levels.push_back(&device.Target(Kind::Color, size, i + 1));

    GlPainter::Pass bright{"passes/bloom_blur", {"BRIGHT_ONLY"}};
    bright.values.SetFloat("_Threshold", bloom.threshold);
    device.painter.Redraw(world, *levels.front(), bright);
    for (std::size_t i = 1; i < levels.size(); ++i)
        device.painter.Redraw(*levels[i - 1], *levels[i], {"passes/bloom_blur"});
    for (std::size_t i = levels.size() - 1; i > 0; --i)
        device.painter.Redraw(*levels[i], *levels[i - 1], {.shader = "passes/bloom_blur", .blend = BlendMode::Alpha});

    GlPainter::Pass add{.blend = BlendMode::Additive};
    add.values.SetFloat("_Gain", bloom.intensity);
    device.painter.Redraw(*levels.front(), world, add);
}

/// Leaves the overlay in `frame`: over the `world`, which may be the same target, or over nothing if it hides that.
void DrawOverlay(Device& device, const DrawList& overlay, AntiAliasing antiAliasing, const GlTarget& world,
                 const GlTarget& frame) {
    // A canvas smooths its own shapes, but not the models that stand in it.
    const bool hasModels = std::ranges::count(overlay.commands, DrawCommand::Kind::Instances, &DrawCommand::kind) > 0;
    const GlTarget& target = hasModels && antiAliasing == AntiAliasing::Multisample
                                 ? device.Target(Kind::Multisampled, frame.Size())
                                 : frame;
    if (&world != &target && overlay.veil < 1)
        device.painter.Redraw(world, target,
                              world.Size() == target.Size() ? GlPainter::Pass{"passes/copy", {"SAME_SIZE"}}
                                                            : GlPainter::Pass{});
    device.painter.Paint(overlay, target);
    if (&target != &frame)
        target.ResolveInto(frame.Picture());
}

void BlackenBars(const GlPipeline::WindowPlace& place, glm::ivec2 size) {
    if (place.windowSize == size)
        return;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

} // namespace

int GlPipeline::DrawFrame(const FramePlan& plan, const std::optional<WindowPlace>& place) {
    Device& device = Device::Get();
    device.DropIdleTargets();
    device.painter.SetShadowsInMemory(IsInMemory(plan.shadowDrawing));
    const AntiAliasing antiAliasing = Settled(plan.antiAliasing);

    // The overlay goes straight into the window, but for a multisampled one, which has to be resolved first.
    const bool isDirect = place && antiAliasing != AntiAliasing::Multisample;
    const GlTarget& frame =
        isDirect ? device.Window(place->origin, plan.size) : device.Target(Kind::ColorAndDepth, plan.size);
    // A kept picture must not get the overlay drawn over it.
    const GlTarget& world = device.Target(Kind::ColorAndDepth, plan.worldSize, plan.keepsWorld ? kUseForKeeping : 0);
    device.frame = isDirect ? nullptr : &frame;
    if (!plan.cameras.empty()) {
        DrawCameras(device, plan, antiAliasing, world);
        if (plan.bloom.levels > 0 && plan.bloom.intensity > 0)
            AddBloom(device, plan.bloom, world);
    }
    if (place) {
        place->beforeUse();
        BlackenBars(*place, plan.size);
    }
    DrawOverlay(device, plan.overlay, antiAliasing, world, frame);
    if (place && !isDirect)
        frame.CopyIntoWindow(place->origin);
    if (GlContext::IsSoftware())
        glFlush();
    return device.painter.TakeDrawCalls();
}

int GlPipeline::DrawTexture(const DrawList& list, Texture& target) {
    Device& device = Device::Get();
    // Stills come in every size and share a few targets. None has a power of two for a side, for which a software
    // driver would compile code of its own.
    constexpr int kStep = 130;
    GlTarget& samples = device.Target(Kind::Multisampled, (target.Size() + kStep - 1) / kStep * kStep, kUseForPictures);
    samples.Crop(target.Size());
    device.painter.Paint(list, samples);
    samples.ResolveInto(GlTexture::Of(target).name);
    return device.painter.TakeDrawCalls();
}

void GlPipeline::DrawUnseen(DrawList list, const RenderSettings& settings) {
    Device& device = Device::Get();
    device.painter.SetShadowsInMemory(IsInMemory(settings.shadowDrawing));
    list.commands.push_back({DrawCommand::Kind::EndOfOpaque});
    FramePlan plan;
    plan.cameras.push_back(std::move(list));
    // No side is a power of two, as in a window: see `DrawTexture`.
    DrawCameras(device, plan, Settled(settings.antiAliasing), device.Target(Kind::ColorAndDepth, {9, 12}));
    device.painter.TakeDrawCalls();
}

std::vector<std::uint8_t> GlPipeline::ReadFrame() {
    const GlTarget& frame = *Device::Get().frame;
    return ReadGlTexture(frame.Picture(), frame.Size());
}

std::vector<std::uint8_t> GlPipeline::ReadTexture(Texture& texture) {
    GlContext::Require();
    return ReadGlTexture(GlTexture::Of(texture).name, texture.Size());
}

void GlPipeline::Compile(const Shader& shader, unsigned variant, const std::vector<std::string>& keywords) {
    Device::Get().painter.ProgramFor(shader, variant, keywords);
}
