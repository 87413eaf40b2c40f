#pragma once

#include "engine/math/color.h"

#include <string>

inline namespace QuillLib {

class IGameParameter;

/// The editor of every game parameter, by category and filtered by a search text. A row is yellow while it has a saved
/// override, and green while it holds a remote value.
namespace GameParametersListUI {

void DrawUI();
/// One row, or nothing for a type that has no editor.
void DrawParameter(const std::string& name, IGameParameter& parameter);

// Each editor draws a labelled value and returns the new one. The label may be empty.
float DrawSingle(const std::string& label, float value);
bool DrawBool(const std::string& label, bool value);
int DrawInt(const std::string& label, int value);
std::string DrawString(const std::string& label, std::string value);
Color DrawColor(const std::string& label, Color value);
Vec3 DrawVector3(const std::string& label, Vec3 value);
Vec2 DrawVector2(const std::string& label, Vec2 value);
glm::ivec3 DrawVector3Int(const std::string& label, glm::ivec3 value);
glm::ivec2 DrawVector2Int(const std::string& label, glm::ivec2 value);

} // namespace GameParametersListUI
} // namespace QuillLib
