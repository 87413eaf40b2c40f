#include "driver.h"
#include "engine/platform/preferences.h"
#include "ui_framework/localisation/i18n.h"

REGISTER_COMMAND("set language", [](Driver&, Arguments& arguments) {
    Preferences::SetString(I18n::kOverrideLanguageKey, arguments.Word());
    I18n::UpdateLanguage();
});
