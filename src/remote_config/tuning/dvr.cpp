/*
 * Serves typed remote variables from the store, using a JSON catalogue for their defaults and to
 * check that a key is asked for as the right kind.
 */
#include "remote_config/tuning/dvr.h"

#include "engine/assets/asset.h"
#include "remote_config/polytrial/vireo_config.h"

namespace {

using Dasko::Sdk::JsonToken;
using Store = DaskoGames::Vireo::Config;

const JsonToken& DefaultOf(std::string_view key, bool isBool) {
    const JsonToken* value = DVR::Catalogue().Find(key);
    if (!value || (value->Kind() == Dasko::Sdk::JsonKind::Boolean) != isBool)
        throw std::out_of_range("There is no remote variable " + std::string(key) + " of that kind");
    return *value;
}

} // namespace

const Dasko::Sdk::JsonMap& DVR::Catalogue() {
    // Parsed on the first call and kept from then on. It is a copy, because the parsed token is a
    // temporary.
    static const auto kCatalogue = JsonToken::Parse(Assets::ReadText("resources/remote_variables.json")).Members();
    return kCatalogue;
}

DVR::Variable<std::string> DVR::Text(std::string_view key) {
    const JsonToken& value = DefaultOf(key, false);
    // A default that is not a string is stored as its JSON text, so the number 5 becomes "5".
    return Store::DvrDatabase.Strings.GetOrCreate(key, value.IsString() ? value.ToText() : value.Dump());
}

DVR::Variable<bool> DVR::Bool(std::string_view key) {
    return Store::DvrDatabase.Booleans.GetOrCreate(key, DefaultOf(key, true).ToBool());
}
