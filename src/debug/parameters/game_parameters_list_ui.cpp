/*
 * Draws a searchable list of parameters, each in a row with an editor chosen by the type of its
 * value. DrawUI takes the search text, DrawCategories picks the matching entries, and
 * DrawParameter looks up the editor in s_drawMethods, runs it and stores the result if it differs.
 * DrawParameter passes the tint and the reserved width to the editors through s_tint and
 * s_reserved, so both must be set before an editor runs. DrawArray widens the reserved part for
 * its own buttons and puts it back afterwards. Editors take a value and return one; only
 * DrawParameter writes to the parameter.
 */
#include "debug/parameters/game_parameters_list_ui.h"

#include "core/parameters/game_parameter_helper.h"
#include "core/shortcuts.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_menu.h"
#include "debug/parameters/game_parameter_layout_helper.h"
#include "engine/base/strings.h"

#include <imgui.h>
#include <typeindex>

using namespace GameParametersListUI;

namespace {

constexpr float kSmallButton = 22;
constexpr float kGap = 4;
// Also the least width to which LeadIn shrinks a wider control.
constexpr float kNumberWidth = 60;
constexpr float kTextWidth = 150;
constexpr float kSwatchWidth = 90;
constexpr float kPickerWidth = 170;
constexpr float kAxisLabelWidth = 10;
constexpr float kAxisGap = 8;

std::string s_searchString;
// Counts the rows drawn under the current heading, so that their bands alternate in shade.
int s_index = 0;
/// Of the row being drawn: its tint, and the width at its right end that is kept for buttons.
Color s_tint;
float s_reserved = 0;
/// The colour editor whose picker is open. It is known by its place, since array elements share a label.
ImGuiID s_openedColorPicker = 0;

/// Draws the label, and returns the width of the control that follows it at the right of the row.
float LeadIn(const std::string& label, float controlWidth) {
    // Array elements come without a label, so the control may start at the left and is only cut to
    // the room there is.
    if (label.empty())
        return std::min(controlWidth, BetterGUI::WidthLeft(s_reserved));
    // With a row of 300 and a control of 150, a label 100 wide leaves 195, so the control keeps
    // its 150. A label 200 wide leaves 95, which the control takes. A label 280 wide leaves 15, so
    // the control stops at 60 and the label has to fit in 236.
    const float row = BetterGUI::WidthLeft(s_reserved);
    // A long name takes room from a wide control before it wraps.
    controlWidth = std::clamp(row - kGap - ImGui::CalcTextSize(label.c_str()).x - 1,
                              std::min(controlWidth, kNumberWidth), controlWidth);
    // Giving the label all the rest of the row makes the controls of different rows end at the
    // same right edge.
    BetterGUI::Label(label, s_tint, row - kGap - controlWidth);
    BetterGUI::SameLine(kGap);
    return controlWidth;
}

// The two overloads let DrawVector use one body for float and int vectors, as the element type
// picks the field.
float NumberField(const std::string& name, float value, float width) {
    return GameParameterLayoutHelper::FloatField(name, value, width);
}

int NumberField(const std::string& name, int value, float width) {
    return GameParameterLayoutHelper::IntField(name, value, width);
}

/// What scripts call an editor's control.
std::string ControlName(const std::string& label) {
    // Elements of an array all get the same name here; the index scope in DrawArray tells them
    // apart.
    return label.empty() ? "Value" : label;
}

template <class Vector>
Vector DrawVector(const std::string& label, Vector value) {
    constexpr const char* kAxes[] = {"X", "Y", "Z"};
    // The axes and the gaps between them fill the row exactly. For a width of 292 and three axes
    // this is 300 / 3 - 8 = 92, and three times 92 plus two gaps of 8 is 292 again.
    const float axisWidth = (BetterGUI::WidthLeft(s_reserved) + kAxisGap) / Vector::length() - kAxisGap;
    if (!label.empty())
        BetterGUI::Label(label, s_tint);
    for (int axis = 0; axis < Vector::length(); ++axis) {
        if (axis > 0)
            BetterGUI::SameLine(kAxisGap);
        BetterGUI::Label(kAxes[axis], s_tint, kAxisLabelWidth);
        BetterGUI::SameLine(0);
        // The axis letter doubles as the field's name, so it is distinct only within the scope of
        // its row or array element.
        value[axis] = NumberField(kAxes[axis], value[axis], axisWidth - kAxisLabelWidth);
    }
    return value;
}

// Returns true on the frame of the press. A disabled button is still drawn, which keeps the
// buttons of a row in their columns.
bool SmallButton(const std::string& text, bool enabled, std::optional<Color> color = std::nullopt) {
    bool pressed = false;
    BetterGUI::Enabled(enabled, [&] {
        pressed = color ? BetterGUI::ColoredButton(text, *color, kSmallButton) : BetterGUI::Button(text, kSmallButton);
    });
    // A press may move, remove or reset the value under a field that is being typed into, so that
    // field has to let go of its text.
    if (pressed)
        BetterGUI::ClearKeyboardFocus();
    return pressed;
}

// The one signature that all editors share, which lets the table and DrawArray treat them alike.
template <class T>
using Editor = T (*)(const std::string& label, T value);

// Draws one line per element with buttons to move it up, move it down or remove it, then a button
// that appends a zero value. The edited copy is returned and the input is left alone.
template <class T>
std::vector<T> DrawArray(const std::string& label, const std::vector<T>& items, Editor<T> editor) {
    // Three buttons of 22 and two gaps of 4 come to 74.
    constexpr float kButtonsWidth = 3 * kSmallButton + 2 * kGap;
    const float outerReserved = s_reserved;
    // If the row ends in a reset button, its 22 and a gap of 4 are kept free, so the element
    // buttons start 100 from the right end instead of 74.
    const float rowEnd = outerReserved > 0 ? outerReserved + kGap : 0;
    s_reserved = rowEnd + kButtonsWidth;
    // Every element is drawn from the array as it was, whatever is done to the result meanwhile.
    std::vector<T> result = items;
    // Erasing waits until the loop is over, since an earlier erase would shift the result against
    // the indices of the items still to be drawn.
    std::optional<std::size_t> removed;
    BetterGUI::Label(label, s_tint);
    for (std::size_t i = 0; i < items.size(); ++i) {
        // The index keeps apart controls that have the same name in each element. It belongs to
        // the place and not to the element, so it does not follow an element that moves.
        BetterGUI::Scope(std::to_string(i), [&] {
            BetterGUI::Column([&] {
                // Only a real edit is written, because a button of the element before may already
                // have changed this place. After "D" on the first of {5, 7} the result is {7, 5};
                // writing back the unedited 7 at index 1 would make it {7, 7}.
                if (T edited = editor("", items[i]); edited != items[i])
                    result[i] = std::move(edited);
            });
            BetterGUI::AlignRight(s_reserved);
            // The first element has no neighbour above and the last has none below, so the button
            // is disabled there and the swap stays within the array.
            if (SmallButton("U", i > 0))
                std::iter_swap(result.begin() + i - 1, result.begin() + i);
            BetterGUI::SameLine(kGap);
            if (SmallButton("D", i + 1 < items.size()))
                std::iter_swap(result.begin() + i, result.begin() + i + 1);
            BetterGUI::SameLine(kGap);
            if (SmallButton("X##Remove", true, DebugColors::kRed))
                removed = i;
        });
    }
    if (removed)
        result.erase(result.begin() + *removed);
    BetterGUI::Space(0);
    // Puts the add button in the same column as the remove buttons above it.
    BetterGUI::AlignRight(rowEnd + kSmallButton);
    if (SmallButton("+##Add", true, DebugColors::kGreen))
        result.push_back(GameParameterValue::Zero<T>());
    // The caller's width has to come back, as the value is shared by all editors.
    s_reserved = outerReserved;
    return result;
}

using DrawMethod = std::function<GameParameterValue(const std::string& label, const GameParameterValue& value)>;

/// By value type: each editor, and the array editor over it.
const std::map<std::type_index, DrawMethod> s_drawMethods = [] {
    // A value type can be edited, alone or in an array, once its editor is in the tuple below.
    // Arrays of arrays get no entry.
    std::map<std::type_index, DrawMethod> methods;
    const auto add = [&methods]<class T>(Editor<T> editor) {
        methods[typeid(T)] = [editor](const std::string& label, const GameParameterValue& value) {
            // The result is used without a null check because DrawParameter found this entry by
            // the value's own type.
            return editor(label, *value.As<T>());
        };
        methods[typeid(std::vector<T>)] = [editor](const std::string& label, const GameParameterValue& value) {
            return DrawArray(label, *value.As<std::vector<T>>(), editor);
        };
    };
    // The tuple turns each function into a pointer, from whose signature the type T is deduced.
    std::apply([&](auto... editors) { (add(editors), ...); },
               std::make_tuple(DrawSingle, DrawBool, DrawInt, DrawString, DrawColor, DrawVector3, DrawVector2,
                               DrawVector3Int, DrawVector2Int));
    return methods;
}();

// Paints over the item submitted last, so it must follow the swatch's button directly. The bar
// along the bottom shows alpha: for a swatch from x 10 to 100 it runs from 12 to 98, and an alpha
// of 0.5 fills it up to 55.
void PaintSwatch(Color color) {
    constexpr float kRadius = 4;
    const ImVec2 min = ImGui::GetItemRectMin();
    const ImVec2 max = ImGui::GetItemRectMax();
    const float gaugeLeft = min.x + 2;
    const float gaugeRight = Math::Lerp(gaugeLeft, max.x - 2, color.a);
    ImDrawList& list = *ImGui::GetWindowDrawList();
    // Alpha is left out here, so that a nearly transparent colour can still be seen.
    list.AddRectFilled(min, max, ImColor(color.r, color.g, color.b), kRadius);
    list.AddRectFilled({gaugeLeft, max.y - 4}, {max.x - 2, max.y - 2}, IM_COL32_BLACK, kRadius);
    list.AddRectFilled({gaugeLeft, max.y - 4}, {gaugeRight, max.y - 2}, IM_COL32_WHITE, kRadius);
    list.AddRect(min, max, ImColor(0.2f, 0.2f, 0.2f), kRadius, 0, 2);
}

Color DrawPicker(Color color) {
    BetterGUI::Label("<b>Color Picker</b>", Color::White(), kPickerWidth - kSmallButton - kGap);
    BetterGUI::SameLine(kGap);
    // Closing takes effect on the next frame; the rest of the picker is still drawn on this one
    // and its colour returned.
    if (SmallButton("X##ClosePicker", true))
        s_openedColorPicker = 0;
    // ImGui edits four floats in place, so the colour is unpacked for it and put together again
    // below.
    float channels[] = {color.r, color.g, color.b, color.a};
    ImGui::SetNextItemWidth(kPickerWidth);
    ImGui::ColorPicker4("##Picker", channels,
                        ImGuiColorEditFlags_AlphaBar | ImGuiColorEditFlags_NoSidePreview |
                            ImGuiColorEditFlags_NoSmallPreview | ImGuiColorEditFlags_DisplayHex |
                            ImGuiColorEditFlags_NoOptions);
    BetterGUI::NameControl("Picker");
    return {channels[0], channels[1], channels[2], channels[3]};
}

void DrawCategories() {
    // Both sides are lowered, so the search ignores case. It looks at the parameter's name and not
    // at its category.
    const std::string wanted = Strings::ToLower(s_searchString);
    const auto matches = [&](const NamedGameParameter& entry) {
        return Strings::Contains(Strings::ToLower(entry.Name), wanted);
    };
    bool first = true;
    for (const GameParameterCategory& category :
         GameParameterHelper::GetAllGameParameterOrderedWithCategory(QuillLibShortcuts::GameParameters())) {
        // A category without a match is passed over before its heading, which leaves no empty
        // headings in the list.
        if (std::ranges::none_of(category.Parameters, matches))
            continue;
        // The gap goes between categories that are drawn, so the first one shown has none above
        // it, even if others were skipped before it.
        if (!std::exchange(first, false))
            BetterGUI::Space(10);
        BetterGUI::ShadowLabel(fmt::format("<b>{}</b>", category.Name));
        s_index = 0;
        for (const NamedGameParameter& entry : category.Parameters)
            if (matches(entry))
                DrawParameter(std::string(entry.Name), *entry.Parameter);
    }
}

/// The page that holds the editor.
class GameParameterDebugMenu : public IDebugMenu {
public:
    std::string GetUIName() const override { return "Game Parameters"; }
    std::vector<std::string> GetUICategories() const override { return {"Tools"}; }
    void OnDebugGUI() override { DrawUI(); }
};

} // namespace

REGISTER_DEBUG_MENU(GameParameterDebugMenu, 30);

void GameParametersListUI::DrawUI() {
    BetterGUI::TextField("Search", s_searchString, BetterGUI::WidthLeft(kSmallButton));
    BetterGUI::SameLine();
    // The text is cleared before the list is drawn, so the list follows on the same frame.
    if (SmallButton("X##ClearSearch", true))
        s_searchString.clear();
    BetterGUI::ScrollView("List", DrawCategories);
}

void GameParametersListUI::DrawParameter(const std::string& name, IGameParameter& parameter) {
    const auto method = s_drawMethods.find(parameter.GetValue().Type());
    if (method == s_drawMethods.end())
        return;
    // Read once, before the editor runs. An edit that creates an override therefore changes the
    // tint and brings up the reset button only on the next frame, and the layout stays the same
    // within this one.
    const bool overridden = parameter.HasOverride(name);
    // An override takes precedence, so a row that has both is yellow.
    s_tint = overridden ? DebugColors::kYellow : parameter.IsABTestValue() ? DebugColors::kGreen : Color::White();
    s_reserved = overridden ? kSmallButton : 0;
    BetterGUI::Scope(name, [&] {
        BetterGUI::Band(Color::Black().WithAlpha(s_index++ % 2 == 0 ? 0.1f : 0.2f), [&] {
            ImGui::PushStyleColor(ImGuiCol_Text, ImVec4(s_tint.r, s_tint.g, s_tint.b, 1));
            BetterGUI::Column([&] {
                // An editor hands back a new array every frame, which the parameter would take for a change.
                if (GameParameterValue edited = method->second(name, parameter.GetValue());
                    edited != parameter.GetValue())
                    parameter.SetValue(name, std::move(edited), true);
            });
            // Popped ahead of the early return, so that the push is matched with or without a
            // reset button.
            ImGui::PopStyleColor();
            if (!overridden)
                return;
            BetterGUI::AlignRight(kSmallButton);
            // Comes after the edit is stored, so on a frame with both the reset is what remains.
            if (SmallButton("X##Reset", true, DebugColors::RUBY_RED * DebugColors::kRed))
                parameter.ResetToDefault(name, true);
        });
    });
    // Put back so that an editor called outside a row draws white labels and uses the full width.
    s_tint = Color::White();
    s_reserved = 0;
}

float GameParametersListUI::DrawSingle(const std::string& label, float value) {
    // LeadIn runs as an argument, so the label is on screen before the field that follows it.
    return NumberField(ControlName(label), value, LeadIn(label, kNumberWidth));
}

int GameParametersListUI::DrawInt(const std::string& label, int value) {
    return NumberField(ControlName(label), value, LeadIn(label, kNumberWidth));
}

bool GameParametersListUI::DrawBool(const std::string& label, bool value) {
    // The returned width is not needed, since the call is made for the label and for placing the
    // toggle at the right.
    LeadIn(label, ImGui::GetFrameHeight());
    BetterGUI::Toggle("##" + ControlName(label), value);
    return value;
}

std::string GameParametersListUI::DrawString(const std::string& label, std::string value) {
    BetterGUI::TextField(ControlName(label), value, LeadIn(label, kTextWidth));
    return value;
}

Color GameParametersListUI::DrawColor(const std::string& label, Color value) {
    const std::string name = ControlName(label);
    // Taken from the same name and in the same scope as the button below, so it is the button's
    // own id.
    const ImGuiID id = ImGui::GetID(name.c_str());
    // One id is stored for all colours, so opening a picker closes any other.
    if (ImGui::InvisibleButton(name.c_str(), {LeadIn(label, kSwatchWidth), ImGui::GetFrameHeight()}))
        s_openedColorPicker = id;
    BetterGUI::NameControl(name);
    PaintSwatch(value);
    return s_openedColorPicker == id ? DrawPicker(value) : value;
}

Vec3 GameParametersListUI::DrawVector3(const std::string& label, Vec3 value) {
    return DrawVector(label, value);
}

Vec2 GameParametersListUI::DrawVector2(const std::string& label, Vec2 value) {
    return DrawVector(label, value);
}

glm::ivec3 GameParametersListUI::DrawVector3Int(const std::string& label, glm::ivec3 value) {
    return DrawVector(label, value);
}

glm::ivec2 GameParametersListUI::DrawVector2Int(const std::string& label, glm::ivec2 value) {
    return DrawVector(label, value);
}
