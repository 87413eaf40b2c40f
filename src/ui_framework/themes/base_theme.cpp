/*
 * Finds a theme's described field by its exact name; a missing one is logged and gives nothing,
 * which GetValue turns into a zero or empty value.
 */
#include "ui_framework/themes/base_theme.h"

#include "engine/base/log.h"

std::optional<Fields::Field> ThemeProperty::Lookup(BaseTheme& theme) const {
    const Fields fields = detail::FieldsOf(theme);
    const auto found = std::ranges::find(fields.List(), FieldName, &Fields::Field::name);
    if (found != fields.List().end())
        return *found;
    Log::Error("Theme property {} not found!", FieldName);
    return std::nullopt;
}
