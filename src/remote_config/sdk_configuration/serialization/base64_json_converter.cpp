/*
 * Encodes bytes as Base64 text, three bytes to four digits, filling up a short last group with
 * `=`.
 */
#include "remote_config/sdk_configuration/serialization/base64_json_converter.h"

namespace Dasko::Sdk::Configuration {

std::string ToBase64(std::string_view bytes) {
    constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t start = 0; start < bytes.size(); start += 3) {
        const std::string_view group = bytes.substr(start, 3);
        uint32_t bits = 0;
        // The cast keeps bytes above 127 from turning negative. The single byte `A` (65) gives
        // 0x410000, hence digits 16 and 16: `QQ==`.
        for (size_t i = 0; i < 3; ++i)
            bits = (bits << 8) | (i < group.size() ? static_cast<uint8_t>(group[i]) : 0u);
        for (size_t i = 0; i < 4; ++i)
            text += i <= group.size() ? kDigits[(bits >> (18 - 6 * i)) & 63] : '=';
    }
    return text;
}

} // namespace Dasko::Sdk::Configuration
