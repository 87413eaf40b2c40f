/*
 * Turns CSV text into rows through libcsv, whose callbacks gather the cells in a Table handed to
 * them as a void pointer.
 */
#include "engine/assets/csv.h"

#include <csv.h>
#include <fmt/format.h>
#include <utility>

namespace {

struct Table {
    std::vector<CsvRow> rows;
    CsvRow current;
};

void AddCell(void* text, size_t length, void* table) {
    static_cast<Table*>(table)->current.emplace_back(text ? static_cast<const char*>(text) : "", length);
}

void EndRow(int, void* target) {
    auto& table = *static_cast<Table*>(target);
    // The exchange leaves the current row empty, ready for the next cells.
    table.rows.push_back(std::exchange(table.current, {}));
}

} // namespace

std::vector<CsvRow> ParseCsv(std::string_view text, char separator) {
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(kByteOrderMark))
        text.remove_prefix(kByteOrderMark.size());

    Table table;
    csv_parser parser{};
    csv_init(&parser, CSV_STRICT | CSV_STRICT_FINI);
    csv_set_delim(&parser, static_cast<unsigned char>(separator));
    // csv_fini comes after the whole text: it ends a last row that has no line break, and reports
    // a quote still open.
    const bool sound = csv_parse(&parser, text.data(), text.size(), AddCell, EndRow, &table) == text.size() &&
                       csv_fini(&parser, AddCell, EndRow, &table) == 0;
    csv_free(&parser);
    // After two finished rows the message says row 3.
    if (!sound)
        throw CsvError(fmt::format("Row {} has a misplaced or unclosed quote", table.rows.size() + 1));
    return std::move(table.rows);
}
