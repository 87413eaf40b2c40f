#include "screens/story/typing.h"

#include "engine/audio/audio.h"
#include "engine/canvas/text.h"

Routine TypeOut(Ref<Text> text, float lettersPerSecond, Wait (*wait)(double)) {
    constexpr int kLettersPerClick = 3;
    for (int shown = 1; shown <= std::ssize(text->Characters()); ++shown) {
        text->SetVisibleCharacters(shown);
        if (shown % kLettersPerClick == 1)
            Audio::Play("UI_Type");
        co_await wait(1.0 / lettersPerSecond);
    }
    text->SetVisibleCharacters(Text::kAllCharacters);
}
