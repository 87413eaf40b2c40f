/*
 * Builds the row of weapon cards when the screen is enabled and destroys it when the screen is
 * disabled. InitializeCarousel sorts the merchant's weapons, creates their cards and starts
 * MoveToWeapon, which turns the swipe control to one card and later makes the cards opaque. The
 * merchant's suggestion is read here on opening and cleared on closing.
 */
#include "screens/weapons/weapon_upgrade_carousel.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/merchant_indicator_handler.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "screens/weapons/swipe.h"
#include "screens/weapons/weapon_card.h"
#include "screens/weapons/weapon_display.h"
#include "screens/weapons/weapon_upgrade_controller.h"

// The buttons below have to hear which card it begins with.
REGISTER_COMPONENT(WeaponUpgradeCarousel, 5);

namespace {

constexpr int kFramesForLayout = 7;

} // namespace

void WeaponUpgradeCarousel::Describe(Fields& fields) {
    fields.Required("m_weaponCardGreen", m_weaponCardGreen);
    fields.Required("m_weaponCardBlue", m_weaponCardBlue);
    fields.Required("m_weaponCardPurple", m_weaponCardPurple);
    fields.Required("m_weaponCardYellow", m_weaponCardYellow);
    fields.Required("m_swipeController", m_swipeController);
    fields.Required("m_cardParent", m_cardParent);
}

void WeaponUpgradeCarousel::OnCreate() {
    WeaponCard::SetRVGateProbability();
}

// The handler may already be gone by now, hence the check, whereas InitializeCarousel cannot do
// without it.
void WeaponUpgradeCarousel::OnDisable() {
    ClearCarousel();
    if (const Ref<MerchantIndicatorHandler> merchant = Shortcuts::Get<MerchantIndicatorHandler>())
        merchant->ClearMerchantState();
}

void WeaponUpgradeCarousel::InitializeCarousel() {
    GameSaveData& save = Shortcuts::SaveData();
    std::vector<Ref<WeaponBase>> weapons = Shortcuts::Get<WeaponManager>()->MerchantWeapons();
    // Pairs compare by their first part and then their second, so cards run by ascending rarity,
    // and by weapon type within one rarity. Rarity 0 with type 5 comes before rarity 1 with type
    // 2.
    std::ranges::sort(weapons, {}, [](const Ref<WeaponBase>& weapon) {
        return std::pair(weapon->WeaponRarity, weapon->WeaponType());
    });
    for (const Ref<WeaponBase>& weapon : weapons) {
        const WeaponType type = weapon->WeaponType();
        const int level = save.AllWeaponData[type].Level;
        Instantiate(GetWeaponCardBasedOnRarity(weapon->WeaponRarity), m_cardParent)
            ->InitializeCard(*weapon, WeaponDisplay::FireRate(type, level), WeaponDisplay::Damage(type, level), type,
                             level);
        // Counts up from whatever is there, so ClearCarousel has to run between two deals.
        ++totalWeaponCards;
    }

    // A copy, which stays as it was when the upgrade button clears the handler's state on showing
    // the suggested card.
    const ActiveMerchentStateData suggestion = Shortcuts::Get<MerchantIndicatorHandler>()->ActiveMerchentSuggestionData;
    const bool suggested = suggestion.GetActiveState() != MerchentState::NONE;
    StartRoutine(MoveToWeapon(suggested ? suggestion.GetWeapon() : save.CurrentWeapon));
}

void WeaponUpgradeCarousel::ClearCarousel() {
    for (const Ref<Object>& card : m_cardParent->Children())
        card->Destroy();
    totalWeaponCards = 0;
}

// Looks for the weapon asked for, then for the last equipped unlocked one, and failing both takes
// the first card. That last step needs at least one card under m_cardParent.
Routine WeaponUpgradeCarousel::MoveToWeapon(WeaponType weapon) {
    Ref<WeaponCard> target = FindCard(weapon);
    if (!target) {
        // A premium weapon on trial has no card, and merely opening the screen must not take it away.
        target = FindCard(Shortcuts::SaveData().LastEquippedUnlockedWeapon);
        if (target)
            target->FocusWithoutEquipping();
    }
    // At once, so that the buttons below come in with its offer.
    m_swipeController->SwapToChildIndex(target ? target->Owner() : *m_cardParent->Child(0));

    // Full alpha waits for seven frame ends, by which time the swipe control has been sent to its
    // card.
    for (int frame = 0; frame < kFramesForLayout; ++frame)
        co_await EndOfFrame();

    // While the short tutorial waits for its upgrade, the other cards are not made opaque, which
    // leaves the newcomer one card to look at.
    const bool onlyTarget = WeaponUpgradeController::IsRevampedLightOnBoardingInitiated();
    for (const Ref<WeaponCard>& card : m_cardParent->GetComponentsInChildren<WeaponCard>()) {
        if (!onlyTarget || card == target)
            card->SetAlpha(1);
    }
}

Ref<WeaponCard> WeaponUpgradeCarousel::GetWeaponCardBasedOnRarity(EWeaponRarity rarity) const {
    switch (rarity) {
    case EWeaponRarity::COMMON:
        return m_weaponCardGreen;
    case EWeaponRarity::EPIC:
        return m_weaponCardPurple;
    case EWeaponRarity::LEGENDARY:
        return m_weaponCardYellow;
    // Takes in each rarity not named above, so a newly added one gets the blue card until it has
    // its own case.
    default:
        return m_weaponCardBlue;
    }
}

// Gives null when no card has this type, and MoveToWeapon relies on that to fall back.
Ref<WeaponCard> WeaponUpgradeCarousel::FindCard(WeaponType weapon) const {
    for (const Ref<WeaponCard>& card : m_cardParent->GetComponentsInChildren<WeaponCard>()) {
        if (card->Type() == weapon)
            return card;
    }
    return nullptr;
}
