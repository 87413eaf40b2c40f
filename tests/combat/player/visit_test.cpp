#include "combat/player/player_controller.h"
#include "screens/screen_test.h"

namespace {

class Visits : public ScreenTest {
protected:
    const Vec3 m_field{200, 0, 200};
    const Vec2 m_thumb{200, 300};

    void RunPast(Vec3 spot) {
        Player().Teleport(spot - Vec3(3, 0, 0));
        Input::PressFinger(0, m_thumb);
        RunFrames(2);
        Input::MoveFinger(0, m_thumb + Vec2(100, 0));
    }
};

TEST_F(Visits, WhatTakesTheFloorOpensOnlyForOneWhoStopsAndThenAtOnce) {
    const std::pair<const char*, const char*> cases[] = {{"base/weapon_merchant", "NewWeaponUpgrades"},
                                                         {"base/upgrade_merchant", "UpgradeScreen"},
                                                         {"base/vip_merchant", "IAPSubsFullscreen"},
                                                         {"base/wardrobe", "Inventory"},
                                                         {"base/chest", "ChestUnlock"}};
    for (const auto& [place, screen] : cases) {
        SCOPED_TRACE(place);
        const Ref<Object> shop = Instantiate(Assets::Template(place), m_field);
        const Vec3 front = m_field - Vec3(0, 0, 1);
        for (const bool lifts : {true, false}) {
            RunPast(front);
            const auto opensBefore = [&](float x) {
                EXPECT_TRUE(RunUntil([&] { return IsVisible(screen) || Player().Position().x > x; }, 3));
                return IsVisible(screen);
            };
            EXPECT_FALSE(opensBefore(front.x + 3));

            Player().Teleport(front - Vec3(3, 0, 0));
            EXPECT_FALSE(opensBefore(front.x));
            if (lifts)
                Input::ReleaseFinger(0, m_thumb);
            else
                Input::MoveFinger(0, m_thumb);
            EXPECT_TRUE(RunUntil([&] { return IsVisible(screen); }, 0.3));
            UIViewManager::HideView(screen, true);
            Input::ReleaseFinger(0, m_thumb);
            RunFrames(2);
        }
        shop->Destroy();
    }
}

} // namespace
