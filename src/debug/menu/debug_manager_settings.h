#pragma once

#include "core/settings_asset.h"

inline namespace QuillLib {

/// Who may use the debug menu.
class DebugManagerSettings : public SettingsAssetSingleton<DebugManagerSettings> {
public:
    std::string DebugManagerPassword; ///< While it is empty, no password unlocks the menu.

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
