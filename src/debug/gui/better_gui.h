#pragma once

#include "engine/math/color.h"

#include <functional>
#include <string>
#include <string_view>

class Texture;

inline namespace QuillLib {

namespace DebugColors {
inline constexpr Color DODGER_BLUE{0.09f, 0.52f, 0.91f, 1};
inline constexpr Color PEAR{0.78f, 0.89f, 0.20f, 1};
inline constexpr Color GREEN_PIGMENT{0.20f, 0.63f, 0.27f, 1};
inline constexpr Color PURPLE_PLUM{0.67f, 0.28f, 0.76f, 1};
inline constexpr Color PARADISE_PINK{0.83f, 0.33f, 0.42f, 1};
inline constexpr Color RUBY_RED{0.61f, 0.04f, 0.14f, 1};

inline constexpr Color kRed{1, 0, 0, 1};
inline constexpr Color kGreen{0, 1, 0, 1};
inline constexpr Color kYellow{1, 235 / 255.0f, 4 / 255.0f, 1};
} // namespace DebugColors

/// The widgets of every debug screen, in units of a fixed reference size inside the safe area. Widgets stack
/// downwards unless `SameLine` or `AlignRight` comes between them.
///
/// A width of 0 fits the content, and `kFill` takes the rest of the row. A text between "<b>" and "</b>" is bold.
/// What follows "##" in a control's text is not shown, and tells it from another of the same text.
class BetterGUI {
public:
    static constexpr float kFill = -1;

    /// Multiplies the reference size, so a larger factor makes everything smaller.
    static inline float UISizeFactor = 1;

    static float ScreenWidth() { return 320 * UISizeFactor; }
    static float ScreenHeight() { return 500 * UISizeFactor; }
    /// Pixels to a unit.
    static float ScaleFactor();

    /// Runs one frame of the GUI in the debug skin.
    static void RunFrame(const std::function<void()>& draw);
    /// Bracket an overlay, which takes no input. Overlays stack below one another, and below the panel.
    static void BeginBetter(float xPadding, float yPadding);
    static void EndBetter();
    /// The full-width box at the top of the screen. It is as tall as its content, and swallows touches.
    static void Panel(const std::function<void()>& content);

    static void Label(std::string_view text, Color color = Color::White(), float width = 0);
    static void Title(std::string_view text);
    static void ShadowLabel(std::string_view text, Color color = Color::White());
    /// At a point of the safe area, outside the layout.
    static void ShadowLabel(Vec2 position, std::string_view text, Color color = Color::White());
    static void Icon(const Texture& texture, float width);
    static void Separator();
    static void BigSeparator();

    static bool Button(const std::string& text, float width = 0);
    static bool ColoredButton(const std::string& text, Color color, float width = 0);
    /// True on every frame from the press to the release, even when the finger slides off.
    static bool RepeatButton(const std::string& text, float width = 0);
    static bool ColoredRepeatButton(const std::string& text, Color color, float width = 0);
    enum class Arrow { Left, Right, Up, Down };
    /// The font has no arrows, so these draw one. The name is not shown.
    static bool ArrowButton(const std::string& name, Arrow arrow, float width);
    static bool ArrowRepeatButton(const std::string& name, Arrow arrow, float width);
    /// Black on a light background, and otherwise white.
    static Color TextColorOn(Color background);

    // Each of these edits its value in place, and returns whether it changed. A name is never shown.
    static bool Toggle(const std::string& text, bool& value);
    static bool IconToggle(const std::string& name, const Texture& icon, bool& value);
    static bool Slider(const std::string& name, float& value, float min, float max, float width = kFill);

    enum class TextKind { Any, Password, Integer };
    static bool TextField(const std::string& name, std::string& text, float width = kFill,
                          TextKind kind = TextKind::Any);
    static void ClearKeyboardFocus();

    static void SameLine(float spacing = -1);
    /// Goes on in the same row, leaving just that width to its right end.
    static void AlignRight(float width);
    static void Space(float height);
    /// The width of one of several equal widgets that fill a row.
    static float ColumnWidth(int columns);
    /// The width that the rest of the row has, once `reserved` is set aside at its end.
    static float WidthLeft(float reserved = 0);

    static void Enabled(bool enabled, const std::function<void()>& content);
    /// Keeps the controls inside apart from others of the same text. Scripts call them "name/text".
    static void Scope(const std::string& name, const std::function<void()>& content);
    /// Several lines that count as one widget of a row.
    static void Column(const std::function<void()>& content);
    /// A full-width band of colour behind its content. Returns whether it was tapped where it has no control.
    static bool Band(Color background, const std::function<void()>& content);
    /// As tall as its content, or as the screen allows. It scrolls by its bar, by dragging and by the wheel.
    static void ScrollView(const std::string& name, const std::function<void()>& content);

    /// Lets scripts tap the widget just drawn, for one that a page draws by itself.
    static void NameControl(std::string_view text);
};

} // namespace QuillLib
