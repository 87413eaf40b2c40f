#pragma once

#include "core/settings_asset.h"

#include <map>

inline namespace QuillLib {

class BaseTheme;
class ThemeHandler;

class ThemeSystemSettings : public SettingsAssetSingleton<ThemeSystemSettings> {
public:
    const Ref<BaseTheme>& DefaultTheme() const { return m_defaultTheme; }
    const std::vector<Ref<BaseTheme>>& ThemeRotation() const { return m_themeRotation; }
    int RotateEvery() const { return m_rotateEvery; }
    /// The themes that can be saved: a save holds an index into this list.
    const std::vector<Ref<BaseTheme>>& ThemeRegistered() const { return m_themeRegistered; }

private:
    void Describe(Fields& fields) override;

    Ref<BaseTheme> m_defaultTheme;
    std::vector<Ref<BaseTheme>> m_themeRotation;
    int m_rotateEvery = 5; ///< Ticks.
    std::vector<Ref<BaseTheme>> m_themeRegistered;
};

struct ThemeSaveData : Described {
    int CurrentThemeIndex = -1;
    int TickSinceLastRotation = 0;
    int RotationIndex = -1;

    static std::shared_ptr<ThemeSaveData> Load();
    void Describe(Fields& fields) override;
};

/// Holds the current theme and pushes each new one to the handlers. Reached through `Shortcuts::Get<ThemeManager>()`.
class ThemeManager : public Referable {
public:
    static void RunOnStart();
    static void RunOnStartLate();

    std::shared_ptr<QuillLib::ThemeSaveData> ThemeSaveData;

    void PreInit();
    void Init();

    const Ref<BaseTheme>& CurrentTheme() const { return m_currentTheme; }
    /// The theme that is current already is not applied again.
    void SetNewTheme(const Ref<BaseTheme>& theme, bool isPersistant);
    /// The saved theme, else the first of the rotation, else the default.
    void LoadPersistantTheme();
    void TickThemeRotation();
    /// Applies a theme whose fields have changed to all who show it.
    void NotifyThemeChange(const Ref<BaseTheme>& theme);

    void RegisterAutoThemeHandler(const Ref<ThemeHandler>& handler);
    void UnregisterAutoThemeHandler(const Ref<ThemeHandler>& handler);
    void AddManualThemeHandler(const Ref<BaseTheme>& theme, const Ref<ThemeHandler>& handler);
    void RemoveManualThemeHandler(const Ref<BaseTheme>& theme, const Ref<ThemeHandler>& handler);

private:
    using Handlers = std::vector<Ref<ThemeHandler>>;

    Ref<BaseTheme> m_currentTheme;
    Handlers m_autoThemeHandlers;
    std::map<std::string, Handlers> m_manualThemeHandlers; ///< By the theme's asset name.
};

} // namespace QuillLib
