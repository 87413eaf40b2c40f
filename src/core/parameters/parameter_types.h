#pragma once

#include "core/parameters/game_parameter_value.h"

inline namespace QuillLib {

/// Calls `visit(std::type_identity<T>(), name)` for each type that parameter texts and saved overrides can hold, alone
/// or as an array. The names are the type tags in saves.
template <class Visitor>
void ForEachParameterType(Visitor visit) {
    const auto withArray = [&visit]<class T>(std::type_identity<T> type, const std::string& name) {
        visit(type, name);
        visit(std::type_identity<std::vector<T>>(), name + "[]");
    };
    withArray(std::type_identity<float>(), "float");
    withArray(std::type_identity<bool>(), "bool");
    withArray(std::type_identity<int>(), "int");
    withArray(std::type_identity<std::string>(), "string");
    withArray(std::type_identity<Color>(), "Color");
    withArray(std::type_identity<Vec3>(), "Vec3");
    withArray(std::type_identity<Vec2>(), "Vec2");
    withArray(std::type_identity<glm::ivec3>(), "IntVec3");
    withArray(std::type_identity<glm::ivec2>(), "IntVec2");
}

} // namespace QuillLib
