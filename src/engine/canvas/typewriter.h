#pragma once

#include "engine/scene/component.h"

class Text;

/// Reveals the text on its object letter by letter, in unscaled time. At a `<wait>` tag it waits for a touch or a key.
class Typewriter : public Component {
public:
    Event<> OnCharacterShown;
    Event<> OnFinished;

    /// Sets the text and hides all of it.
    void ShowText(std::string text);
    /// Starts from the first letter.
    void StartRevealing();
    /// Shows all of it at once.
    void Skip();

protected:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void OnDisable() override;
    Text& Target() const;

    float m_delayBetweenChars = 0.03f;

private:
    bool m_revealing = false;
    float m_credit = 0; ///< Seconds not yet spent on a letter.
};
