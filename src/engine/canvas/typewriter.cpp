/*
 * Reveals a text by raising the number of visible characters on the Text beside it. ShowText only
 * hides the text and StartRevealing sets it going. OnUpdate then pays one delay for each letter,
 * until Skip ends the run.
 */
#include "engine/canvas/typewriter.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(Typewriter);

namespace {

bool AnythingPressed() {
    return Input::PointerPressed() || std::ranges::any_of(EnumValues<Key>(), &Input::KeyPressed);
}

} // namespace

void Typewriter::Describe(Fields& fields) {
    fields.Optional("m_delayBetweenChars", m_delayBetweenChars);
    fields.Operation("StartRevealing", this, &Typewriter::StartRevealing);
    fields.Operation("Skip", this, &Typewriter::Skip);
}

Text& Typewriter::Target() const {
    return *GetComponent<Text>();
}

void Typewriter::ShowText(std::string text) {
    Target().SetText(std::move(text));
    Target().SetVisibleCharacters(0);
    m_revealing = false;
}

void Typewriter::StartRevealing() {
    Target().SetVisibleCharacters(0);
    m_revealing = true;
    m_credit = 0;
}

void Typewriter::Skip() {
    Target().SetVisibleCharacters(Text::kAllCharacters);
    // The flag is cleared before the event, so a listener may start again, and a second Skip
    // raises nothing.
    if (std::exchange(m_revealing, false))
        OnFinished();
}

void Typewriter::OnDisable() {
    m_revealing = false;
    Target().SetVisibleCharacters(Text::kAllCharacters);
}

void Typewriter::OnUpdate() {
    if (!m_revealing)
        return;
    Text& text = Target();
    m_credit += Time::UnscaledDelta();
    // A long frame shows several letters: 0.1 seconds at a delay of 0.03 pays for three.
    while (m_revealing) {
        const auto shown = static_cast<std::size_t>(text.VisibleCharacters());
        if (shown >= text.Characters().size())
            return Skip();
        if (text.Characters()[shown].waits) {
            // Time spent waiting is not saved up, yet the held letter appears as soon as something
            // is pressed.
            m_credit = m_delayBetweenChars;
            if (!AnythingPressed())
                return;
        }
        if (m_credit < m_delayBetweenChars)
            return;
        m_credit -= m_delayBetweenChars;
        text.SetVisibleCharacters(text.VisibleCharacters() + 1);
        OnCharacterShown();
    }
}
