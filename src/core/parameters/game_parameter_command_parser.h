#pragma once

#include "core/parameters/game_parameter.h"

inline namespace QuillLib {

enum class EParameterApplyMode { AS_AB_TEST, AS_OVERRIDE };

/// What came of parsing parameter texts. The caller applies the successes.
struct GameParameterParseResult {
    struct ParseSuccess {
        std::string ParameterName;
        IGameParameter* Parameter = nullptr;
        GameParameterValue NewValue;
    };
    struct ParseError {
        std::string ParameterName;
        std::string ErrorMessage;
    };

    std::vector<ParseSuccess> ParseSuccesses;
    std::vector<ParseError> ParseErrors;
};

/// Turns texts into parameter values. A command is assignments such as `PlayerScale=1.5; DailyMissionCooldown=[5;60]`,
/// whose names may be in any letter case.
namespace GameParameterCommandParser {

GameParameterParseResult ParseCommand(std::string_view command);
/// Adds one success or one error to `parseResult`.
void ParseParameter(std::string_view parameterName, std::string_view parameterValue, IGameParameter& parameter,
                    GameParameterParseResult& parseResult);
/// Applies what parses and logs the rest. False only when applying threw.
bool ApplyParametersFromCommand(std::string_view command, EParameterApplyMode applyMode);
bool IsGameParameterSupported(const std::type_info& type);

} // namespace GameParameterCommandParser

} // namespace QuillLib
