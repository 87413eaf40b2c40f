#pragma once

#include "remote_config/sdk_configuration/serialization/serialization_extensions.h"

namespace Dasko::Sdk::Configuration {

/// The JSON forms of asset references, colours, vectors and rectangles. An object sets only the components it names.
class CustomConverters {
public:
    static const JsonConverterList& All();
    static std::vector<std::type_index> SupportedTypes();
};

} // namespace Dasko::Sdk::Configuration
