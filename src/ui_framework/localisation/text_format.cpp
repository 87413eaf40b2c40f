/*
 * Fills the numbered placeholders of a text in one pass from left to right. FormatText cuts out
 * each placeholder, FillPlaceholder finds its argument, and for a number with a format
 * ParseNumberFormat and FormatNumber make the digits. What is filled in is not scanned again, so
 * braces inside an argument show as they are.
 */
#include "ui_framework/localisation/text_format.h"

#include "engine/base/strings.h"

#include <algorithm>
#include <stdexcept>

namespace {

constexpr int kMaxDigits = 20;

struct NumberFormat {
    int wholeDigits = 1;
    int minDecimals = 0;
    int maxDecimals = 0;
    bool thousands = false;
};

// The format must not be empty, since its first character is read; FillPlaceholder sees to that.
NumberFormat ParseNumberFormat(std::string_view format) {
    const char kind = Strings::ToUpper(format)[0];
    if (kind == 'D' || kind == 'F' || kind == 'N') {
        // D2 gives two whole digits, and N0 gives thousands without decimals. A letter alone means
        // one whole digit for D and two decimals for F and N.
        const int digits = std::clamp(Strings::ParseInt(format.substr(1)).value_or(kind == 'D' ? 1 : 2), 0, kMaxDigits);
        return kind == 'D' ? NumberFormat{digits} : NumberFormat{1, digits, digits, kind == 'N'};
    }
    const std::string_view whole = format.substr(0, format.find('.'));
    // Without a point, whole is the entire format and decimals is empty. For 0.## there is one
    // whole digit, no required decimal and room for two.
    const std::string_view decimals = format.substr(std::min(whole.size() + 1, format.size()));
    return {static_cast<int>(std::ranges::count(whole, '0')), static_cast<int>(std::ranges::count(decimals, '0')),
            static_cast<int>(decimals.size()), Strings::Contains(whole, ",")};
}

std::string FormatNumber(double number, const NumberFormat& format) {
    const std::vector<std::string> halves =
        Strings::Split(fmt::format("{:.{}f}", std::abs(number), format.maxDecimals), '.');
    std::string whole = fmt::format("{:0>{}}", halves[0], std::max(format.wholeDigits, 1));
    // Going from the right keeps the earlier positions valid: 1234567 becomes 1234,567 and then
    // 1,234,567.
    for (auto at = std::ssize(whole) - 3; format.thousands && at > 0; at -= 3)
        whole.insert(at, ",");
    std::string decimals = halves.size() > 1 ? halves[1] : "";
    // With 0.## the number 1.5 is first 1.50 and then 1.5, while 2 loses both zeros and its point.
    while (std::ssize(decimals) > format.minDecimals && decimals.back() == '0')
        decimals.pop_back();
    return (number < 0 ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

std::string FillPlaceholder(std::string_view placeholder, std::span<const TextArgument> arguments) {
    const auto colon = std::min(placeholder.find(':'), placeholder.size());
    const int index = Strings::ParseInt(placeholder.substr(0, colon)).value_or(-1);
    if (index < 0 || index >= std::ssize(arguments))
        throw std::invalid_argument(fmt::format("There is no argument for {{{}}}", placeholder));
    const TextArgument& argument = arguments[index];
    if (!argument.number || colon + 1 >= placeholder.size())
        return argument.text;
    return FormatNumber(*argument.number, ParseNumberFormat(placeholder.substr(colon + 1)));
}

} // namespace

std::string QuillLib::FormatText(std::string_view format, std::span<const TextArgument> arguments) {
    std::string result;
    for (auto brace = format.find_first_of("{}"); brace != format.npos; brace = format.find_first_of("{}")) {
        result.append(format.substr(0, brace));
        format.remove_prefix(brace);
        if (format.size() > 1 && format[1] == format[0]) {
            result += format[0];
            format.remove_prefix(2);
            continue;
        }
        // The view starts with a brace here, so 0 means a closing brace with nothing open, and
        // npos an opening one that is not closed.
        const auto close = format.find('}');
        if (close == 0 || close == format.npos)
            throw std::invalid_argument("A brace is unmatched");
        result += FillPlaceholder(format.substr(1, close - 1), arguments);
        format.remove_prefix(close + 1);
    }
    return result.append(format);
}
