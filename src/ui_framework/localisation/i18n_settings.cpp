/*
 * Ties the localisation settings to the names they have in their asset, then checks them once they
 * are read. Only TranslationFile has to be given. The check comes before the base class's own
 * loading step, so an asset that fails it does not get that far.
 */
#include "ui_framework/localisation/i18n_settings.h"

#include "engine/assets/fields.h"

REGISTER_SETTINGS(I18nSettings, I18nSettings::kName);

void LanguageDefinition::Describe(Fields& fields) {
    fields.Optional("FontAssetsToUpdate", FontAssetsToUpdate);
    fields.Optional("CharSetName", CharSetName);
}

void I18nSettings::Describe(Fields& fields) {
    fields.Required("TranslationFile", TranslationFile);
    fields.Optional("TranslationFileSeparator", TranslationFileSeparator);
    fields.Optional("SystemLanguageToKey", SystemLanguageToKey);
    fields.Optional("LanguageDefinitions", LanguageDefinitions);
    fields.Optional("AdditionalCharactersToInclude", AdditionalCharactersToInclude);
    fields.Optional("CharsetAdditionalCharacters", CharsetAdditionalCharacters);
    fields.Optional("GlobalPointSize", GlobalPointSize);
    fields.Optional("GlobalPadding", GlobalPadding);
    fields.Optional("TranslationFileMergeSeparator", TranslationFileMergeSeparator);
    fields.Optional("TranslationFileExportSeparator", TranslationFileExportSeparator);
    fields.Optional("ExportColumn", ExportColumn);
}

void I18nSettings::OnLoaded() {
    // The size is in bytes, so an empty separator, a pair such as "||" and a character that UTF-8
    // writes in several bytes are all refused.
    if (TranslationFileSeparator.size() != 1)
        throw AssetError("TranslationFileSeparator is not one character");
    SettingsAssetSingleton::OnLoaded();
}
