/*
 * Collects the names and types of settings assets as they register, and loads them in one pass.
 */
#include "core/settings_asset.h"

#include <map>

namespace {

// Built on the first call, so registrations made during static initialisation find it ready.
std::map<std::string_view, const std::type_info*>& Registered() {
    static std::map<std::string_view, const std::type_info*> types;
    return types;
}

} // namespace

bool SettingsAssets::Add(std::string_view name, const std::type_info& type) {
    return Registered().emplace(name, &type).second;
}

void SettingsAssets::LoadAll() {
    for (const auto& [name, type] : Registered())
        Assets::LoadAsset("settings", name, *type);
}
