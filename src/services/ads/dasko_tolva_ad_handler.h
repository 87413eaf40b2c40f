#pragma once

#include "services/ads/ad_manager.h"

/// The ad manager's handler: it passes requests to the publisher's SDK and the SDK's events back, and holds the game
/// and its sound while a full-screen ad is up.
class DaskoTolvaAdHandler : public Component, public IAdHandler {
public:
    static bool IsAdPlaying() { return s_isAdPlaying; }

    void InitHandler(const AdManager::AdEvents& events) override;
    void LoadBanner() override;
    void ShowBanner() override;
    void HideBanner() override;
    void DestroyBanner() override;
    void ShowInterstitial() override;
    void StartInterstitialSequence() override;
    bool IsInterstitialAvailable() const override;
    void ShowRewardedAd() override;
    int GetRVData() const override;

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

    void OnInitialized();
    void BindBanner();
    void BindInterstitial();
    void BindRewarded();
    void ForwardRewardedAvailability(bool available);
    void SetAdPlaying(bool playing);

    static inline bool s_isAdPlaying = false;

    AdManager::AdEvents m_adEvents;
    /// Owns the listeners on the SDK's events, which all end with it. Null until the SDK has started.
    std::unique_ptr<Referable> m_binding;
    bool m_lastKnownRVAvailability = false;
};
