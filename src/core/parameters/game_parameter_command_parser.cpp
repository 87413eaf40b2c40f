/*
 * Reads a text such as "Speed=5; Title=abc" and applies it to the game's parameters. ParseCommand
 * splits the text into names and values and finds each parameter by name, and ParseParameter
 * chooses a parser by the type of the parameter's current value. One bad assignment does not stop
 * the rest: successes and errors are collected in a single result. ApplyParametersFromCommand then
 * sets the parsed values, as saved overrides or as A/B test values, and logs the errors.
 */
#include "core/parameters/game_parameter_command_parser.h"

#include "core/parameters/game_parameter_helper.h"
#include "core/parameters/parameter_types.h"
#include "core/shortcuts.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

#include <map>
#include <typeindex>

namespace {

constexpr std::string_view kBlanks = " \t\n\v\f\r";
constexpr std::string_view kWordEnds = "; \t\n\v\f\r";

std::optional<Color> ParseColor(std::string_view text) {
    if (!text.starts_with('#'))
        return Color::Parse(text);
    // Four short digits are doubled into the long form: "#F80A" becomes "#FF8800AA".
    if (text.size() == 5)
        return Color::FromHex(fmt::format("#{0}{0}{1}{1}{2}{2}{3}{3}", text[1], text[2], text[3], text[4]));
    return Color::FromHex(text);
}

template <class Number>
Number ParseNumber(std::string_view text) {
    std::optional<Number> number;
    if constexpr (std::is_same_v<Number, int>)
        number = Strings::ParseInt(text);
    else
        number = Strings::ParseFloat(text);
    // Becomes an exception, so that ParseParameter can list it with the other failures.
    if (!number)
        throw std::invalid_argument("Not a number");
    return *number;
}

/// Whether an array may begin or end with it. What an item can have there is no bracket: "5;60" would lose its 5.
bool IsBracket(char end) {
    constexpr std::string_view kItemEnds = "+-.#";
    // std::isalnum is undefined for negative values, which a plain char may have. Bytes from 0x80
    // up belong to longer UTF-8 characters and are no brackets either.
    const auto code = static_cast<unsigned char>(end);
    return code < 0x80 && std::isalnum(code) == 0 && kItemEnds.find(end) == kItemEnds.npos;
}

/// Throws for text that is no `T`.
template <class T>
T Parse(std::string_view text) {
    T value{};
    if constexpr (std::is_same_v<T, float>) {
        // A decimal comma is accepted as well: "1,5" is read as 1.5.
        value = ParseNumber<float>(Strings::Replace(text, ",", "."));
    } else if constexpr (std::is_same_v<T, int>) {
        value = ParseNumber<int>(text);
    } else if constexpr (std::is_same_v<T, bool>) {
        value = Strings::EqualsIgnoringCase(Strings::Trim(text), "true");
        if (!value && !Strings::EqualsIgnoringCase(Strings::Trim(text), "false"))
            throw std::invalid_argument("Neither true nor false");
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = text;
    } else if constexpr (std::is_same_v<T, Color>) {
        const std::optional<Color> color = ParseColor(text);
        if (!color)
            throw std::invalid_argument(fmt::format("Color format {} supported", text));
        value = *color;
    } else if constexpr (detail::kIsParameterArray<T>) {
        // The length is tested first, since front() and back() need a character and the substring
        // below takes off two. "[1;2]" leaves "1;2", which makes two items.
        if (text.size() < 2 || !IsBracket(text.front()) || !IsBracket(text.back()))
            throw std::invalid_argument("An array needs its brackets");
        for (const std::string& item : Strings::Split(text.substr(1, text.size() - 2), ';'))
            value.push_back(Parse<typename T::value_type>(item));
    } else {
        // A vector's components are separated by commas, so their decimals need a point. With too
        // few components at() throws; extra ones are ignored, so "1,2,3" read as a vector of two
        // gives 1 and 2.
        const std::vector<std::string> items = Strings::Split(text, ',');
        for (int axis = 0; axis < T::length(); ++axis)
            value[axis] = ParseNumber<typename T::value_type>(items.at(axis));
    }
    return value;
}

// The name is kept for error messages.
struct Parser {
    std::string typeName;
    GameParameterValue (*parse)(std::string_view text);
};

// Finds the parser for a type, or null if there is none. The map is built on the first call and
// not changed afterwards, so the returned pointers stay valid.
const Parser* FindParser(const std::type_info& type) {
    static const auto s_parserMethods = [] {
        std::map<std::type_index, Parser> parsers;
        ForEachParameterType([&]<class T>(std::type_identity<T>, const std::string& name) {
            // The inner lambda captures nothing, which is what lets it convert to the plain
            // function pointer in Parser.
            parsers[typeid(T)] = {name, [](std::string_view text) { return GameParameterValue(Parse<T>(text)); }};
        });
        return parsers;
    }();
    const auto found = s_parserMethods.find(type);
    return found == s_parserMethods.end() ? nullptr : &found->second;
}

std::string_view SkipAny(std::string_view text, std::string_view characters) {
    // When all characters are skipped, the search gives npos, and substr would throw for it. The
    // minimum turns that into an empty view at the end of the text.
    return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}

/// A value in brackets or quotes with a ";" inside runs to the last closing one on its line. Any other is one word.
std::string_view LeadingValue(std::string_view text) {
    // Since the last closing bracket on the line counts, a second array in the same command
    // belongs on a new line.
    if (text.starts_with('[') || text.starts_with('"')) {
        const std::string_view line = text.substr(0, text.find('\n'));
        const std::size_t close = line.rfind(text.front() == '[' ? ']' : '"');
        // The search starts at 2 and the check below asks for a gap, so there is at least one
        // character on each side of the ";". "[1;2]" is taken whole, while "[1;]" is read as a
        // word and ends at "[1".
        const std::size_t separator = line.find(';', 2);
        if (close != line.npos && separator != line.npos && separator + 2 <= close)
            return line.substr(0, close + 1);
    }
    return text.substr(0, text.find_first_of(kWordEnds));
}

// Both views point into the command's text and must not outlive it.
struct Assignment {
    std::string_view name;
    std::string_view value;
};

/// Scanned by hand: a regular expression would recurse once for each character of a text that comes from outside.
std::vector<Assignment> SplitAssignments(std::string_view text) {
    std::vector<Assignment> assignments;
    while (!(text = SkipAny(text, kWordEnds)).empty()) {
        // Separators have just been skipped, so a word has at least one character and each round
        // moves forward.
        const std::size_t wordSize = std::min(text.find_first_of(kWordEnds), text.size());
        std::size_t consumed = wordSize;
        // The name is the longest start of the word that "=" and a value follow.
        for (std::size_t nameSize = wordSize; nameSize > 0; --nameSize) {
            // Blanks may surround the "=", but a ";" may not. As long names are tried first,
            // "a=b=c" gives the name "a=b" and the value "c".
            const std::string_view rest = SkipAny(text.substr(nameSize), kBlanks);
            const std::string_view value = rest.starts_with('=') ? LeadingValue(SkipAny(rest.substr(1), kBlanks)) : "";
            if (!value.empty()) {
                assignments.push_back({text.substr(0, nameSize), value});
                // The value is a view into the same text, so the pointer difference is its offset,
                // with the name, blanks and "=" before it included.
                consumed = static_cast<std::size_t>(value.data() - text.data()) + value.size();
                break;
            }
        }
        // A word that is no assignment is passed over without an error.
        text.remove_prefix(consumed);
    }
    return assignments;
}

} // namespace

GameParameterParseResult GameParameterCommandParser::ParseCommand(std::string_view command) {
    const auto parameters = GameParameterHelper::GetAllGameParameter(QuillLibShortcuts::GameParameters());
    GameParameterParseResult result;
    for (const Assignment& assignment : SplitAssignments(command)) {
        const auto found = std::ranges::find_if(parameters, [&](const NamedGameParameter& parameter) {
            return Strings::EqualsIgnoringCase(parameter.Name, assignment.name);
        });
        // The parameter's own spelling of the name is passed on, not the one typed, so an override
        // is saved under the registered name.
        if (found != parameters.end())
            ParseParameter(found->Name, assignment.value, *found->Parameter, result);
        else
            result.ParseErrors.push_back({std::string(assignment.name), "Parameter not found"});
    }
    return result;
}

void GameParameterCommandParser::ParseParameter(std::string_view parameterName, std::string_view parameterValue,
                                                IGameParameter& parameter, GameParameterParseResult& parseResult) {
    const std::string name(parameterName);
    const std::type_info& type = parameter.GetValue().Type();
    const Parser* parser = FindParser(type);
    if (!parser) {
        parseResult.ParseErrors.push_back(
            {name, fmt::format("Type {} is not a supported type", Strings::TypeName(type))});
        return;
    }
    // Parsing happens before the entry is added, so a failure leaves no half-made success behind.
    // The exception's own text is dropped in favour of one with the type and value.
    try {
        parseResult.ParseSuccesses.push_back({name, &parameter, parser->parse(parameterValue)});
    } catch (const std::exception&) {
        parseResult.ParseErrors.push_back(
            {name, fmt::format("Failed to parse parameter type {} with value {}", parser->typeName, parameterValue)});
    }
}

bool GameParameterCommandParser::ApplyParametersFromCommand(std::string_view command, EParameterApplyMode applyMode) {
    return Log::Guard("GameParameterCommandParser", [&] {
        // The whole command is parsed before the first value is set, so listeners of one parameter
        // cannot affect how a later value is read.
        const GameParameterParseResult result = ParseCommand(command);
        // Values are set in the order of the command, so with "A=1; A=2" the parameter ends at 2.
        for (const auto& [name, parameter, value] : result.ParseSuccesses) {
            if (applyMode == EParameterApplyMode::AS_OVERRIDE)
                parameter->SetValue(name, value, true);
            else if (applyMode == EParameterApplyMode::AS_AB_TEST)
                parameter->SetValueFromABTest(value);
        }
        for (const auto& [name, message] : result.ParseErrors)
            Log::Error("GameParameterCommandParser encountered an error with {}: {}", name, message);
    });
}

// Asks the same table that parsing uses, so the two cannot disagree.
bool GameParameterCommandParser::IsGameParameterSupported(const std::type_info& type) {
    return FindParser(type) != nullptr;
}
