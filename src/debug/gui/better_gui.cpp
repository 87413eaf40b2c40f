/*
 * Draws the debug widgets on top of Dear ImGui, which rebuilds the whole GUI on every frame.
 * RunFrame resets the scope path and the overlays' start, applies the skin and then runs the
 * caller's drawing, in which an overlay or the panel opens a window and the widgets go into the
 * window that is open. The file's static variables carry state between calls: scopes build the
 * path that control names are noted under, and the panel's bottom edge places the next frame's
 * overlays. Composite widgets ask ImGui about the last item, so the order of drawing and asking
 * matters throughout.
 */
#include "debug/gui/better_gui.h"

#include "debug/gui/better_gui_settings.h"
#include "engine/platform/debug_gui.h"
#include "engine/platform/screen.h"

#include <imgui.h>
#include <imgui_internal.h>
#include <imgui_stdlib.h>

namespace {

constexpr ImU32 kOverlayBacking = IM_COL32(14, 17, 36, 215);
constexpr ImGuiWindowFlags kFixedWindow = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove |
                                          ImGuiWindowFlags_NoSavedSettings | ImGuiWindowFlags_NoScrollWithMouse;
constexpr float kBandPadding = 2;
// Multiplies the box colour's own alpha, so a box of alpha 0.8 gives a panel of 0.6.
constexpr float kPanelOpacity = 0.75f;

// The names of the open scopes, each followed by a slash, as in "Page/Row/".
std::string s_scopePath;
// Where the next overlay starts, in GUI units. EndBetter moves it down past each overlay.
float s_overlayTop = 0;
// The bottom of the panel drawn in this frame, or 0 until one is drawn. RunFrame takes the value
// and zeroes it.
float s_panelBottom = 0;
/// What the field being typed into held when it was last drawn.
std::string s_typedText;

const DebugSkin& Skin() {
    return QuillLibCoreShortcuts::Get<BetterGUISettings>()->DebugSkin;
}

ImVec4 ToGui(Color color) {
    return {color.r, color.g, color.b, color.a};
}

ImU32 Packed(Color color) {
    return ImGui::GetColorU32(ToGui(color));
}

Color Lighter(Color color, float amount) {
    return (color + (Color::White() - color) * amount).WithAlpha(color.a);
}

// The safe area's y counts from the bottom of the screen, so what remains above it is the inset.
// On a screen 2000 pixels high, an area of 1800 starting at 100 leaves 100 at the top, or 50 units
// at a scale of 2.
float TopInset() {
    const PixelRect safe = Screen::SafeArea();
    return static_cast<float>(Screen::Height() - safe.height - safe.y) / BetterGUI::ScaleFactor();
}

float SafeHeight() {
    return static_cast<float>(Screen::SafeArea().height) / BetterGUI::ScaleFactor();
}

// Replaces only kFill. A width of 0 goes through unchanged, and ImGui then fits a button to its
// text.
float Resolve(float width) {
    return width == BetterGUI::kFill ? BetterGUI::WidthLeft() : width;
}

void ApplySkin(const DebugSkin& skin) {
    ImGuiStyle& style = ImGui::GetStyle();
    style.WindowPadding = {5, 5};
    style.WindowMinSize = {1, 1};
    style.WindowBorderSize = 0;
    style.FramePadding = {5, skin.controlPadding};
    style.ItemSpacing = {4, 3};
    style.FrameRounding = style.GrabRounding = style.ScrollbarRounding = skin.rounding;
    style.ScrollbarSize = skin.scrollbar.size;
    style.DisabledAlpha = 0.35f;

    // Writes three neighbouring entries of ImGui's colour table, lightened by 0, 0.1 and 0.2, so
    // it may only be given the first colour of such a triple.
    const auto setControl = [&](ImGuiCol normal, Color color) {
        // Each control's colour is followed by its hovered and its pressed one.
        for (int state = 0; state < 3; ++state)
            style.Colors[normal + state] = ToGui(Lighter(color, 0.1f * static_cast<float>(state)));
    };
    setControl(ImGuiCol_Button, skin.button.color);
    setControl(ImGuiCol_FrameBg, skin.textField.color);
    setControl(ImGuiCol_ScrollbarGrab, skin.scrollbar.color);
    style.Colors[ImGuiCol_Border] = ToGui(skin.scrollbar.color);
    style.Colors[ImGuiCol_Text] = ToGui(skin.label.color);
    style.Colors[ImGuiCol_WindowBg] = ToGui(skin.box.color.WithAlpha(skin.box.color.a * kPanelOpacity));
    style.Colors[ImGuiCol_CheckMark] = style.Colors[ImGuiCol_SliderGrab] = ToGui(skin.toggle.color);
}

/// Takes the bold marks off a text, and makes the font bold for as long as this lives if it had them.
class Markup {
public:
    // The marks take 3 and 4 characters, so "<b>Hi</b>", 9 long, leaves 2 from position 3. The two
    // marks cannot overlap, so a text that passes both tests has at least 7 characters and the
    // subtraction stays in range.
    explicit Markup(std::string_view text) : m_bold(text.starts_with("<b>") && text.ends_with("</b>")) {
        m_plain = m_bold ? text.substr(3, text.size() - 7) : text;
        // A plain text pushes the current font again, so that the destructor can pop in either
        // case.
        ImGui::PushFont(m_bold ? DebugGui::BoldFont() : ImGui::GetFont());
    }
    // A copy would pop the font a second time.
    Markup(const Markup&) = delete;
    ~Markup() { ImGui::PopFont(); }

    const std::string& Plain() const { return m_plain; }

private:
    bool m_bold;
    std::string m_plain;
};

void DrawShadowed(ImVec2 at, const std::string& text, Color color) {
    ImGui::GetWindowDrawList()->AddText({at.x + 1, at.y + 1}, IM_COL32_BLACK, text.c_str());
    ImGui::GetWindowDrawList()->AddText(at, Packed(color), text.c_str());
}

// The Dummy reserves the row in the layout, and the rule then fills the rectangle it took up. The
// tint darkens the style's colour and leaves its alpha.
void DrawRule(const DebugStyle& style) {
    constexpr Color kRuleTint{0.83f, 0.83f, 0.83f, 1};
    ImGui::Dummy({BetterGUI::WidthLeft(), style.size});
    ImGui::GetWindowDrawList()->AddRectFilled(ImGui::GetItemRectMin(), ImGui::GetItemRectMax(),
                                              Packed(style.color * kRuleTint));
}

// Serves two events of TextField. For the character filter, a result of 1 drops the character;
// each one is judged alone, so "1-2" still gets through and callers must parse with care. For the
// other event, the whole buffer is swapped for the replacement text.
int OnTextEvent(ImGuiInputTextCallbackData* data) {
    if (data->EventFlag == ImGuiInputTextFlags_CallbackCharFilter) {
        const ImWchar c = data->EventChar;
        return c != '-' && c != ' ' && (c < '0' || c > '9');
    }
    const auto& replacement = *static_cast<const std::string*>(data->UserData);
    data->DeleteChars(0, data->BufTextLen);
    data->InsertChars(0, replacement.c_str());
    return 0;
}

// ImGui keeps the greatest distance since the press, so a finger that wandered off and came back
// still counts as dragging, also on the frame of its release. Both sides are squared to save a
// root.
bool WasDragged() {
    const ImGuiIO& io = ImGui::GetIO();
    return io.MouseDragMaxDistanceSqr[0] > io.MouseDragThreshold * io.MouseDragThreshold;
}

} // namespace

// The shorter side decides. An upright area 640 pixels wide gives 640 / 320 = 2 pixels to a unit,
// and only 1 when UISizeFactor is 2.
float BetterGUI::ScaleFactor() {
    const PixelRect safe = Screen::SafeArea();
    return safe.height > safe.width ? static_cast<float>(safe.width) / ScreenWidth()
                                    : static_cast<float>(safe.height) / ScreenHeight();
}

// When a frame draws no panel, the overlays move back up to the inset on the frame after it.
void BetterGUI::RunFrame(const std::function<void()>& draw) {
    s_scopePath.clear();
    // The previous frame's panel, since an overlay may be drawn before this frame's.
    s_overlayTop = std::max(TopInset(), std::exchange(s_panelBottom, 0.0f));
    DebugGui::RunFrame(ScaleFactor(), Skin().label.size, [&] {
        ApplySkin(Skin());
        draw();
    });
}

// Every overlay uses the same window name, so several in one frame append to one full-screen
// window. The group makes all that is drawn up to EndBetter a single item, which EndBetter
// measures; the two calls must therefore be paired.
void BetterGUI::BeginBetter(float xPadding, float yPadding) {
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
    ImGui::Begin("Overlay", nullptr, kFixedWindow | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_NoBackground);
    ImGui::SetCursorScreenPos({xPadding, s_overlayTop + yPadding});
    ImGui::BeginGroup();
}

void BetterGUI::EndBetter() {
    ImGui::EndGroup();
    // After EndGroup the last item is the whole overlay, so its lower edge is where the next one
    // starts. The backing can be added this late because the background list lies behind all
    // windows.
    s_overlayTop = ImGui::GetItemRectMax().y;
    // White figures are lost on snow and among the counters.
    if (ImGui::GetItemRectSize().x > 0)
        ImGui::GetBackgroundDrawList()->AddRectFilled(ImGui::GetItemRectMin(), ImGui::GetItemRectMax(),
                                                      kOverlayBacking);
    ImGui::End();
}

void BetterGUI::Panel(const std::function<void()>& content) {
    ImGui::SetNextWindowPos({0, TopInset()});
    // Equal least and greatest widths fix the width, while the height follows the content up to
    // that of the safe area.
    ImGui::SetNextWindowSizeConstraints({ScreenWidth(), 0}, {ScreenWidth(), SafeHeight()});
    ImGui::Begin("Panel", nullptr, kFixedWindow | ImGuiWindowFlags_AlwaysAutoResize);
    content();
    // ImGui sizes such a window from the content of an earlier frame, so this height can trail a
    // change by a frame.
    s_panelBottom = TopInset() + ImGui::GetWindowHeight();
    ImGui::End();
}

// Wraps the text at the given width and pads it out to that width, so that widgets after it in a
// row line up. At width 100 from position 5, a text 40 wide leaves the cursor at 45 and the Dummy
// adds 60. A width of 0 adds nothing and wraps at the window's edge. The group makes text and
// padding one item for SameLine.
void BetterGUI::Label(std::string_view text, Color color, float width) {
    const Markup markup(text);
    width = Resolve(width);
    const float left = ImGui::GetCursorPosX();
    ImGui::BeginGroup();
    ImGui::AlignTextToFramePadding();
    // The skin's colour is a tint here, so white leaves it as it is.
    ImGui::PushStyleColor(ImGuiCol_Text, ToGui(color * Skin().label.color));
    ImGui::PushTextWrapPos(width > 0 ? left + width : 0);
    ImGui::TextUnformatted(markup.Plain().c_str());
    ImGui::PopTextWrapPos();
    ImGui::PopStyleColor();
    ImGui::SameLine(0, 0);
    ImGui::Dummy({std::max(0.0f, left + width - ImGui::GetCursorPosX()), 0});
    ImGui::EndGroup();
    DebugGui::NoteText(markup.Plain());
}

void BetterGUI::Title(std::string_view text) {
    Label(text, Skin().title.color, Skin().title.size);
}

void BetterGUI::ShadowLabel(std::string_view text, Color color) {
    const Markup markup(text);
    // Text added to a draw list takes no room in the layout, so the Dummy reserves it and gives
    // the position.
    ImGui::Dummy(ImGui::CalcTextSize(markup.Plain().c_str()));
    DrawShadowed(ImGui::GetItemRectMin(), markup.Plain(), color);
    DebugGui::NoteText(markup.Plain());
}

void BetterGUI::ShadowLabel(Vec2 position, std::string_view text, Color color) {
    // The cursor is put back afterwards, so the surrounding layout goes on as if nothing had been
    // drawn.
    const ImVec2 cursor = ImGui::GetCursorScreenPos();
    ImGui::SetCursorScreenPos({position.x, position.y + TopInset()});
    ShadowLabel(text, color);
    ImGui::SetCursorScreenPos(cursor);
}

// Centres a square in the given width, 2 units from the top and bottom of the row: a row 20 high
// and 30 wide gets a side of 16, starting 7 in. The texture coordinates run from (0, 1) to (1, 0),
// which flips the image vertically.
void BetterGUI::Icon(const Texture& texture, float width) {
    const float side = ImGui::GetFrameHeight() - 4;
    ImGui::Dummy({width, ImGui::GetFrameHeight()});
    const ImVec2 corner{ImGui::GetItemRectMin().x + (width - side) / 2, ImGui::GetItemRectMin().y + 2};
    ImGui::GetWindowDrawList()->AddImage(const_cast<Texture*>(&texture), corner, {corner.x + side, corner.y + side},
                                         {0, 1}, {1, 0});
}

void BetterGUI::Separator() {
    DrawRule(Skin().separator);
}

void BetterGUI::BigSeparator() {
    DrawRule(Skin().bigSeparator);
}

// Notes the control under the scope path and the part after "##", or the whole text if there is
// none: "<##Back" within the scope "Page" becomes "Page/Back". It has to follow its widget
// directly. Without the npos test, the sum would wrap round to 1 and cut off the first letter.
void BetterGUI::NameControl(std::string_view text) {
    const std::size_t hidden = text.find("##");
    DebugGui::NoteControl(s_scopePath + std::string(hidden == std::string_view::npos ? text : text.substr(hidden + 2)));
}

// Other buttons build on this one and then ask about the last item, so no further item may be
// drawn here after the button.
bool BetterGUI::Button(const std::string& text, float width) {
    const bool pressed = ImGui::Button(text.c_str(), {Resolve(width), 0});
    NameControl(text);
    return pressed;
}

// Green weighs most and blue least, roughly as the eye sees them. PEAR comes to about 0.78 and
// gets black text, DODGER_BLUE to about 0.44 and gets white; exactly 0.5 gives white.
Color BetterGUI::TextColorOn(Color background) {
    const float luminance = 0.299f * background.r + 0.587f * background.g + 0.114f * background.b;
    return luminance > 0.5f ? Color::Black() : Color::White();
}

bool BetterGUI::ColoredButton(const std::string& text, Color color, float width) {
    // Tinted before the text colour is chosen, so that the contrast is judged on the colour
    // actually drawn.
    color = color * Skin().buttonWhite.color;
    ImGui::PushStyleColor(ImGuiCol_Button, ToGui(color));
    ImGui::PushStyleColor(ImGuiCol_ButtonHovered, ToGui(Lighter(color, 0.1f)));
    ImGui::PushStyleColor(ImGuiCol_ButtonActive, ToGui(Lighter(color, 0.25f)));
    ImGui::PushStyleColor(ImGuiCol_Text, ToGui(TextColorOn(color)));
    const bool pressed = Button(text, width);
    ImGui::PopStyleColor(4);
    return pressed;
}

bool BetterGUI::RepeatButton(const std::string& text, float width) {
    // Button's own result is true only on the release, so it is dropped in favour of the held
    // state.
    Button(text, width);
    return ImGui::IsItemActive();
}

bool BetterGUI::ColoredRepeatButton(const std::string& text, Color color, float width) {
    ColoredButton(text, color, width);
    return ImGui::IsItemActive();
}

bool BetterGUI::ArrowButton(const std::string& name, Arrow arrow, float width) {
    // The value is cast straight to ImGuiDir, so the order of the two enums has to agree.
    static_assert(static_cast<int>(Arrow::Down) == ImGuiDir_Down);
    const bool pressed = Button("##" + name, width);
    const ImVec2 centre = ImRect(ImGui::GetItemRectMin(), ImGui::GetItemRectMax()).GetCenter();
    // RenderArrow takes the top left corner of a square as large as the font, hence half of that
    // off the centre.
    const float half = ImGui::GetFontSize() / 2;
    ImGui::RenderArrow(ImGui::GetWindowDrawList(), {centre.x - half, centre.y - half},
                       ImGui::GetColorU32(ImGuiCol_Text), static_cast<ImGuiDir>(arrow));
    return pressed;
}

bool BetterGUI::ArrowRepeatButton(const std::string& name, Arrow arrow, float width) {
    // Drawing the arrow adds no item, so the question below is still about the button.
    ArrowButton(name, arrow, width);
    return ImGui::IsItemActive();
}

bool BetterGUI::Toggle(const std::string& text, bool& value) {
    // Without an outline an empty box is lost on the dark panel.
    ImGui::PushStyleVar(ImGuiStyleVar_FrameBorderSize, 1);
    const bool changed = ImGui::Checkbox(text.c_str(), &value);
    ImGui::PopStyleVar();
    NameControl(text);
    return changed;
}

// The icon is a mere Dummy, so only the box itself takes the tap.
bool BetterGUI::IconToggle(const std::string& name, const Texture& icon, bool& value) {
    const bool changed = Toggle("##" + name, value);
    SameLine(0);
    Icon(icon, ImGui::GetFrameHeight());
    return changed;
}

bool BetterGUI::Slider(const std::string& name, float& value, float min, float max, float width) {
    ImGui::SetNextItemWidth(Resolve(width));
    // The empty format hides the number, and NoInput keeps the slider from turning into a text
    // field.
    const bool changed = ImGui::SliderFloat(("##" + name).c_str(), &value, min, max, "", ImGuiSliderFlags_NoInput);
    NameControl(name);
    return changed;
}

// Edits the text in place. Suppose the focused field last held "12" and the owner has since set
// "15": the text differs from s_typedText, so OnTextEvent is asked to put "15" into ImGui's
// buffer, which would otherwise overwrite it. The replacement is a copy, as InputText may change
// the text itself during the call.
bool BetterGUI::TextField(const std::string& name, std::string& text, float width, TextKind kind) {
    const std::string label = "##" + name;
    ImGuiInputTextFlags flags = ImGuiInputTextFlags_AutoSelectAll;
    flags |= kind == TextKind::Password ? ImGuiInputTextFlags_Password : 0;
    flags |= kind == TextKind::Integer ? ImGuiInputTextFlags_CallbackCharFilter : 0;
    // A focused field works on its own copy, which has to be told when the owner has changed the text.
    std::string replacement = text;
    if (ImGui::GetActiveID() == ImGui::GetID(label.c_str()) && text != s_typedText)
        flags |= ImGuiInputTextFlags_CallbackAlways;

    ImGui::SetNextItemWidth(Resolve(width));
    const bool changed = ImGui::InputText(label.c_str(), &text, flags, OnTextEvent, &replacement);
    // One variable serves all fields, since ImGui has at most one active item.
    if (ImGui::IsItemActive())
        s_typedText = text;
    NameControl(name);
    if (kind != TextKind::Password)
        DebugGui::NoteText(text);
    return changed;
}

// Drops whichever item is active, be it a text field or a held button.
void BetterGUI::ClearKeyboardFocus() {
    ImGui::ClearActiveID();
}

// A negative spacing means the style's own, 4 units; 0 puts the widgets edge to edge.
void BetterGUI::SameLine(float spacing) {
    ImGui::SameLine(0, spacing);
}

// With 200 units left and a width of 78, the cursor moves on by 122. If there is too little room
// it stays where it is.
void BetterGUI::AlignRight(float width) {
    ImGui::SameLine();
    ImGui::SetCursorPosX(ImGui::GetCursorPosX() + std::max(0.0f, ImGui::GetContentRegionAvail().x - width));
}

void BetterGUI::Space(float height) {
    ImGui::Dummy({0, height});
}

// A row of n widgets has n - 1 gaps, so one gap is added before dividing and taken off each share:
// 310 units with gaps of 4 give two columns of 153. It measures the whole window, so the result is
// the same in the middle of a row.
float BetterGUI::ColumnWidth(int columns) {
    const float gap = ImGui::GetStyle().ItemSpacing.x;
    const float row = ImGui::GetWindowContentRegionMax().x - ImGui::GetWindowContentRegionMin().x;
    return (row + gap) / static_cast<float>(columns) - gap;
}

// With 310 left, reserving 22 also sets aside the gap of 4 and returns 284. The floor of 1 matters
// because ImGui reads 0 and negative widths as special cases.
float BetterGUI::WidthLeft(float reserved) {
    const float gap = reserved > 0 ? ImGui::GetStyle().ItemSpacing.x : 0;
    return std::max(1.0f, ImGui::GetContentRegionAvail().x - reserved - gap);
}

void BetterGUI::Enabled(bool enabled, const std::function<void()>& content) {
    ImGui::BeginDisabled(!enabled);
    content();
    ImGui::EndDisabled();
}

// The pushed id separates equal labels for ImGui, and the path does so for scripts. Cutting the
// path back to its old length lets scopes nest: "A/B/" becomes "A/" again.
void BetterGUI::Scope(const std::string& name, const std::function<void()>& content) {
    const std::size_t outerLength = s_scopePath.size();
    s_scopePath += name + "/";
    ImGui::PushID(name.c_str());
    content();
    ImGui::PopID();
    s_scopePath.resize(outerLength);
}

void BetterGUI::Column(const std::function<void()>& content) {
    ImGui::BeginGroup();
    content();
    ImGui::EndGroup();
}

// The content goes into the upper layer and the background, once its height is known, into the
// lower.
bool BetterGUI::Band(Color background, const std::function<void()>& content) {
    // The band's height is known only afterwards, so it goes into a layer that is merged in underneath.
    ImDrawList& list = *ImGui::GetWindowDrawList();
    ImDrawListSplitter layers;
    layers.Split(&list, 2);
    layers.SetCurrentChannel(&list, 1);
    const ImVec2 corner = ImGui::GetCursorScreenPos();
    const float right = corner.x + WidthLeft();
    ImGui::BeginGroup();
    ImGui::SetCursorScreenPos({corner.x + kBandPadding, corner.y + kBandPadding});
    Column(content);
    ImGui::EndGroup();
    // Reaches down over the spacing between items, so that bands in succession touch.
    const ImVec2 farCorner{right, ImGui::GetItemRectMax().y + ImGui::GetStyle().ItemSpacing.y};
    layers.SetCurrentChannel(&list, 0);
    list.AddRectFilled(corner, farCorner, Packed(background));
    layers.Merge(&list);
    // Labels have no id in ImGui, so a tap on plain text still counts as a tap on the band.
    return ImGui::IsMouseReleased(0) && !WasDragged() && ImGui::IsWindowHovered() && !ImGui::IsAnyItemHovered() &&
           ImGui::IsMouseHoveringRect(corner, farCorner);
}

// Sizes the view from the content height stored on the frame before, or takes all the room on the
// first. If 395 units are left down to the safe area's end, content of 200 gives a view of 200,
// and content of 900 one of 395 that scrolls.
void BetterGUI::ScrollView(const std::string& name, const std::function<void()>& content) {
    const ImGuiID id = ImGui::GetID(name.c_str());
    const float room = TopInset() + SafeHeight() - ImGui::GetCursorScreenPos().y - ImGui::GetStyle().WindowPadding.y;
    const float contentHeight = ImGui::GetStateStorage()->GetFloat(id, room);
    // Visible or not, the content is laid out, since that is how its height is learnt.
    ImGui::BeginChild(id, {0, std::max(1.0f, std::min(contentHeight, std::floor(room)))});
    ImGuiWindow& window = *ImGui::GetCurrentWindow();
    // ImGui sets this flag on a window it takes to be out of sight, and items then skip their
    // layout, which would spoil the measured height.
    window.SkipItems = false;
    content();
    // Scrolling shifts both positions alike, so the difference does not depend on it.
    const float measured = window.DC.CursorMaxPos.y - window.DC.CursorStartPos.y;
    // A press on bare window makes the window itself the active item.
    if (ImGui::GetActiveID() == window.MoveId && WasDragged())
        ImGui::SetScrollY(ImGui::GetScrollY() - ImGui::GetIO().MouseDelta.y);
    ImGui::EndChild();
    // Stored after EndChild, so that it lands in the parent's storage, where the read above looks
    // for it.
    ImGui::GetStateStorage()->SetFloat(id, std::ceil(measured) + kBandPadding);
}
