#include "services/ads/ad_settings.h"

#include "core/save/save_slot_data.h"
#include "engine/assets/fields.h"

inline namespace QuillLib {

REGISTER_SETTINGS(AdSettings, "ads");
REGISTER_TYPE(AdSaveData);

void AdSettings::Describe(Fields& fields) {
    fields.Optional("m_loadBannerOnStartup", m_loadBannerOnStartup);
    fields.Optional("m_delayBetweenInterstitialAds", m_delayBetweenInterstitialAds);
    fields.Optional("RVCoolDownSeconds", RVCoolDownSeconds);
    fields.Optional("DelayBetweenOdeeoISAds", DelayBetweenOdeeoISAds);
}

std::shared_ptr<AdSaveData> AdSaveData::Load() {
    return LoadModuleRecord<AdSaveData>();
}

void AdSaveData::Describe(Fields& fields) {
    fields.Optional("RewardedAdWatched", RewardedAdWatched);
    fields.Optional("InterstitialAdWatched", InterstitialAdWatched);
}

} // namespace QuillLib
