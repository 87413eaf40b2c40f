#include "engine/canvas/canvas_test.h"
#include "engine/canvas/text.h"
#include "engine/canvas/text/font.h"
#include "engine/canvas/typewriter.h"

using CanvasText = CanvasTest;

TEST_F(CanvasText, TagsStyleTheirCharactersAndAnythingElseIsText) {
    const auto text =
        ParseRichText("a<color=gold><size=50%>é<color=#ff0000><b>c</b></color></size>d</color><sprite=4>", 40);
    ASSERT_EQ(text.size(), 5u);
    EXPECT_FALSE(text[0].color);
    EXPECT_EQ(text[1].code, U'é');
    EXPECT_EQ(text[1].scale, 0.5f);
    EXPECT_TRUE(text[2].bold);
    EXPECT_EQ(text[2].color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(text[3].color, Color::Named("gold"));
    EXPECT_EQ(text[3].scale, 1);
    EXPECT_EQ(text[4].sprite, 4);

    for (const std::string literal :
         {"1 < 2 > 0", "<", "<>", "<color=nope>", "<size=-3>", "<sprite=x>", "cut \xe2\x82"})
        EXPECT_EQ(StripRichText(literal), literal);
    EXPECT_EQ(StripRichText("</color></size>+5<br><sprite=0>"), "+5\n");
}

TEST_F(CanvasText, TheFontHasFrenchAndKerning) {
    for (const char32_t letter : std::u32string(U"àâçéèêëîïôùûüÿœÀÇÉÈÊŒ«»’…€×"))
        EXPECT_TRUE(Font::HasLetter(letter)) << std::uint32_t(letter);
    EXPECT_LT(Font::Kerning('A', 'V'), -0.02f);
}

TEST_F(CanvasText, WrapsBetweenWordsAndShrinksRatherThanSplitOne) {
    const auto lay = [](std::string_view words, Vec2 size, float minSize) {
        return TextLayout(ParseRichText(words, 60), {size, {0, 1}, 60, minSize});
    };
    const float width = lay("Bravo soldat", {}, 60).size.x;

    const TextLayout french = lay("Bravo soldat !", {width + 1, 0}, 60);
    EXPECT_EQ(french.lineCount, 2);
    EXPECT_EQ(french.characters[6].pen.x, 0) << "the last word goes down with its exclamation mark";

    for (const std::string_view counted : {"Regarde et gagne 10 gemmes", "Il est dans le monde 6"}) {
        const TextLayout number = lay(counted, {lay(counted.substr(0, counted.rfind(' ')), {}, 60).size.x + 1, 0}, 60);
        EXPECT_EQ(number.lineCount, 2);
        EXPECT_NE(number.characters[counted.rfind(' ') + 1].pen.x, 0) << counted << " breaks between number and noun";
    }

    const TextLayout word = lay("AMÉLIORATIONS", {350, 500}, 30);
    EXPECT_EQ(word.lineCount, 1);
    EXPECT_NEAR(word.size.x, 348, 2);

    const TextLayout squeezed = lay("AMÉLIORATIONS", {100, 500}, 30);
    EXPECT_EQ(squeezed.fontSize, 30);
    EXPECT_LE(squeezed.size.x, 100);
}

TEST_F(CanvasText, ATypewriterRevealsAtItsPaceAndWaitsForATouch) {
    Show(R"({"name": "Line", "Text": {}, "Typewriter": {"m_delayBetweenChars": 0.1}})");
    auto& typewriter = Get<Typewriter>("Line");
    int finished = 0;
    typewriter.OnFinished.Add([&] { ++finished; });
    typewriter.ShowText("<b>Run</b><wait> now");
    typewriter.StartRevealing();
    RunSeconds(0.25);
    EXPECT_EQ(Get<Text>("Line").VisibleCharacters(), 2);
    RunSeconds(2);
    EXPECT_EQ(Get<Text>("Line").VisibleCharacters(), 3);
    Tap({5, 5});
    RunSeconds(1);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Get<Text>("Line").VisibleCharacters(), Text::kAllCharacters);
}
