#pragma once

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "ui_framework/widgets/input_blocker.h"

/// For the screens that take and give gems.
class ShopTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static bool IsInputBlocked() { return Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }

    static void SetGems(float amount) {
        Shortcuts::Inventory().RemoveMoney(Shortcuts::HardCurrency(), Gems());
        Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), amount);
    }

    static void HoldNothing() {
        for (const std::string& id : Shortcuts::Get<ProductSettings>()->HeldProducts)
            Shortcuts::Get<ProductHoldings>()->SetHeld(id, false);
    }

    template <class T>
    static T& In(std::string_view viewName) {
        return *UIViewManager::GetView(viewName)->GetComponentInChildren<T>(Inactive::Include);
    }

    void Open(std::string_view viewName) {
        UIViewManager::HideView(viewName, true);
        UIViewManager::ShowView(viewName);
        RunSeconds(0.5f);
    }

    void TapAndWait(std::string_view name) {
        Tap(name);
        RunSeconds(0.6f);
    }

    void AwaitFlyIn() {
        ASSERT_TRUE(IsInputBlocked());
        ASSERT_TRUE(RunUntil([] { return !IsInputBlocked(); }, 6));
        RunSeconds(0.4f);
    }
};
