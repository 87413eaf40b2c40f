#pragma once

#include "engine/render/shader.h"

inline namespace QuillLib {
namespace ShaderPropertyRetriever {

struct ShaderPropertiesNameId {
    std::vector<std::string> Names;
    std::vector<int> Ids; ///< One for each name.
};

/// The shader's properties of one type, in the shader's order.
inline ShaderPropertiesNameId GetCompatibleProperties(const Shader& shader, Shader::PropertyType propertyType) {
    ShaderPropertiesNameId found;
    for (const Shader::Property& property : shader.Properties()) {
        if (property.type == propertyType) {
            found.Names.push_back(property.name.Name());
            found.Ids.push_back(property.name.Id());
        }
    }
    return found;
}

} // namespace ShaderPropertyRetriever
} // namespace QuillLib
