#include "remote_config/sdk_configuration/serialization/base64_json_converter.h"

#include <openssl/evp.h>

namespace Dasko::Sdk::Configuration {

std::string ToBase64(std::string_view bytes) {
    // Four digits for every three bytes begun. The library ends them with a zero, for which a string has room.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    return text;
}

} // namespace Dasko::Sdk::Configuration
