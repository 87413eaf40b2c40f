#pragma once

#include "core/settings_asset.h"

inline namespace QuillLib {

/// How often ads may come.
// TODO: the other fields and the asset's file; nothing loads this yet.
class AdSettings : public SettingsAssetSingleton<AdSettings> {
public:
    float m_delayBetweenInterstitialAds = 30; ///< Seconds.
    int RVCoolDownSeconds = 0;
};

} // namespace QuillLib
