/*
 * Names the fields of the debug skin for the settings "better_gui", from the settings through the
 * skin down to each style.
 */
#include "debug/gui/better_gui_settings.h"

#include "engine/assets/fields.h"

REGISTER_SETTINGS(BetterGUISettings, "better_gui");

void DebugStyle::Describe(Fields& fields) {
    fields.Required("color", color);
    // Optional because only some kinds of widget use a size; boxes and buttons take just the
    // colour.
    fields.Optional("size", size);
}

void DebugSkin::Describe(Fields& fields) {
    fields.Required("Label", label);
    fields.Required("debug_menu_title", title);
    fields.Required("box", box);
    fields.Required("separator", separator);
    fields.Required("big_separator", bigSeparator);
    fields.Required("button_white", buttonWhite);
    fields.Required("button", button);
    fields.Required("text_field", textField);
    fields.Required("toggle", toggle);
    fields.Required("scrollbar", scrollbar);
    fields.Optional("controlPadding", controlPadding);
    fields.Optional("rounding", rounding);
}

void BetterGUISettings::Describe(Fields& fields) {
    fields.Required("DebugSkin", DebugSkin);
}
