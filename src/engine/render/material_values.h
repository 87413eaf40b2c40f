#pragma once

#include "engine/base/ref.h"
#include "engine/math/color.h"

#include <glm/glm.hpp>
#include <string>
#include <string_view>
#include <vector>

class Reader;
class Texture;
template <class T>
struct Codec;

/// The name of a shader's uniform, such as "_Color". Making one costs a look-up, so keep those used every frame.
class ShaderProperty {
public:
    ShaderProperty() = default;
    ShaderProperty(std::string_view name);
    ShaderProperty(const char* name) : ShaderProperty(std::string_view(name)) {}
    ShaderProperty(const std::string& name) : ShaderProperty(std::string_view(name)) {}

    int Id() const { return m_id; }
    const std::string& Name() const;

    static ShaderProperty MainColor();   ///< "_Color"
    static ShaderProperty MainTexture(); ///< "_MainTex"

    bool operator==(const ShaderProperty&) const = default;

private:
    int m_id = 0;
};

/// Named values for a shader. A draw takes each from its renderer, else its material, else `Rendering::Globals`.
///
/// "_Color", "_Flash", "_LastDamageTime", "_FreezePercent", "_Dissolve" and "_Progress" travel with each instance, so
/// models that differ only in those still share one draw.
class MaterialValues {
public:
    struct Entry {
        ShaderProperty property;
        glm::vec4 number{0};
        Ref<Texture> texture;

        bool operator==(const Entry&) const = default;
    };

    void SetFloat(ShaderProperty property, float value);
    void SetColor(ShaderProperty property, Color value);
    void SetVector(ShaderProperty property, glm::vec4 value);
    void SetTexture(ShaderProperty property, Ref<Texture> value);

    float GetFloat(ShaderProperty property, float fallback = 0) const;
    /// White when it is not set.
    Color GetColor(ShaderProperty property) const;
    Ref<Texture> GetTexture(ShaderProperty property) const;

    bool Has(ShaderProperty property) const { return Find(property) != nullptr; }
    void Remove(ShaderProperty property);

    const Entry* Find(ShaderProperty property) const;
    /// In order of property id.
    const std::vector<Entry>& Entries() const { return m_entries; }

private:
    Entry& Slot(ShaderProperty property);

    std::vector<Entry> m_entries;
};

/// Authored as `{"_Shine": 1, "_Color": "gold", "_Scroll": [0, 1], "_MainTex": {"texture": "stripes"}}`.
template <>
struct Codec<MaterialValues> {
    static void Read(MaterialValues& values, const Reader& reader);
};
