#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

class BaseTheme;

/// Applies something of a theme to something in the scene. While enabled it hears of every new theme, but being enabled
/// does not give it the current one.
class ThemeHandler : public Component {
public:
    /// Pins it to a theme, which it shows at once.
    void SetManualTheme(const Ref<BaseTheme>& theme);
    virtual void OnThemeUpdate(BaseTheme& theme) = 0;

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<BaseTheme> m_currentTheme; ///< The one that it is pinned to.
    bool m_useCurrentTheme = true;
};

} // namespace QuillLib
