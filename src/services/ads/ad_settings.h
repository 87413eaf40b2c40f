#pragma once

#include "core/settings_asset.h"

inline namespace QuillLib {

/// How often ads may come. The game rewrites the three delays as it runs; each counts from the next reset of its timer.
class AdSettings : public SettingsAssetSingleton<AdSettings> {
public:
    bool m_loadBannerOnStartup = true;
    float m_delayBetweenInterstitialAds = 30; ///< Real seconds.
    int RVCoolDownSeconds = 0;                ///< Added to that delay after a rewarded ad.
    float DelayBetweenOdeeoISAds = 0;         ///< Real seconds between audio ads.

private:
    void Describe(Fields& fields) override;
};

/// The ads watched on this save.
struct AdSaveData : Described {
    int RewardedAdWatched = 0; ///< Only those that paid out.
    int InterstitialAdWatched = 0;

    static std::shared_ptr<AdSaveData> Load();
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
