#pragma once

#include "engine/render/material_values.h"

/// A GLSL file under `assets/shaders/` that holds both stages; docs/rendering.md tells how to write one.
class Shader {
public:
    enum class PropertyType { Float, Vector, Texture };
    struct Property {
        ShaderProperty name;
        PropertyType type = PropertyType::Float;
        glm::vec4 fallback{0}; ///< The numbers after `// =` on its line.
    };

    /// By path without the extension, such as "lit" or "UI/Shine". Throws `AssetError` when there is none.
    static const Shader& Find(std::string_view name);

    const std::string& Name() const { return m_name; }
    /// With its includes in place.
    const std::string& Source() const { return m_source; }
    /// Its uniforms in the order of the file, without the engine's own, whose names begin with `u_`.
    const std::vector<Property>& Properties() const { return m_properties; }
    bool Declares(ShaderProperty property) const;
    /// Whether it reads the normal and colour of a face only through `flat` outputs, which lets faces share corners.
    bool HasFlatFaces() const { return m_flatFaces; }

private:
    std::string m_name;
    std::string m_source;
    std::vector<Property> m_properties;
    bool m_flatFaces = false;
};
