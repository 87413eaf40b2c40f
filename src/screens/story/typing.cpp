#include "screens/story/typing.h"

#include "engine/audio/audio.h"
#include "engine/canvas/text.h"

Routine TypeOut(Ref<Text> text, float lettersPerSecond, float (*clock)()) {
    constexpr int kLettersPerClick = 3;
    const float start = clock();
    const int letters = std::ssize(text->Characters());
    for (int shown = 0; shown < letters; co_await NextFrame()) {
        // A slow frame brings several at once.
        const int due = std::min(1 + static_cast<int>((clock() - start) * lettersPerSecond), letters);
        if ((due + kLettersPerClick - 1) / kLettersPerClick > (shown + kLettersPerClick - 1) / kLettersPerClick)
            Audio::Play("UI_Type");
        shown = due;
        text->SetVisibleCharacters(shown);
    }
    text->SetVisibleCharacters(Text::kAllCharacters);
}
