#pragma once

#include "engine/assets/asset.h"

#include <map>

/// Owns what `Assets` has loaded. For the engine's own use.
class AssetStore {
public:
    static void Open(std::vector<std::filesystem::path> folders);
    static void Close();
    static AssetStore& Get();

    const std::vector<std::filesystem::path>& Folders() const { return m_folders; }
    Asset& LoadAsset(std::string_view folder, std::string_view name, const std::type_info& wanted);
    Ref<Object> LoadTemplate(std::string_view name);

private:
    std::vector<std::filesystem::path> m_folders;
    std::map<std::string, std::unique_ptr<Asset>> m_assets;
    std::map<std::string, Ref<Object>, std::less<>> m_templates;
};

namespace Assets {

/// Loads one of the files of `List("")` as what its folder holds, without activating anything. Throws when it is
/// broken.
void Check(const std::string& name);

} // namespace Assets
