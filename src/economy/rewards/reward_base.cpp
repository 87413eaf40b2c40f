#include "economy/rewards/reward_base.h"

#include "core/shortcuts.h"
#include "economy/wheel/wheel_of_fortune_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "ui_framework/localisation/i18n.h"

void RewardBase::Describe(Fields& fields) {
    fields.Optional("rewardType", rewardType);
}

bool RewardBase::GenerateRandomValue(RewardRandomData& output) const {
    output = {};
    return false;
}

std::shared_ptr<RewardBase> RewardBase::OrStandIn(std::shared_ptr<RewardBase> reward,
                                                  const OverrideData& overrideData) {
    // `reward` must not be null, since it is asked before the choice is made.
    return reward->CanBeRewarded(overrideData) ? reward
                                               : Shortcuts::Get<WheelOfFortuneSettings>()->WeaponTokenReward.RewardBase;
}

void RewardBase::ShowIcon(Image& image, const OverrideData& overrideData) const {
    image.SetSprite(GetTexture(overrideData));
    image.SetMaterial(GetUIMaterial(overrideData));
}

std::string RewardBase::DisplayName(const OverrideData& overrideData) const {
    return I18n::GetString(GetName(overrideData, true));
}

void InstantReward::Claim(const OverrideData&, std::function<void()> onEnd) {
    // The grant comes first, so `onEnd` already finds the reward in place. Calling an empty
    // `std::function` would throw `std::bad_function_call`, hence the check.
    Grant();
    if (onEnd)
        onEnd();
}
