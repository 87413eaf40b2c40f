/*
 * Draws number fields that can be typed into over many frames while the caller keeps only the
 * number. EditNumber takes the value in, looks up any text kept for that field, shows it and hands
 * back the new value. The kept text lives in statics, one pair for float fields and one for int
 * fields. When typing ends on a text that is no number, ForceParse settles a float, while an int
 * keeps its last good value.
 */
#include "debug/parameters/game_parameter_layout_helper.h"

#include "debug/gui/better_gui.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

#include <imgui.h>

namespace {

/// The field being typed into.
template <class Number>
struct ActiveField {
    ImGuiID id = 0;
    std::string text;
    Number lastValue{};
};

/// One frame of a field. `parse` reads a whole text; `settle` has the last word on one that never became a number.
template <class Number, class Parse, class Settle>
Number EditNumber(const std::string& name, Number value, float width, BetterGUI::TextKind kind, Parse parse,
                  Settle settle) {
    // Two are kept: on the frame that a tap moves the focus, one field ends while another begins.
    static ActiveField<Number> active;
    static ActiveField<Number> leaving;

    // The id depends on ImGui's current id stack, so fields with the same name need different
    // scopes around them.
    const ImGuiID id = ImGui::GetID(name.c_str());
    ActiveField<Number>* field = active.id == id ? &active : leaving.id == id ? &leaving : nullptr;
    // The kept text is used only while the value is still the one it produced; a value changed
    // from elsewhere is formatted afresh.
    std::string text = field && field->lastValue == value ? field->text : fmt::format("{}", value);
    const bool typed = BetterGUI::TextField(name, text, width, kind);
    const std::optional<Number> parsed = parse(text);
    if (typed && parsed)
        value = *parsed;

    // This asks about the last item submitted, so nothing may be drawn between the text field and
    // this check.
    if (ImGui::IsItemActive()) {
        if (active.id != id)
            leaving = active;
        active = {id, text, value};
    } else if (field) {
        // Zero marks the record as free, so a text is settled once, on the first frame after the
        // field is left.
        field->id = 0;
        if (!parsed)
            value = settle(text, value);
    }
    return value;
}

} // namespace

float GameParameterLayoutHelper::FloatField(const std::string& name, float value, float width) {
    return EditNumber(name, value, width, BetterGUI::TextKind::Any, Strings::ParseFloat,
                      [](const std::string& text, float) { return ForceParse(text); });
}

int GameParameterLayoutHelper::IntField(const std::string& name, int value, float width) {
    return EditNumber(name, value, width, BetterGUI::TextKind::Integer, Strings::ParseInt,
                      [](const std::string&, int kept) { return kept; });
}

float GameParameterLayoutHelper::ForceParse(std::string_view text) {
    // Commas are dropped only before the point: "1,234.5" is read as "1234.5".
    const std::size_t point = std::min(text.find('.'), text.size());
    const std::string ungrouped = Strings::Replace(text.substr(0, point), ",", "").append(text.substr(point));
    if (const auto whole = Strings::ParseFloat(ungrouped))
        return *whole;

    std::size_t length = 0;
    // Stops at a second point or any other character: "3.5kg" leaves "3.5", and "1.2.3" leaves
    // "1.2".
    while (length < text.size() && (std::isdigit(static_cast<unsigned char>(text[length])) || length == point))
        ++length;
    if (length == 0)
        return 0;
    const std::optional<float> leading = Strings::ParseFloat(text.substr(0, length));
    if (!leading)
        Log::Error("Could not parse {}", text.substr(0, length));
    return leading.value_or(0);
}
