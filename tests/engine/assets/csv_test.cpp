/*
 * Checks CSV parsing of quotes, separators and line endings, and the errors for misplaced quotes.
 */
#include "engine/assets/csv.h"

#include <gtest/gtest.h>

TEST(Csv, ReadsQuotedCellsAndAnyLineEnding) {
    const std::vector<CsvRow> expected{{"key", "text"}, {"a", " one, \"two\"\nthree"}, {"b", ""}};
    // Unquoted cells lose leading spaces, and blank lines give no row.
    EXPECT_EQ(ParseCsv("\xEF\xBB\xBFkey, text\r\na,\" one, \"\"two\"\"\nthree\"\n\nb,"), expected);
    EXPECT_EQ(ParseCsv("a,b;c", ';'), (std::vector<CsvRow>{{"a,b", "c"}}));
}

TEST(Csv, RefusesMisplacedQuotes) {
    EXPECT_THROW(ParseCsv("a,\"open"), CsvError);
    EXPECT_THROW(ParseCsv("a,\"shut\"more"), CsvError);
}
