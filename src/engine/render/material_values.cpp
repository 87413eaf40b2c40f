/*
 * Gives shader uniform names small integer ids and keeps values under them in a list sorted by id.
 * A name gets its id in a table shared by the whole program the first time a property is made from
 * it. The setters go through Slot, which finds or inserts an entry, while the getters go through
 * Find, which never adds one. A number and a texture share one entry, so setting one leaves the
 * other as it was. The codec picks a setter by the kind of each authored value.
 */
#include "engine/render/material_values.h"

#include "engine/assets/fields.h"
#include "engine/render/texture.h"

#include <algorithm>
#include <deque>
#include <map>

namespace {

// An id is the index of its name in `byId`. Id 0 is taken from the start, so a default-made
// property has an entry too. A deque does not move its elements when it grows at the end, which
// keeps references from Name() valid as names are added.
struct PropertyNames {
    std::deque<std::string> byId{""};
    std::map<std::string, int, std::less<>> ids{{"", 0}};
};

// Built on first use, so properties that are themselves static objects can be made before main in
// any order.
PropertyNames& Names() {
    static PropertyNames names;
    return names;
}

} // namespace

ShaderProperty::ShaderProperty(std::string_view name) {
    PropertyNames& names = Names();
    auto found = names.ids.find(name);
    if (found == names.ids.end()) {
        // The new id is the count before the name is appended, so both containers must grow
        // together: with three names held, the next gets id 3.
        found = names.ids.emplace(name, static_cast<int>(names.byId.size())).first;
        names.byId.emplace_back(name);
    }
    m_id = found->second;
}

const std::string& ShaderProperty::Name() const {
    return Names().byId[m_id];
}

ShaderProperty ShaderProperty::MainColor() {
    static const ShaderProperty property("_Color");
    return property;
}

ShaderProperty ShaderProperty::MainTexture() {
    static const ShaderProperty property("_MainTex");
    return property;
}

void MaterialValues::SetFloat(ShaderProperty property, float value) {
    SetVector(property, {value, 0, 0, 0});
}

void MaterialValues::SetColor(ShaderProperty property, Color value) {
    SetVector(property, value.ToVec4());
}

void MaterialValues::SetVector(ShaderProperty property, glm::vec4 value) {
    Slot(property).number = value;
}

void MaterialValues::SetTexture(ShaderProperty property, Ref<Texture> value) {
    Slot(property).texture = value;
}

float MaterialValues::GetFloat(ShaderProperty property, float fallback) const {
    const Entry* entry = Find(property);
    // The fallback stands in for a missing entry. An entry that was made by SetTexture exists and
    // reads as 0.
    return entry ? entry->number.x : fallback;
}

Color MaterialValues::GetColor(ShaderProperty property) const {
    const Entry* entry = Find(property);
    return entry ? Color{entry->number.r, entry->number.g, entry->number.b, entry->number.a} : Color::White();
}

Ref<Texture> MaterialValues::GetTexture(ShaderProperty property) const {
    const Entry* entry = Find(property);
    return entry ? entry->texture : nullptr;
}

void MaterialValues::Remove(ShaderProperty property) {
    // Erasing keeps the rest in order, which the binary search in Slot depends on.
    std::erase_if(m_entries, [property](const Entry& entry) { return entry.property == property; });
}

const MaterialValues::Entry* MaterialValues::Find(ShaderProperty property) const {
    const auto found = std::ranges::find(m_entries, property, &Entry::property);
    return found == m_entries.end() ? nullptr : &*found;
}

MaterialValues::Entry& MaterialValues::Slot(ShaderProperty property) {
    // Inserting at the lower bound keeps the list sorted: id 4 goes between 2 and 5. The returned
    // reference lasts until the next insertion or removal.
    const auto place =
        std::ranges::lower_bound(m_entries, property.Id(), {}, [](const Entry& entry) { return entry.property.Id(); });
    if (place != m_entries.end() && place->property == property)
        return *place;
    return *m_entries.insert(place, {property, glm::vec4(0), nullptr});
}

void Codec<MaterialValues>::Read(MaterialValues& values, const Reader& reader) {
    for (const std::string_view name : reader.Keys()) {
        const Reader value = reader.Member(name);
        if (value.IsNumber()) {
            values.SetFloat(name, value.As<float>());
        } else if (value.IsString()) {
            values.SetColor(name, value.As<Color>());
        } else if (value.IsObject()) {
            values.SetTexture(name, value.Member("texture").As<Ref<Texture>>());
        } else {
            // Short arrays are filled up with zeros, so [0, 1] becomes (0, 1, 0, 0). The size is
            // checked first because the loop writes by index into four components.
            glm::vec4 vector(0);
            if (value.Size() > 4)
                value.Fail("a vector has at most four numbers");
            for (std::size_t i = 0; i < value.Size(); ++i)
                vector[static_cast<int>(i)] = value.At(i).As<float>();
            values.SetVector(name, vector);
        }
    }
}
