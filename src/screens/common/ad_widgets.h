#pragma once

// Widgets that fit a screen to how ads are set up.

#include "ui_framework/views/ui_behaviour.h"

/// Takes the banner away from a player who holds a no-ads product, or has just been given one.
class NoAdsButton : public Component {
public:
    void OnNoAdsAcquired();

private:
    void OnStart() override;
};

/// Switches its object off when there are interstitials and levels also cost energy or lives; inverted, when not.
class DisableIfNoAdsAndPayToPlay : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    bool m_inverse = false;
    bool m_payToPlay = false;
};

/// Switches its object off when there are no interstitials to be rid of; inverted, when there are.
class DisableNoAdsObject : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    bool m_inverse = false;
};

/// Has the `TranslateTMP` beside it name what the no-ads product frees the player from.
class NoAdsEnergyLifeTextChanger : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    const std::string& Key() const;

    std::string m_noAdsKey;
    std::string m_noAdsAndEnergyKey;
    std::string m_noAdsAndHeartKey;
    std::string m_energyKey;
    std::string m_heartKey;
    bool m_enableLifeSystem = false;
    bool m_payToPlay = false;
};

/// Keeps the banner away while its view is visible.
class NoBannerInUI : public UIBehaviour {
private:
    void OnShow() override;
    void OnHidden() override;

    bool m_preventsBanner = false;
};
