/*
 * Matches the members of a JSON object with the fields a record has listed and runs each field's
 * stored reader, or runs the writers to build such an object. Members that match no field are
 * ignored.
 */
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Configuration {

const ConfigFields::Field* ConfigFields::Find(std::string_view name) const {
    // The exact pass goes first, so that of two fields differing only in case each gets its own
    // value.
    auto found = std::ranges::find(m_fields, name, &Field::Name);
    if (found == m_fields.end())
        found = std::ranges::find_if(m_fields,
                                     [name](const Field& f) { return Strings::EqualsIgnoringCase(f.Name, name); });
    return found == m_fields.end() ? nullptr : &*found;
}

void ConfigFields::Read(const JsonMap& document) const {
    for (const auto& [name, value] : document) {
        try {
            if (const Field* field = Find(name))
                field->Read(value);
        } catch (const JsonException&) {
            // One bad value must not cost the record its other members; this one keeps what it had.
            continue;
        }
    }
}

JsonMap ConfigFields::Write() const {
    JsonMap document;
    for (const Field& field : m_fields)
        document.Set(field.Name, field.Write());
    return document;
}

} // namespace Dasko::Sdk::Configuration
