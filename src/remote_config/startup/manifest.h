#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

namespace Dasko::Sdk {

/// The application's identifiers and server addresses, from `resources/dasko_data.json`: texts under dotted keys.
class DaskoTolvaManifestConfiguration {
public:
    /// Reads the file the first time. A broken one is logged and counts as empty.
    static void Load();
    /// `{"manifest", "token"}` finds "manifest.token".
    static std::optional<std::string> TryGetString(std::initializer_list<std::string_view> path);
    /// True for true, written with or without quotes.
    static bool IsOn(std::initializer_list<std::string_view> path);
};

} // namespace Dasko::Sdk
