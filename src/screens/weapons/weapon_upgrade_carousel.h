#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class Swipe;
class WeaponCard;
enum class EWeaponRarity;

/// Deals a card for each weapon whenever the merchant's screen opens, and turns to the one that he suggests or the
/// player holds.
class WeaponUpgradeCarousel : public Component {
public:
    void InitializeCarousel();
    void ClearCarousel();
    Routine MoveToWeapon(WeaponType weapon);
    int TotalWeaponCards() const { return totalWeaponCards; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { InitializeCarousel(); }
    void OnDisable() override;

    Ref<WeaponCard> GetWeaponCardBasedOnRarity(EWeaponRarity rarity) const;
    Ref<WeaponCard> FindCard(WeaponType weapon) const;

    Ref<WeaponCard> m_weaponCardGreen;
    Ref<WeaponCard> m_weaponCardBlue;
    Ref<WeaponCard> m_weaponCardPurple;
    Ref<WeaponCard> m_weaponCardYellow;
    Ref<Swipe> m_swipeController;
    Ref<Object> m_cardParent;

    int totalWeaponCards = 0;
};
