#pragma once

#include "engine/base/event.h"
#include "ui_framework/localisation/text_format.h"

inline namespace QuillLib {

/// Every text that the player reads, by key, in the language chosen at start-up. Keys ignore case. A key that is
/// missing, or whose text does not fit its arguments, shows as "{key}".
class I18n {
public:
    /// The preference that, unless it is empty, wins over the device's language.
    static constexpr std::string_view kOverrideLanguageKey = "i18n_override_language_key";

    static inline Event<> OnLanguageChanged;

    static void RunOnStart();
    /// Chooses the language again, reloads the table and raises `OnLanguageChanged`.
    static void UpdateLanguage();

    /// Without parameters, the placeholders stay as they are.
    template <class... Parameters>
    static std::string GetString(std::string_view key, const Parameters&... parameters) {
        return Translate(key, std::array<TextArgument, sizeof...(Parameters)>{TextArgument(parameters)...});
    }
    static std::string Translate(std::string_view key, std::span<const TextArgument> parameters);
    static bool HasKey(std::string_view key);

    static const std::string& LoadedLanguage();
    /// The table's header, with the heading of the key column first.
    static const std::vector<std::string>& SupportedLanguages();
};

} // namespace QuillLib
