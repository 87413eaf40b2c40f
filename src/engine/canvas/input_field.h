#pragma once

#include "engine/canvas/control.h"

#include <string>

class Text;

/// One line of text that can be retyped. A tap takes the keyboard, and Enter, Escape or the next touch gives it back.
class InputField final : public Control {
public:
    /// Whether some field has the keyboard, so that a key is a letter and not a shortcut.
    static bool IsTyping() { return static_cast<bool>(s_focused); }

    const std::string& Value() const;
    bool IsFocused() const { return s_focused.Get() == this; }

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { ShowCaret(); }
    void OnDisable() override;
    void OnUpdate() override;
    void OnPointerClick(const PointerEvent&) override;
    void SetFocused(bool focused);
    void ShowCaret() const;
    void TakeKeys();
    bool Accepts(char32_t letter) const;

    static inline Ref<InputField> s_focused;

    Ref<Text> m_text;    ///< Holds the value.
    Ref<Object> m_caret; ///< Active while it has the keyboard.
    int m_maxLength = 24;
    bool m_digitsOnly = false;
};
