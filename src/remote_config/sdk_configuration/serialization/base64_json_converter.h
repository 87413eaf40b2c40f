#pragma once

#include <stdexcept>

#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Configuration {

/// With the standard alphabet and its padding.
std::string ToBase64(std::string_view bytes);

/// Writes a value of any type as one text: the Base64 form of its JSON. It cannot read one back.
template <class T>
class Base64JsonConverter final : public JsonConverterOf<T> {
public:
    JsonToken Write(const T& value) const override {
        T copy = value;
        const JsonToken json = ConfigSerializer::Write(copy);
        return json.IsNull() ? json : ToBase64(json.Dump());
    }

private:
    T Read(const JsonToken&, T) const override { throw std::logic_error("This converter does not support reading."); }
};

} // namespace Dasko::Sdk::Configuration
