/*
 * Turns a button's label into a small text editor. A click sets the focus flag and the highlight
 * colour, and while the flag is set each update applies the frame's key input to the label.
 */
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"

namespace Dasko::Sdk::Ads::Dummy {

/// Lets a tester retype the text of the button that it is on: a tap takes the keyboard, and Enter or the next touch
/// gives it back.
class DummyTextField final : public Component {
private:
    static constexpr std::size_t kMaxLength = 24;

    void Describe(Fields& fields) override { fields.Optional("m_digitsOnly", m_digitsOnly); }

    void OnCreate() override {
        m_text = GetComponentInChildren<Text>();
        // Read once, before any focus can change it, so that SetFocused can put it back.
        m_restingColor = m_text->GetColor();
        GetComponent<Button>()->OnClick.Add(this, [this] { SetFocused(true); });
    }

    void OnUpdate() override {
        if (!m_focused)
            return;
        std::string text = m_text->GetText();
        // Backspace is applied before the frame's typed characters, so it removes a character from
        // the earlier text.
        if (Input::KeyPressed(Key::Backspace) && !text.empty())
            text.pop_back();
        for (const char typed : Input::Text()) {
            // Both ranges leave out control characters such as a newline.
            const bool fits = m_digitsOnly ? typed >= '0' && typed <= '9' : typed >= ' ' && typed <= '~';
            if (fits && text.size() < kMaxLength)
                text += typed;
        }
        m_text->SetText(std::move(text));
        // Tested after the text is stored, so characters typed in the same frame as Enter are
        // kept.
        if (Input::KeyPressed(Key::Enter) || Input::PointerPressed())
            SetFocused(false);
    }

    void SetFocused(bool focused) {
        m_focused = focused;
        m_text->SetColor(focused ? Color::Named("gold") : m_restingColor);
    }

    bool m_digitsOnly = false;
    Ref<Text> m_text;
    Color m_restingColor;
    bool m_focused = false;
};

REGISTER_COMPONENT(DummyTextField);

} // namespace Dasko::Sdk::Ads::Dummy
