/*
 * Runs formula texts with bracketed variables through Formula: variables are set first, then an
 * evaluating call gives the number. Bad text shows itself as a FormulaError from that call, not
 * from the constructor or Set.
 */
#include "engine/math/formula.h"

#include <gmock/gmock.h>

// Results are compared exactly, so 0.2f has to be read as the double 0.2. The case with 1/0 passes
// only while the branch not taken raises no error.
TEST(Formula, EvaluatesEveryFormOfExpression) {
    const std::pair<const char*, double> cases[] = {
        {"[level]*5+30", 45},
        {"[level]*0.2f+0", 3 * 0.2},
        {"7/2", 3.5},
        {"[level] * (-1) + 10", 7},
        {"-[level]*-2", 6},
        {"2+3*4-(1+1)/4", 13.5},
        {"10-4-3", 3},
        {".5+1e2+2.5E-1F", 100.75},
        {"if([level]<10,1.5,1.25)", 1.5},
        {"if ([level]>=4, 1, if([level]<=3, 2, 3))", 2},
        {"if([level]=0, 0, 6/[level])", 2},
        {"if([level]=3, 1, 1/0)", 1},
        {"([level]==3)+([level]!=3)+([level]<>4)+([level]>3)", 2},
        {"[zombie level]/[level]", 4},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Formula(text).Set("level", 3).Set("zombie level", 12).Evaluate(), expected) << text;
}

TEST(Formula, RefusesBadTextEveryTimeItIsAsked) {
    const std::string tooDeep = std::string(100, '(') + "1" + std::string(100, ')');
    std::string tooLong = "1";
    // Ends at 100,001 characters. Like the nested brackets, this is valid arithmetic, so only a
    // limit on length or depth can refuse it.
    while (tooLong.size() < 100'000)
        tooLong += "+1";
    const std::string cases[] = {
        "",    "1+",    "(1",    "1)",     "1 2",   "[level",  "[]",         "level", "[level][level]",
        "1,2", "(1,2)", "2^3",   "sin(1)", "1?2:3", "if(1,2)", "[level]+=1", "1.2.3", "1/0",
        "0/0", "\"a\"", "1e999", tooDeep,  tooLong};
    for (const std::string& text : cases) {
        Formula formula(text);
        formula.Set("level", 1);
        EXPECT_THROW(formula.Evaluate(), FormulaError) << text;
        EXPECT_THROW(formula.Evaluate(), FormulaError) << text;
    }
}

TEST(Formula, VariablesStaySetAndAreNeverAssigned) {
    Formula formula("([level]=5)*100 + [level] + [bonus]");
    formula.Set("level", 2);
    EXPECT_THAT([&] { formula.Evaluate(); }, testing::ThrowsMessage<FormulaError>(testing::HasSubstr("[bonus] is")));
    // A single = compares: (2=5)*100 + 2 + 10 = 12.
    EXPECT_EQ(formula.Set("bonus", 10).Evaluate(), 12);

    Formula copy = formula;
    // The copy gives 100 + 5 + 10, while the original keeps its own level of 2.
    EXPECT_EQ(copy.Set("level", 5).Evaluate(), 115);
    EXPECT_EQ(formula.Evaluate(), 12);
}

TEST(Formula, RoundsTiesToEvenAndRefusesWhatDoesNotFit) {
    EXPECT_EQ(Formula("2.5").EvaluateInt(), 2);
    EXPECT_EQ(Formula("3.5").EvaluateInt(), 4);
    EXPECT_THROW(Formula("3e9").EvaluateInt(), FormulaError);
    EXPECT_THROW(Formula("1e300").EvaluateFloat(), FormulaError);
}
