/*
 * Gives single values their text form and compares two values whose type is known only at run
 * time. Components are joined by commas because the array template in the header puts semicolons
 * between items: two `glm::ivec2` read `[1,2;3,4]`.
 */
#include "core/parameters/game_parameter_value.h"

#include <fmt/format.h>

namespace detail {

std::string ParameterText(bool value) {
    return value ? "True" : "False";
}
std::string ParameterText(int value) {
    return fmt::to_string(value);
}
std::string ParameterText(float value) {
    return fmt::to_string(value);
}
std::string ParameterText(const std::string& value) {
    return value;
}
std::string ParameterText(Color value) {
    return value.ToHex();
}
std::string ParameterText(Vec2 value) {
    return fmt::format("{},{}", value.x, value.y);
}
std::string ParameterText(Vec3 value) {
    return fmt::format("{},{},{}", value.x, value.y, value.z);
}
std::string ParameterText(glm::ivec2 value) {
    return fmt::format("{},{}", value.x, value.y);
}
std::string ParameterText(glm::ivec3 value) {
    return fmt::format("{},{},{}", value.x, value.y, value.z);
}

} // namespace detail

bool GameParameterValue::operator==(const GameParameterValue& other) const {
    // Two empty values share a null pointer and match at the first test, so `m_kind` is not
    // followed when null. The type test must precede `equal`, which casts both sides to the same
    // type.
    return IsSameObject(other) || (Type() == other.Type() && m_kind->equal(m_value.get(), other.m_value.get()));
}
