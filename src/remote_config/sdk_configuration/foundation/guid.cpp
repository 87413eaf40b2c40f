#include "remote_config/sdk_configuration/foundation/guid.h"

#include <random>

#include <fmt/format.h>

namespace Dasko::Sdk {

Guid Guid::New() {
    thread_local std::random_device entropy;
    Guid guid;
    for (uint8_t& byte : guid.Bytes)
        byte = static_cast<uint8_t>(entropy());
    guid.Bytes[6] = (guid.Bytes[6] & 0x0F) | 0x40; // Version 4: random.
    guid.Bytes[8] = (guid.Bytes[8] & 0x3F) | 0x80; // The standard variant.
    return guid;
}

std::string Guid::ToString() const {
    std::string text;
    for (size_t i = 0; i < Bytes.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10)
            text += '-';
        text += fmt::format("{:02x}", Bytes[i]);
    }
    return text;
}

} // namespace Dasko::Sdk
