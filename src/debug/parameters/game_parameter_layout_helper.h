#pragma once

#include <string>
#include <string_view>

inline namespace QuillLib {

/// Text fields for numbers. The one being typed into keeps its text as typed, so that "1." is not tidied to "1" under
/// the typist's hands, and a text that is not yet a number leaves the value alone.
namespace GameParameterLayoutHelper {

/// Each returns the new value. The name is not shown.
float FloatField(const std::string& name, float value, float width);
int IntField(const std::string& name, int value, float width);

/// The number that a text most likely means: all of it, or else its leading digits, or else 0.
float ForceParse(std::string_view text);

} // namespace GameParameterLayoutHelper
} // namespace QuillLib
