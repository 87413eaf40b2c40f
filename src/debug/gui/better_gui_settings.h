#pragma once

#include "core/settings_asset.h"
#include "core/shortcuts.h"
#include "engine/math/color.h"

inline namespace QuillLib {

/// How one kind of debug widget looks.
struct DebugStyle {
    Color color;
    float size = 0; ///< A label's font size, a title's least width, a separator's or scroll bar's thickness.

    void Describe(Fields& fields);
};

/// The look of all debug drawing.
struct DebugSkin {
    DebugStyle label{.size = 12};
    DebugStyle title;
    DebugStyle box;
    DebugStyle separator;
    DebugStyle bigSeparator;
    DebugStyle buttonWhite; ///< What a coloured button tints.
    DebugStyle button;
    DebugStyle textField;
    DebugStyle toggle;
    DebugStyle scrollbar;
    float controlPadding = 4; ///< Above and below a control's text.
    float rounding = 4;

    void Describe(Fields& fields);
};

/// Holds the debug skin.
class BetterGUISettings : public SettingsAssetSingleton<BetterGUISettings> {
public:
    QuillLib::DebugSkin DebugSkin;

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
