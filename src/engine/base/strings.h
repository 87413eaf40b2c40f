#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

/// Text utilities. None of them depends on the locale; case is that of ASCII.
namespace Strings {

std::string_view Trim(std::string_view text);
/// Keeps empty pieces: "a,,b" has three, and "" has one.
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool Contains(std::string_view text, std::string_view part);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

/// The whole text, apart from white space around it, must be one number that is finite and in the type's range.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

/// A class's name as written, without its namespaces.
std::string TypeName(const std::type_info& type);

} // namespace Strings
