#pragma once

#include "services/ads/rewarded_ad_button.h"

class WeaponCard;

inline namespace QuillLib {
class TranslateTMP;
class UIAnimationPlayer;
} // namespace QuillLib

/// The merchant's video button: a trial of the focused weapon while that is locked, and free levels once it is not.
class WeaponTryButton : public RewardedAdButton {
public:
    enum class WeaponRewardType {
        FreeTemporaryUnlock,
        FreeTemporaryUnlockXLevels,
        FreeNextUpgrade,
        FreeNextMultipleUpgrades
    };

    void SetButton(WeaponCard& card);
    void OnUpgrade(WeaponCard& card) { SetButton(card); }
    void ClaimAdReward();
    void ToggleButtonTextAnimation(bool playing);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OfferUpgrade();
    void OfferTrial();
    void SetOffer(WeaponRewardType rewardType, std::string adName);
    void StartTrial(int games);

    Ref<TranslateTMP> m_ButtonTitle;
    Ref<UIAnimationPlayer> m_titleAnimation;

    WeaponRewardType m_weaponRewardType = WeaponRewardType::FreeTemporaryUnlock;
    Ref<WeaponCard> m_focusedWeaponCard;
};
