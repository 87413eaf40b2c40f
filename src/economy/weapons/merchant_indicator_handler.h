#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

#include <optional>

class RectTransform;

enum class MerchentState { NONE, TRIAL_OFFER, UPGRADE_OFFER, BUY_OFFER };

/// What the weapon merchant is pushing.
struct ActiveMerchentStateData {
    MerchentState ActiveState = MerchentState::NONE;
    WeaponType Weapon = WeaponType::RIFLE;

    MerchentState GetActiveState() const { return ActiveState; }
    WeaponType GetWeapon() const { return Weapon; }
};

/// Chooses the weapon merchant's one offer for this stay in the lobby, keeps it until a screen uses it up, and
/// meanwhile shows an arrow that leads to him.
class MerchantIndicatorHandler : public Component {
public:
    struct Choice {
        Ref<Object> arrowTemplate;
        ActiveMerchentStateData suggestion;
    };

    ActiveMerchentStateData ActiveMerchentSuggestionData;

    void ToggleMerchantIndicator(bool toggleValue, const Ref<Object>& merchantIndicatorTransform);
    /// Without a point to aim at there is a suggestion, but no arrow.
    void TryReplaceOldIndicatorWithNew(const Ref<Object>& merchantIndicatorTransform);
    void ClearMerchantState();

    /// A trial comes before an upgrade deal, and that before the advice to buy, which is given once in a save.
    Choice GetActiveMerchentData() const;
    static std::optional<WeaponType> IsTrialDealWeaponAvailable();
    static std::optional<WeaponType> IsUpgradeDealWeaponAvailable();
    static std::optional<WeaponType> IsBuySuggestionWeaponAvailable();
    static std::optional<WeaponType> GetTrialWeapon();
    static std::optional<WeaponType> GetCheapestWeaponPlayerCanUnlock();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<Object> _merchantIndicatorTryIcon;
    Ref<Object> _merchantIndicatorUpgradeIcon;
    Ref<Object> _merchantIndicatorUnlockIcon;

    Ref<Object> spawnedArrow;
    Ref<RectTransform> parentRect;
};
