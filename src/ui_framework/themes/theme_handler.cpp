/*
 * Connects a handler to the theme manager, either for the current theme while it is enabled and
 * m_useCurrentTheme is set, or for one theme through SetManualTheme.
 */
#include "ui_framework/themes/theme_handler.h"

#include "core/shortcuts.h"
#include "ui_framework/themes/base_theme.h"
#include "ui_framework/themes/theme_manager.h"

void ThemeHandler::Describe(Fields& fields) {
    fields.Optional("m_useCurrentTheme", m_useCurrentTheme);
}

void ThemeHandler::OnEnable() {
    if (m_useCurrentTheme)
        QuillLibCoreShortcuts::Get<ThemeManager>()->RegisterAutoThemeHandler(this);
}

void ThemeHandler::OnDisable() {
    if (const auto manager = QuillLibCoreShortcuts::Get<ThemeManager>(); manager && m_useCurrentTheme)
        manager->UnregisterAutoThemeHandler(this);
}

// The theme must not be null. The old pin is removed first, so that the handler does not stay
// listed under the theme it leaves.
void ThemeHandler::SetManualTheme(const Ref<BaseTheme>& theme) {
    ThemeManager& manager = *QuillLibCoreShortcuts::Get<ThemeManager>();
    if (m_currentTheme)
        manager.RemoveManualThemeHandler(m_currentTheme, this);
    m_currentTheme = theme;
    OnThemeUpdate(*theme);
    manager.AddManualThemeHandler(theme, this);
}
