/*
 * Checks the refill of energy and lives: how the countdown catches up with time spent away, and
 * what the screens show with lives in stock or awaited.
 */
#include "economy/energy/life_manager.h"
#include "screens/shop/shop_test.h"

namespace {

using RefillTimers = GameTest;
using RefillScreens = ShopTest;

TEST_F(RefillTimers, CatchUpWithTheTimeAway) {
    // Each countdown starts at 5. Three seconds away leave 2; seven overrun by 2, so 10 - 2 = 8
    // remain; 27 pass the end by 22, and three rounds of 10 bring it to 8. A negative stock, or a
    // duration of zero or less, leaves the 5 alone.
    const struct {
        int stock;
        double away;
        float duration, cooldown;
    } cases[] = {{3, 3, 10, 2}, {3, 7, 10, 8}, {0, 27, 10, 8}, {-1, 7, 10, 5}, {3, 7, 0, 5}, {3, 7, -4, 5}};
    GameSaveData& save = Shortcuts::SaveData();
    for (const auto& each : cases) {
        save.AvailableEnergy = save.AvailableLife = each.stock;
        save.EnergyRefillCooldown = save.LifeRefillCooldown = 5;
        save.LastRecordedTime = DateTime::Now().AddSeconds(-each.away);
        Shortcuts::GameParameters().EnergyRefillDuration.SetValueFromABTest(each.duration);
        Shortcuts::GameParameters().LifeRefillDuration.SetValueFromABTest(each.duration);
        // The managers catch up as they start, so the save and the durations have to be in place
        // before.
        Spawn(R"({"EnergyManager": {}, "LifeManager": {}})");
        EXPECT_FLOAT_EQ(save.EnergyRefillCooldown, each.cooldown) << each.away << " of " << each.duration;
        EXPECT_FLOAT_EQ(save.LifeRefillCooldown, each.cooldown);
        EXPECT_EQ(save.AvailableEnergy, each.stock);
    }
}

TEST_F(RefillScreens, ShowTheStockOrTheWaitForIt) {
    HoldNothing();
    Save().AvailableLife = 3;
    const Ref<Object> button = Spawn(R"({"template": "views/StartButton", "with": {"payToPlay": true, "lives": true},
                                         "UIView": {"m_isNameless": true}})");
    RunSeconds(1);
    EXPECT_TRUE(Shows("3/10"));
    // A button paid in lives must show neither of the two energy parts.
    EXPECT_FALSE(button->FindDescendant("EnergyWidget")->IsActive() ||
                 button->FindDescendant("EnergyCost")->IsActive());

    Save().AvailableLife = 0;
    Save().LifeRefillCooldown = 3725.4f;
    Shortcuts::Get<LifeManager>()->OnRefillTimeChanged(0);
    Open("LifePopupScreen");
    EXPECT_TRUE(Shows("02:05"));
    EXPECT_TRUE(Shows("Watch a video for 5 lives, or wait 02:05 for the next one."));
}

} // namespace
