/*
 * Declares the icon set as a settings singleton, which the log menu fetches through the shortcuts
 * each time it needs an icon.
 */
#pragma once

#include "core/settings_asset.h"
#include "core/shortcuts.h"

class Texture;

inline namespace QuillLib {

/// The console's icons.
class IngameLogResources : public SettingsAssetSingleton<IngameLogResources> {
public:
    Ref<Texture> InfoIcon;
    Ref<Texture> WarningIcon;
    Ref<Texture> ErrorIcon;

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
