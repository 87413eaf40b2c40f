#pragma once

#include "core/settings_asset.h"
#include "engine/canvas/sprite.h"

#include <map>

inline namespace QuillLib {

class LevelMapSlot;

/// How the levels with one tag look on the map, and on the start button.
struct LevelMapTagSettings {
    Ref<LevelMapSlot> TodoSlotTemplate;
    Ref<LevelMapSlot> CurrentSlotTemplate;
    Ref<LevelMapSlot> DoneSlotTemplate;
    Color StartButtonColor;
    Sprite StartButtonIcon;

    void Describe(Fields& fields);
};

using StringTagSettingsDictionnary = std::map<std::string, LevelMapTagSettings>;

class LevelMapSettings : public SettingsAssetSingleton<LevelMapSettings> {
public:
    int LevelCount = 4; ///< On a page.
    bool HideLevelText = false;
    StringTagSettingsDictionnary TagDictionnary;

    /// Null when there is no such level, or its tag has no entry.
    const LevelMapTagSettings* ForLevel(int levelIndex) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};

} // namespace QuillLib
