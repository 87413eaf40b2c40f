#pragma once

#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "economy/weapons/merchant_indicator_handler.h"
#include "economy/weapons/weapon_manager.h"
#include "screens/screen_test.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "screens/weapons/weapon_card.h"

/// The lobby of a player who is past the weapon merchant's tutorial.
class WeaponScreenTest : public ScreenTest {
protected:
    using enum WeaponType;
    static constexpr const char* kScreen = "NewWeaponUpgrades";

    WeaponScreenTest() { Save().FirstWeaponUpgraded = true; }

    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static WeaponData& Record(WeaponType type) { return Save().AllWeaponData[type]; }
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    static TryGunPopupButton& Trial() { return *Shortcuts::Get<TryGunPopupButton>(); }
    static MerchantIndicatorHandler& Merchant() { return *Shortcuts::Get<MerchantIndicatorHandler>(); }

    static void SetWallet(float coins, float gems) {
        for (const auto& [currency, amount] :
             {std::pair(Shortcuts::MainCurrency(), coins), std::pair(Shortcuts::HardCurrency(), gems)}) {
            Shortcuts::Inventory().RemoveMoney(currency, Shortcuts::Inventory().GetMoney(currency));
            Shortcuts::Inventory().AddMoney(currency, amount);
        }
    }

    void Wait(float seconds) { RunFrames(Math::RoundToInt(seconds * 60)); }

    void Open() {
        UIViewManager::HideView(kScreen, true);
        UIViewManager::ShowView(kScreen);
        Wait(1.5f);
    }

    static std::vector<Ref<WeaponCard>> Cards() {
        return Part(kScreen, "Cards")->GetComponentsInChildren<WeaponCard>();
    }

    static std::optional<WeaponType> Focused() {
        for (const Ref<WeaponCard>& card : Cards()) {
            if (card->IsFocused())
                return card->Type();
        }
        return std::nullopt;
    }
};
