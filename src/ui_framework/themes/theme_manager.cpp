/*
 * Keeps one current theme and hands it to the handlers that follow it, while handlers pinned to a
 * theme hear only of changes to that one. RunOnStart must come before RunOnStartLate: the first
 * creates the manager and loads the save, the second picks a theme from it if none has been set by
 * then. A persistent choice is saved as an index into the registered themes, and TickThemeRotation
 * advances the rotation by counting its own calls in the same save.
 */
#include "ui_framework/themes/theme_manager.h"

#include "core/save/save_slot_data.h"
#include "engine/base/log.h"
#include "ui_framework/themes/base_theme.h"
#include "ui_framework/themes/theme_handler.h"

REGISTER_SETTINGS(ThemeSystemSettings, "themes");
REGISTER_TYPE(ThemeSaveData);

namespace {

const ThemeSystemSettings& Settings() {
    return *QuillLibCoreShortcuts::Get<ThemeSystemSettings>();
}

/// Takes a copy of the list, because a handler may enable or disable others.
void Apply(std::vector<Ref<ThemeHandler>> handlers, BaseTheme& theme) {
    // Emptied references are skipped, and each handler has its own guard, so one that throws does
    // not keep the theme from the rest.
    for (const Ref<ThemeHandler>& handler : handlers) {
        if (handler)
            Log::Guard(handler->Owner().Path(), [&] { handler->OnThemeUpdate(theme); });
    }
}

// Takes out one entry at most: a handler that was added twice stays in once, and an unknown one
// changes nothing.
void RemoveFirst(std::vector<Ref<ThemeHandler>>& handlers, const Ref<ThemeHandler>& handler) {
    if (const auto found = std::ranges::find(handlers, handler); found != handlers.end())
        handlers.erase(found);
}

} // namespace

void ThemeSystemSettings::Describe(Fields& fields) {
    fields.Optional("m_defaultTheme", m_defaultTheme);
    fields.Optional("m_themeRotation", m_themeRotation);
    fields.Optional("m_rotateEvery", m_rotateEvery);
    fields.Optional("m_themeRegistered", m_themeRegistered);
}

std::shared_ptr<ThemeSaveData> ThemeSaveData::Load() {
    return LoadModuleRecord<ThemeSaveData>();
}

void ThemeSaveData::Describe(Fields& fields) {
    fields.Optional("CurrentThemeIndex", CurrentThemeIndex);
    fields.Optional("TickSinceLastRotation", TickSinceLastRotation);
    fields.Optional("RotationIndex", RotationIndex);
}

void ThemeManager::RunOnStart() {
    const Ref<ThemeManager> manager = CreateForRun<ThemeManager>();
    QuillLibCoreShortcuts::InitSingleton(manager.Get());
    manager->PreInit();
}

void ThemeManager::RunOnStartLate() {
    QuillLibCoreShortcuts::Get<ThemeManager>()->Init();
}

void ThemeManager::PreInit() {
    // The member hides the type of the same name, hence the qualifier.
    ThemeSaveData = QuillLib::ThemeSaveData::Load();
}

void ThemeManager::Init() {
    if (!m_currentTheme)
        LoadPersistantTheme();
}

void ThemeManager::SetNewTheme(const Ref<BaseTheme>& theme, bool isPersistant) {
    if (!theme)
        return Log::Error("Trying to set a null theme");
    if (isPersistant) {
        const auto& registered = Settings().ThemeRegistered();
        const auto found = std::ranges::find(registered, theme);
        // An unregistered theme is still shown below, but -1 replaces the earlier choice, so the
        // next start falls back to the rotation or the default.
        ThemeSaveData->CurrentThemeIndex =
            found == registered.end() ? -1 : static_cast<int>(found - registered.begin());
        if (found == registered.end())
            Log::Error("Trying to set a theme persistant but it is not found in registered themes");
    }
    // The new theme is stored before the handlers run, so one that asks for CurrentTheme gets the
    // new one.
    if (std::exchange(m_currentTheme, theme) != theme)
        Apply(m_autoThemeHandlers, *theme);
}

void ThemeManager::LoadPersistantTheme() {
    const ThemeSystemSettings& settings = Settings();
    const int saved = ThemeSaveData->CurrentThemeIndex;
    // The list may have changed since the save: index 4 with three registered themes falls through
    // to the rotation.
    if (saved >= 0 && saved < std::ssize(settings.ThemeRegistered())) {
        SetNewTheme(settings.ThemeRegistered()[saved], false);
    } else if (!settings.ThemeRotation().empty()) {
        // The first theme counts as shown, so the next rotation moves on to index 1.
        ThemeSaveData->RotationIndex = 0;
        SetNewTheme(settings.ThemeRotation().front(), true);
    } else if (settings.DefaultTheme()) {
        SetNewTheme(settings.DefaultTheme(), false);
    }
}

void ThemeManager::TickThemeRotation() {
    const auto& rotation = Settings().ThemeRotation();
    auto& save = *ThemeSaveData;
    // The count goes up even when the rotation is empty. With RotateEvery at 5, four calls return
    // here and the fifth rotates.
    if (++save.TickSinceLastRotation < Settings().RotateEvery() || rotation.empty())
        return;
    save.TickSinceLastRotation = 0;
    // Anything below -1 counts as -1 and gives 0. In a rotation of three, 2 wraps to 0, and a
    // stale 7 gives 8 % 3 = 2. The long long keeps the largest int from overflowing.
    save.RotationIndex = static_cast<int>((std::max(save.RotationIndex, -1) + 1LL) % std::ssize(rotation));
    SetNewTheme(rotation[save.RotationIndex], true);
}

void ThemeManager::NotifyThemeChange(const Ref<BaseTheme>& theme) {
    // The theme must not be null. Pinned handlers are updated whether or not it is the current
    // one.
    if (theme == m_currentTheme)
        Apply(m_autoThemeHandlers, *theme);
    Apply(m_manualThemeHandlers[theme->AssetName()], *theme);
}

// Nothing is applied here: the handler first hears of a theme at the next change.
void ThemeManager::RegisterAutoThemeHandler(const Ref<ThemeHandler>& handler) {
    m_autoThemeHandlers.push_back(handler);
}

void ThemeManager::UnregisterAutoThemeHandler(const Ref<ThemeHandler>& handler) {
    RemoveFirst(m_autoThemeHandlers, handler);
}

void ThemeManager::AddManualThemeHandler(const Ref<BaseTheme>& theme, const Ref<ThemeHandler>& handler) {
    Handlers& pinned = m_manualThemeHandlers[theme->AssetName()];
    // Clears out emptied references on each addition, so the list does not grow with handlers that
    // are gone.
    std::erase_if(pinned, [](const Ref<ThemeHandler>& other) { return !other; });
    pinned.push_back(handler);
}

void ThemeManager::RemoveManualThemeHandler(const Ref<BaseTheme>& theme, const Ref<ThemeHandler>& handler) {
    RemoveFirst(m_manualThemeHandlers[theme->AssetName()], handler);
}
