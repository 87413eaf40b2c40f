#include "engine/assets/csv.h"
#include "engine/base/strings.h"
#include "engine/canvas/text.h"
#include "ui_framework/kit/kit_test.h"
#include "ui_framework/localisation/translate_tmp.h"

#include <regex>
#include <set>

namespace {

using testing::ElementsAre, testing::HasSubstr;

class Localisation : public KitTest {
protected:
    void UseTable(std::string_view rows, std::string_view language = "english") {
        WriteAsset("i18n/texts.csv", "# A comment.\nKeys,english,french\n" + std::string(rows));
        SetLanguage(language);
    }
};

std::set<std::string> Placeholders(const std::string& text) {
    static const std::regex placeholder(R"(\{\d+)");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), {}};
}

TEST_F(Localisation, EveryShippedTextHasBothLanguagesWithTheSamePlaceholders) {
    const std::vector<TextArgument> arguments(10, 1);
    for (const CsvRow& row : ParseCsv(Assets::ReadText("i18n/texts.csv"))) {
        if (row[0].starts_with('#'))
            continue;
        ASSERT_EQ(row.size(), 3u) << row[0];
        EXPECT_EQ(Placeholders(row[1]), Placeholders(row[2])) << row[0];
        for (const std::string& text : {row[1], row[2]}) {
            EXPECT_FALSE(text.empty()) << row[0];
            EXPECT_FALSE(Strings::Contains(text, "\n")) << row[0] << " would not survive a merge";
            EXPECT_NO_THROW(FormatText(text, arguments)) << row[0];
        }
    }
}

TEST_F(Localisation, GapsFallBackAndBrokenRowsAreReported) {
    UseTable("yes,Yes,Oui\nempty,OK,\nlong,a,b,c\nshort,Short\nYES,Again,Encore\nbare\n", "FRENCH");
    EXPECT_THAT(TakeErrors(),
                ElementsAre("Row #5 has 4 columns instead of 3!", "Duplicate translation key: YES at row 7"));
    const std::pair<const char*, const char*> texts[] = {
        {"Yes", "Oui"}, {"empty", "OK"}, {"short", "Short"}, {"long", "{long}"}, {"bare", ""}};
    for (const auto& [key, text] : texts)
        EXPECT_EQ(I18n::GetString(key), text);

    UseTable("yes,Yes,Oui\n", "klingon");
    EXPECT_EQ(I18n::GetString("yes"), "Yes");
    EXPECT_EQ(I18n::LoadedLanguage(), "klingon");
}

TEST_F(Localisation, PlaceholdersTakeArgumentsAndFormats) {
    const std::tuple<const char*, double, const char*> cases[] = {{"{{{0}}}", 3, "{3}"},
                                                                  {"{0:00}", 7, "07"},
                                                                  {"{0:0.##}", 1.5, "1.5"},
                                                                  {"{0:F1}", -2, "-2.0"},
                                                                  {"{0:N0}", 1234567, "1,234,567"}};
    for (const auto& [format, number, text] : cases)
        EXPECT_EQ(FormatText(format, number), text);

    UseTable("level,Level {0}\nsecond,Level {1}\nopen,Level {0\n");
    EXPECT_EQ(I18n::GetString("level"), "Level {0}");
    EXPECT_EQ(I18n::GetString("level", 3), "Level 3");
    EXPECT_EQ(I18n::GetString("second", 3), "{second}");
    EXPECT_EQ(I18n::GetString("open", 3), "{open}");
    EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(Localisation, ALabelFollowsTheLanguageHoweverItWasSet) {
    UseTable("yes,Yes,Oui\nof,{0} of {1},{0} sur {1}\n");
    const Ref<TranslateTMP> label = Spawn(R"({"Text": {}, "i18n": "yes"})")->GetComponent<TranslateTMP>();
    const auto inBoth = [&] {
        const std::string english = label->TextComponent()->GetText();
        SetLanguage("french");
        const std::string french = label->TextComponent()->GetText();
        SetLanguage("english");
        return english + " | " + french;
    };
    EXPECT_EQ(inBoth(), "Yes | Oui");
    label->SetTextFast("of", 3, 10);
    EXPECT_EQ(label->GetText(), R"(<i18n="of" args="3,10">)");
    label->SetTextFast("of", 3, "4,520");
    EXPECT_EQ(inBoth(), "3 of 4,520 | 3 sur 4,520");
    label->SetKey("yes");
    EXPECT_EQ(inBoth(), "Yes | Oui");
    label->SetTextComplex(R"(<b><i18n="yes" >, <i18n="of" args="1,2">! <i18n="x)");
    EXPECT_EQ(inBoth(), R"(<b>Yes, 1 of 2! <i18n="x | <b>Oui, 1 sur 2! <i18n="x)");
    label->SetKey("yes");
    EXPECT_EQ(inBoth(), "Yes | Oui");

    label->Owner().SetActive(false);
    SetLanguage("french");
    label->Owner().SetActive(true);
    EXPECT_EQ(label->TextComponent()->GetText(), "Oui");
}

TEST_F(Localisation, AnAuthoredKeyMustExist) {
    for (const char* with : {R"("text": "ui_nowhere")", R"("text": "<i18n=\"ui_nowhere\">", "markup": true)"}) {
        EXPECT_THAT([&] { Spawn(fmt::format(R"({{"template": "ui/label", "with": {{{}}}}})", with)); },
                    testing::ThrowsMessage<AssetError>(HasSubstr("ui_nowhere")));
    }
}

} // namespace
