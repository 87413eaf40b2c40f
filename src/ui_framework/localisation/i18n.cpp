/*
 * Holds the texts of one language in a table read from a CSV file, and looks them up by key. The
 * table is built whole in its constructor: it settles the language, finds that language's column
 * in the header, then reads the rows. Later calls share this table, and a change of language
 * replaces it.
 */
#include "ui_framework/localisation/i18n.h"

#include "engine/assets/csv.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "ui_framework/localisation/i18n_settings.h"

#include <unordered_map>

namespace {

/// The first language, which stands in for a missing column and for an empty cell.
constexpr std::size_t kFallbackColumn = 1;

/// The texts of one language.
class Table {
public:
    Table() {
        const I18nSettings& settings = *Assets::Load<I18nSettings>(I18nSettings::kName);
        language = Preferences::GetString(I18n::kOverrideLanguageKey);
        if (language.empty()) {
            const auto mapped = settings.SystemLanguageToKey.find(Device::Language());
            language = mapped == settings.SystemLanguageToKey.end() ? "english" : mapped->second;
        }
        try {
            // Only the first character of the separator setting is used.
            Read(ParseCsv(Assets::ReadText(settings.TranslationFile), settings.TranslationFileSeparator[0]));
        } catch (const CsvError& error) {
            // The parser's error is raised again with the file's name in front.
            throw AssetError(settings.TranslationFile + ": " + error.what());
        }
    }

    const std::string* Find(std::string_view key) const {
        const auto found = m_entries.find(Strings::ToLower(key));
        return found == m_entries.end() ? nullptr : &found->second;
    }

    std::string language;
    CsvRow header;

private:
    void Read(const std::vector<CsvRow>& rows) {
        int number = 0;
        for (const CsvRow& row : rows) {
            // Counted before rows are skipped, so that logged numbers include blank rows and
            // comments.
            ++number;
            if (row.empty() || Strings::Trim(row[0]).empty() || row[0].starts_with('#'))
                continue;
            // The first row that is not skipped is the header.
            if (header.empty())
                ParseHeader(row);
            else
                ParseRow(row, number);
        }
    }

    void ParseHeader(const CsvRow& row) {
        header = row;
        const auto match =
            std::ranges::find_if(row, [&](const auto& cell) { return Strings::EqualsIgnoringCase(cell, language); });
        m_column = match == row.end() ? kFallbackColumn : match - row.begin();
    }

    void ParseRow(CsvRow row, int number) {
        if (row.size() > header.size())
            return Log::Error("Row #{0} has {1} columns instead of {2}!", number, row.size(), header.size());
        // Short rows are padded so that both columns read below exist: a language in column 3
        // needs 4 cells.
        row.resize(std::max(m_column, kFallbackColumn) + 1);
        const std::string& text = row[m_column].empty() ? row[kFallbackColumn] : row[m_column];
        // The first text of a duplicate key stays, as emplace does not overwrite.
        if (!m_entries.emplace(Strings::ToLower(row[0]), text).second)
            Log::Error("Duplicate translation key: {0} at row {1}", row[0], number);
    }

    std::size_t m_column = kFallbackColumn;
    std::unordered_map<std::string, std::string> m_entries; ///< By key in lower case.
};

std::optional<Table> s_table;

const Table& Loaded() {
    // Loads on first use if RunOnStart has not run. A load that throws leaves no table, so the
    // next call tries again.
    return s_table ? *s_table : s_table.emplace();
}

} // namespace

void I18n::RunOnStart() {
    OnLanguageChanged.Clear();
    s_table.emplace();
}

void I18n::UpdateLanguage() {
    // Replaced before the event, so that listeners read the new language. References from
    // LoadedLanguage and SupportedLanguages do not outlive the old table.
    s_table.emplace();
    OnLanguageChanged();
}

std::string I18n::Translate(std::string_view key, std::span<const TextArgument> parameters) {
    if (const std::string* text = Loaded().Find(key)) {
        try {
            return parameters.empty() ? *text : FormatText(*text, parameters);
        } catch (const std::invalid_argument&) {
            // A text that does not fit its arguments is logged, then falls through to the
            // bracketed key.
            Log::Exception(key);
        }
    }
    // Doubled braces print as single ones, so the key "ok" gives "{ok}".
    return fmt::format("{{{}}}", key);
}

bool I18n::HasKey(std::string_view key) {
    return Loaded().Find(key) != nullptr;
}

const std::string& I18n::LoadedLanguage() {
    return Loaded().language;
}

const std::vector<std::string>& I18n::SupportedLanguages() {
    return Loaded().header;
}
