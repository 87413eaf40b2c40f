#pragma once

#include "core/settings_asset.h"

#include <map>

inline namespace QuillLib {

struct LanguageDefinition {
    std::vector<std::string> FontAssetsToUpdate;
    std::string CharSetName;

    void Describe(Fields& fields);
};

/// Where the translation table is, and which of its columns a device's language takes.
class I18nSettings : public SettingsAssetSingleton<I18nSettings> {
public:
    static constexpr std::string_view kName = "i18n";

    std::string TranslationFile;
    std::string TranslationFileSeparator = ",";
    std::map<std::string, std::string> SystemLanguageToKey; ///< By `Device::Language`.

    // For whoever merges and exports the table, or prepares fonts; the game reads none of these.
    std::map<std::string, LanguageDefinition> LanguageDefinitions;
    std::string AdditionalCharactersToInclude = "$€¥₩₽+-%*/'\"0123456789?!.,{}";
    std::map<std::string, std::string> CharsetAdditionalCharacters;
    int GlobalPointSize = 40;
    int GlobalPadding = 10;
    std::string TranslationFileMergeSeparator = ",";
    std::string TranslationFileExportSeparator = ",";
    std::vector<std::string> ExportColumn{"Keys", "English"};

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};

} // namespace QuillLib
