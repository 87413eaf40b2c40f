#pragma once

#include "core/fwd.h"
#include "core/parameters/game_parameter.h"

inline namespace QuillLib {

struct NamedGameParameter {
    std::string_view Name;
    IGameParameter* Parameter = nullptr; ///< Lives as long as the list.
};

struct GameParameterCategory {
    std::string_view Name;
    std::vector<NamedGameParameter> Parameters;
};

namespace GameParameterHelper {

/// Both keep the order of declaration.
std::vector<NamedGameParameter> GetAllGameParameter(GameParameterList& parameterList);
std::vector<GameParameterCategory> GetAllGameParameterOrderedWithCategory(GameParameterList& parameterList);

/// The value type of the parameter of that name; null when there is none. Needs no list.
const std::type_info* FindParameterType(std::string_view name);

/// Empty for a parameter of another list than the game's.
std::string_view NameOf(const IGameParameter& parameter);

/// Compares element by element. What is not an array counts as absent.
bool AreArrayEquals(const GameParameterValue& value, const GameParameterValue& other);
/// Without `checkArray`, an array equals only its own copies.
bool AreParameterValuesEquals(const GameParameterValue& value, const GameParameterValue& other, bool checkArray);

} // namespace GameParameterHelper

} // namespace QuillLib
