#include "engine/platform/debug_gui.h"

#include "engine/base/time.h"
#include "engine/platform/input.h"
#include "engine/render/draw_context.h"
#include "engine/render/draw_host.h"
#include "engine/render/material.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"
#include "engine/scene/engine.h"
#include "engine/scene/object.h"

#include <imgui.h>
#include <imgui_internal.h>

namespace {

// clang-format off
constexpr std::pair<ImGuiKey, Key> kEditingKeys[] = {
    {ImGuiKey_LeftArrow, Key::Left}, {ImGuiKey_RightArrow, Key::Right},    {ImGuiKey_UpArrow, Key::Up},
    {ImGuiKey_DownArrow, Key::Down}, {ImGuiKey_Home, Key::Home},           {ImGuiKey_End, Key::End},
    {ImGuiKey_Delete, Key::Delete},  {ImGuiKey_Backspace, Key::Backspace}, {ImGuiKey_Enter, Key::Enter},
    {ImGuiKey_Escape, Key::Escape},  {ImGuiKey_Tab, Key::Tab},             {ImGuiKey_A, Key::A},
    {ImGuiKey_C, Key::C},            {ImGuiKey_V, Key::V},                 {ImGuiKey_X, Key::X},
    {ImGuiKey_Y, Key::Y},            {ImGuiKey_Z, Key::Z}};
// clang-format on

// Debian 12 has version 1.86 of Dear ImGui, Debian 13 has 1.90, and what follows has 1.92.
void FeedKeys() {
    ImGuiIO& io = ImGui::GetIO();
#if IMGUI_VERSION_NUM < 18900
    for (const auto& [theirs, ours] : kEditingKeys) {
        io.KeyMap[theirs] = theirs;
        io.KeysDown[theirs] = Input::KeyHeld(ours);
    }
    io.KeyCtrl = Input::KeyHeld(Key::Control);
    io.KeyShift = Input::KeyHeld(Key::Shift);
#else
    // Input changes a key at most once a frame already, so that no event has to wait for the next one.
    io.ConfigInputTrickleEventQueue = false;
    for (const auto& [theirs, ours] : kEditingKeys)
        io.AddKeyEvent(theirs, Input::KeyHeld(ours));
    io.AddKeyEvent(ImGuiMod_Ctrl, Input::KeyHeld(Key::Control));
    io.AddKeyEvent(ImGuiMod_Shift, Input::KeyHeld(Key::Shift));
#endif
}

/// Ends the windows, groups and colours that an exception has left open.
void EndWhatIsOpen() {
#if IMGUI_VERSION_NUM < 19130
    ImGui::ErrorCheckEndFrameRecover(nullptr);
#else
    // The exception is reported where it is caught.
    ImGui::GetIO().ConfigErrorRecoveryEnableAssert = ImGui::GetIO().ConfigErrorRecoveryEnableTooltip = false;
    ImGui::ErrorRecoveryTryToRecoverState(&ImGui::GetCurrentContext()->StackSizesInNewFrame);
#endif
}

class DebugGuiSystem final : public EngineSystem, public DrawHost {
public:
    DebugGuiSystem() {
        ImGui::CreateContext();
        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        m_material = Material::Create("debug_gui", BlendMode::Alpha, this);
        m_material->depthTest = false;
        const Ref<Object> anchor = Object::Create("DebugGui");
        anchor->KeepAcrossScenes();
        Rendering::AddHost(*this, *anchor);
    }

    ~DebugGuiSystem() override { ImGui::DestroyContext(); }

    void RunFrame(float scale, float fontSize, const std::function<void()>& draw) {
        m_scale = scale;
        m_frame = Time::Frame();
        controls.clear();
        texts.clear();
        BakeFonts(fontSize);
        FeedInput();
        ImGui::NewFrame();
        try {
            draw();
        } catch (...) {
            EndWhatIsOpen();
            ImGui::Render();
            throw;
        }
        ImGui::Render();
        CaptureWindows();
    }

    Vec2 ToScreen(ImVec2 point) const { return {point.x * m_scale, float(Screen::Height()) - point.y * m_scale}; }
    bool RanThisFrame() const { return m_frame == Time::Frame(); }

    std::vector<DebugGui::Control> controls;
    std::vector<std::string> texts;

private:
    /// Glyphs are baked at the size in pixels that they are shown at, so they stay sharp at any zoom.
    void BakeFonts(float fontSize) {
        ImGuiIO& io = ImGui::GetIO();
        const float pixels = std::clamp(std::round(fontSize * m_scale), 8.0f, 128.0f);
        io.FontGlobalScale = fontSize / pixels;
        if (std::exchange(m_fontPixels, pixels) == pixels)
            return;
        io.Fonts->Clear();
        ImFontConfig config;
        config.OversampleH = config.OversampleV = 2;
        io.Fonts->AddFontFromFileTTF(HOLDFAST_DEBUG_FONT, pixels, &config);
        io.Fonts->AddFontFromFileTTF(HOLDFAST_TEXT_FONT, pixels, &config);
        unsigned char* bytes = nullptr;
        glm::ivec2 size{};
        io.Fonts->GetTexDataAsRGBA32(&bytes, &size.x, &size.y);
        if (m_atlas)
            m_atlas->Release();
        m_atlas = Texture::Create(size, {}, this);
        m_atlas->SetPixels({bytes, size_t(size.x) * size_t(size.y) * 4});
        io.Fonts->SetTexID(ImTextureID(m_atlas.Get()));
    }

    void FeedInput() const {
        ImGuiIO& io = ImGui::GetIO();
        io.DisplaySize = {float(Screen::Width()) / m_scale, float(Screen::Height()) / m_scale};
        io.DeltaTime = std::max(Time::UnscaledDelta(), 1e-4f);
        const Vec2 pointer = Input::PointerPosition();
        io.MousePos = {pointer.x / m_scale, (float(Screen::Height()) - pointer.y) / m_scale};
        io.MouseDown[0] = !Input::AllTouches().empty() && !Input::AllTouches().front().IsOver();
        io.MouseWheel = Input::Scroll();
        FeedKeys();
        io.AddInputCharactersUTF8(Input::Text().c_str());
    }

    void CaptureWindows() const {
        for (const ImGuiWindow* window : ImGui::GetCurrentContext()->Windows) {
            if (!window->Active || window->Hidden || (window->Flags & ImGuiWindowFlags_NoMouseInputs))
                continue;
            const glm::ivec2 min = glm::floor(ToScreen(window->OuterRectClipped.GetBL()));
            const glm::ivec2 max = glm::ceil(ToScreen(window->OuterRectClipped.GetTR()));
            Input::CaptureArea({min.x, min.y, max.x - min.x, max.y - min.y});
        }
    }

    Placement HostPlacement() const override {
        return {.visible = RanThisFrame(), .overlay = true, .order = std::numeric_limits<int>::max()};
    }

    void DrawHosted(DrawContext& context) override {
        const ImDrawData& data = *ImGui::GetDrawData();
        std::vector<StreamVertex> vertices;
        std::vector<std::uint32_t> indices;
        MaterialValues values;
        for (int i = 0; i < data.CmdListsCount; ++i) {
            const ImDrawList& list = *data.CmdLists[i];
            for (const ImDrawCmd& command : list.CmdBuffer) {
                if (command.ElemCount == 0)
                    continue;
                CopyGeometry(list, command, vertices, indices);
                const ImVec4& clip = command.ClipRect;
                context.SetClip(ClipRect{ToScreen({clip.x, clip.w}), ToScreen({clip.z, clip.y})});
                values.SetTexture(ShaderProperty::MainTexture(), (Texture*)command.GetTexID());
                context.DrawTriangles(*m_material, &values, vertices, indices);
            }
        }
        context.SetClip(std::nullopt);
    }

    void CopyGeometry(const ImDrawList& list, const ImDrawCmd& command, std::vector<StreamVertex>& vertices,
                      std::vector<std::uint32_t>& indices) const {
        const std::span used(list.IdxBuffer.Data + command.IdxOffset, command.ElemCount);
        const auto [first, last] = std::ranges::minmax(used);
        indices.clear();
        for (const ImDrawIdx index : used)
            indices.push_back(index - first);
        vertices.clear();
        for (const ImDrawVert& vertex : std::span(list.VtxBuffer.Data + command.VtxOffset + first, last - first + 1)) {
            const ImVec4 color = ImGui::ColorConvertU32ToFloat4(vertex.col);
            vertices.push_back({.position = {ToScreen(vertex.pos), 0},
                                .uv = {vertex.uv.x, vertex.uv.y},
                                .color = {color.x, color.y, color.z, color.w}});
        }
    }

    float m_scale = 1;
    float m_fontPixels = 0;
    std::int64_t m_frame = -1;
    Ref<Texture> m_atlas;
    Ref<Material> m_material;
};

Ref<DebugGuiSystem> s_system;

/// The part of the item just drawn that shows, if any does.
std::optional<ImRect> VisiblePartOfItem() {
    ImRect part(ImGui::GetItemRectMin(), ImGui::GetItemRectMax());
    part.ClipWithFull(ImGui::GetCurrentWindowRead()->ClipRect);
    const bool shows = !ImGui::GetCurrentWindowRead()->Hidden && part.GetWidth() >= 2 && part.GetHeight() >= 2;
    return shows ? std::optional(part) : std::nullopt;
}

} // namespace

void DebugGui::RunFrame(float scale, float fontSize, const std::function<void()>& draw) {
    s_system = Engine::System<DebugGuiSystem>();
    s_system->RunFrame(scale, fontSize, draw);
}

ImFont* DebugGui::BoldFont() {
    return ImGui::GetIO().Fonts->Fonts.back();
}

void DebugGui::NoteControl(std::string name) {
    const auto part = VisiblePartOfItem();
    if (part && !(ImGui::GetItemFlags() & ImGuiItemFlags_Disabled))
        s_system->controls.push_back({std::move(name), s_system->ToScreen(part->GetCenter())});
}

void DebugGui::NoteText(std::string text) {
    if (VisiblePartOfItem())
        s_system->texts.push_back(std::move(text));
}

std::span<const DebugGui::Control> DebugGui::Controls() {
    return s_system && s_system->RanThisFrame() ? s_system->controls : std::span<const Control>();
}

std::span<const std::string> DebugGui::Texts() {
    return s_system && s_system->RanThisFrame() ? s_system->texts : std::span<const std::string>();
}
