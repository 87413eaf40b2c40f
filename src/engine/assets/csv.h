#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// A quote is misplaced or never closed. The message names the row.
class CsvError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

using CsvRow = std::vector<std::string>;

/// Splits a text into rows of cells. A cell in double quotes may hold separators, line breaks and doubled quotes;
/// any other cell is trimmed. Blank lines and a byte-order mark are skipped. Throws CsvError.
std::vector<CsvRow> ParseCsv(std::string_view text, char separator = ',');
