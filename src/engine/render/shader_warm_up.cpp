/*
 * Draws one unseen triangle for each listed ShaderUse, a share per update, so the driver meets it
 * before the game needs it. OnUpdate takes the next share, RecordWarmUp turns it into a DrawList
 * and GlPipeline draws that. ShaderUse::Of goes the other way, from a DrawState to its
 * description, so whatever it notes there RecordWarmUp has to be able to rebuild.
 */
#include "engine/render/shader_warm_up.h"

#include "engine/assets/fields.h"
#include "engine/render/draw_list.h"
#include "engine/render/gl/gl_pipeline.h"
#include "engine/render/rendering.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"
#include "engine/scene/engine.h"

REGISTER_COMPONENT(ShaderWarmUp);

namespace {

constexpr std::size_t kFrames = 24;

/// A list that draws one triangle with each. The textures that it makes are the `owner`'s.
DrawList RecordWarmUp(std::span<const ShaderUse> uses, const Referable* owner) {
    DrawList list{.shadowMapSize = {9, 12}, .views = {{}}, .indices = {0, 1, 2}, .instances = {{}}};
    const auto mesh = std::make_shared<DrawMesh>(DrawMesh{.indices = list.indices});
    for (const Vec3& corner : {Vec3(0), Math::kUp, Math::kRight}) {
        mesh->vertices.push_back({corner});
        list.vertices.push_back({corner});
    }
    const auto poses = std::make_shared<PoseTable>(PoseTable{1, {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}});

    for (const ShaderUse& use : uses) {
        DrawState state{.shader = &Shader::Find(use.shader),
                        .blend = use.blend,
                        .depthTest = use.depthTest,
                        .depthWrite = use.depthWrite,
                        .mesh = mesh};
        // A macro found in kMacros becomes the variant bit of its index, so the third one sets 1
        // << 2 = 4; the rest are taken for keywords of a material.
        for (const std::string& macro : use.macros) {
            const auto known = std::ranges::find(ShaderVariant::kMacros, macro);
            if (known != std::end(ShaderVariant::kMacros))
                state.variant |= 1u << (known - ShaderVariant::kMacros);
            else
                state.keywords.push_back(macro);
        }
        // A texture is made only when a flag asks for one; without it, Of would find both flags
        // false too.
        if (use.singleChannel || use.mipmaps) {
            const TextureOptions options{.singleChannel = use.singleChannel, .mipmaps = use.mipmaps};
            state.values = {
                {.property = ShaderProperty::MainTexture(), .texture = Texture::Create({8, 8}, options, owner)}};
        }
        if (state.variant & ShaderVariant::Posed)
            state.poses = poses;
        // A stream counts indices, 3 for the triangle, while instances count copies of the mesh,
        // here 1.
        const bool isStream = state.variant & ShaderVariant::Stream;
        (use.shader == "passes/shadow" ? list.shadowCommands : list.commands)
            .push_back(
                {isStream ? DrawCommand::Kind::Stream : DrawCommand::Kind::Instances, state, 0, isStream ? 3u : 1u});
    }
    return list;
}

} // namespace

ShaderUse ShaderUse::Of(const DrawState& state) {
    ShaderUse use{state.shader->Name(), {}, state.blend, state.depthTest, state.depthWrite};
    for (unsigned bit = 0; bit < std::size(ShaderVariant::kMacros); ++bit) {
        if (state.variant & (1u << bit))
            use.macros.emplace_back(ShaderVariant::kMacros[bit]);
    }
    // Variant macros come first, in the order of their bits, because comparing two uses takes the
    // order of the vector into account.
    use.macros.insert(use.macros.end(), state.keywords.begin(), state.keywords.end());
    const auto main = std::ranges::find(state.values, ShaderProperty::MainTexture(), &MaterialValues::Entry::property);
    if (main != state.values.end() && main->texture) {
        use.singleChannel = main->texture->Options().singleChannel;
        use.mipmaps = main->texture->Options().mipmaps;
    }
    return use;
}

void ShaderUse::Describe(Fields& fields) {
    fields.Required("shader", shader);
    fields.Optional("macros", macros);
    fields.Optional("blend", blend);
    fields.Optional("depthTest", depthTest);
    fields.Optional("depthWrite", depthWrite);
    fields.Optional("singleChannel", singleChannel);
    fields.Optional("mipmaps", mipmaps);
}

void ShaderWarmUp::Describe(Fields& fields) {
    fields.Required("uses", uses);
}

void ShaderWarmUp::OnUpdate() {
    // The + 1 keeps it to at most kFrames shares: 100 uses go 5 at a time and take 20 updates. The
    // second term trims the last share and reaches 0 when all are done. `uses` must not shrink
    // meanwhile, as the difference is unsigned.
    const std::size_t count = std::min(uses.size() / kFrames + 1, uses.size() - m_done);
    if (count == 0 || !Engine::Get().IsDrawing())
        return;
    const auto next = std::span(uses).subspan(std::exchange(m_done, m_done + count), count);
    GlPipeline::DrawUnseen(RecordWarmUp(next, this), Rendering::Settings());
}
