#pragma once

#include "services/ads/ad_manager.h"

/// An ad network that always has an interstitial, which stays up until the test closes it.
struct HeldInterstitials : Referable, IAdHandler {
    AdManager::AdEvents events;
    int shown = 0;

    void Close() const {
        events.OnInterstitialAdShowSucceededEvent(AdManager::PlacementType::DEFAULT);
        events.OnInterstitialAdClosed(AdManager::PlacementType::DEFAULT);
    }
    void InitHandler(const AdManager::AdEvents& given) override {
        events = given;
        events.OnInitialized(AdManager::AdType::DaskoTolva);
    }
    void ShowInterstitial() override { ++shown; }
    void StartInterstitialSequence() override { ShowInterstitial(); }
    bool IsInterstitialAvailable() const override { return true; }
    void LoadBanner() override {}
    void ShowBanner() override {}
    void HideBanner() override {}
    void DestroyBanner() override {}
    void ShowRewardedAd() override {}
    int GetRVData() const override { return 0; }
};
