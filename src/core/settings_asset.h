#pragma once

#include "core/singleton.h"
#include "engine/assets/asset.h"
#include "engine/assets/type_registry.h"

inline namespace QuillLib {

/// The base of a module's one settings asset, which is found with `Shortcuts::Get<T>()` once it has been loaded.
/// `REGISTER_SETTINGS(SaveSettings, "save")` has `settings/save.json` loaded before any other start-up code runs.
template <class T>
class SettingsAssetSingleton : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

protected:
    void OnLoaded() override {
        if (!Singleton<T>::IsEqualsTo(this))
            Singleton<T>::InitialiseGeneric(this, false);
    }

private:
    friend T;
    friend class GameParameterListBase; // Stands between this and its `T`.
    SettingsAssetSingleton() = default;
};

namespace SettingsAssets {

bool Add(std::string_view name, const std::type_info& type);
/// Loads every registered settings asset, in the order of their names. Throws `AssetError`.
void LoadAll();

} // namespace SettingsAssets

} // namespace QuillLib

#define REGISTER_SETTINGS(Type, name)                                                                                  \
    REGISTER_ASSET(Type);                                                                                              \
    REGISTRATION = SettingsAssets::Add(name, typeid(Type))
