/*
 * Text helpers that keep no state between calls. The four number parsers share one template that
 * trims, converts and refuses leftovers, and both case functions share one shift of ASCII letters,
 * so a change to either helper reaches all its callers.
 */
#include "engine/base/strings.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace {

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Strings::Trim(text);
    // std::from_chars accepts no leading plus, so one is dropped here. "+-5" keeps its plus and
    // therefore fails, instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The end check refuses "12px", where conversion stops after the 2. The finite check refuses
    // "inf" and "nan", which std::from_chars accepts for floating types.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(static_cast<double>(value)))
        return std::nullopt;
    return value;
}

std::string ShiftLetters(std::string_view text, char from, char to) {
    std::string result(text);
    for (char& c : result) {
        if (c >= from && c < from + 26)
            c = static_cast<char>(c - from + to);
    }
    return result;
}

} // namespace

namespace Strings {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view kSpace = " \t\r\n\f\v";
    const auto first = text.find_first_not_of(kSpace);
    // The result is a view into the caller's text, even when blank text leaves it empty, so it
    // must not outlive that text.
    return first == text.npos ? text.substr(0, 0) : text.substr(first, text.find_last_not_of(kSpace) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (auto end = text.find(separator); end != text.npos; end = text.find(separator)) {
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    pieces.emplace_back(text);
    return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    // The first piece is known by its address, not its value, so repeated or empty pieces still
    // get their separators.
    for (const std::string& piece : pieces)
        text.append(&piece == pieces.data() ? "" : separator).append(piece);
    return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    // Each search starts after the previous match, so inserted text is not searched again: "aaa"
    // with "aa" replaced by "b" gives "ba". An empty `from` would match at the start forever, so
    // it leaves the text as it is.
    for (auto at = text.find(from); !from.empty() && at != text.npos; at = text.find(from)) {
        result.append(text.substr(0, at)).append(to);
        text.remove_prefix(at + from.size());
    }
    return result.append(text);
}

std::string ToUpper(std::string_view text) {
    return ShiftLetters(text, 'a', 'A');
}

std::string ToLower(std::string_view text) {
    return ShiftLetters(text, 'A', 'a');
}

bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && ToLower(a) == ToLower(b);
}

std::optional<int> ParseInt(std::string_view text) {
    return ParseNumber<int>(text);
}

std::optional<std::int64_t> ParseInt64(std::string_view text) {
    return ParseNumber<std::int64_t>(text);
}

std::optional<float> ParseFloat(std::string_view text) {
    return ParseNumber<float>(text);
}

std::optional<double> ParseDouble(std::string_view text) {
    return ParseNumber<double>(text);
}

std::string TypeName(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    const std::string_view name = demangled ? demangled.get() : type.name();
    // The search runs backwards from the first '<', so scopes inside template arguments do not
    // count: "a::B<c::D>" gives "B<c::D>". Without a '<' it runs from the end of the name.
    const auto scope = name.rfind("::", name.find('<'));
    return std::string(scope == name.npos ? name : name.substr(scope + 2));
}

} // namespace Strings
