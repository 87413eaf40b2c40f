#include "remote_config/startup/manifest.h"

#include "engine/assets/asset.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk {
namespace {

constexpr std::string_view kManifestResource = "resources/dasko_data.json";

const JsonMap& Entries() {
    static const JsonMap kEntries = [] {
        JsonMap entries;
        if (Assets::Locate(kManifestResource))
            Log::Guard(kManifestResource,
                       [&] { entries = JsonToken::Parse(Assets::ReadText(kManifestResource)).Members(); });
        return entries;
    }();
    return kEntries;
}

} // namespace

void DaskoTolvaManifestConfiguration::Load() {
    Entries();
}

std::optional<std::string> DaskoTolvaManifestConfiguration::TryGetString(std::initializer_list<std::string_view> path) {
    const JsonToken* entry = Entries().Find(Strings::Join(std::vector<std::string>(path.begin(), path.end()), "."));
    return entry && entry->IsString() ? entry->ToOptionalText() : std::nullopt;
}

} // namespace Dasko::Sdk
