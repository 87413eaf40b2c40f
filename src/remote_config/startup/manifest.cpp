/*
 * Reads the JSON manifest into a map at first use and answers lookups from it. The constructor of
 * an engine system does the reading, so Load only brings that system into being, and a lookup made
 * without Load does the same.
 */
#include "remote_config/startup/manifest.h"

#include "engine/assets/asset.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk {
namespace {

constexpr std::string_view kManifestResource = "resources/dasko_data.json";

struct Manifest final : EngineSystem {
    JsonMap entries;

    Manifest() {
        // A file that is absent leaves the map empty without a log entry.
        if (Assets::Locate(kManifestResource))
            Log::Guard(kManifestResource,
                       [this] { entries = JsonToken::Parse(Assets::ReadText(kManifestResource)).Members(); });
    }
};

const JsonMap& Entries() {
    return Engine::System<Manifest>().entries;
}

const JsonToken* Find(std::initializer_list<std::string_view> path) {
    // The path becomes one flat key; nested objects are not walked.
    return Entries().Find(Strings::Join(std::vector<std::string>(path.begin(), path.end()), "."));
}

} // namespace

void DaskoTolvaManifestConfiguration::Load() {
    Entries();
}

std::optional<std::string> DaskoTolvaManifestConfiguration::TryGetString(std::initializer_list<std::string_view> path) {
    const JsonToken* entry = Find(path);
    // An entry that is not a text, such as a bare true, gives no value here.
    return entry && entry->IsString() ? entry->ToOptionalText() : std::nullopt;
}

bool DaskoTolvaManifestConfiguration::IsOn(std::initializer_list<std::string_view> path) {
    const JsonToken* entry = Find(path);
    // Both true and "TRUE" count as on; a missing entry or the text "1" does not.
    return entry && (*entry == JsonToken(true) || Strings::EqualsIgnoringCase(TryGetString(path).value_or(""), "true"));
}

} // namespace Dasko::Sdk
