#include "economy/weapons/weapon_holder.h"

#include "engine/assets/asset_store.h"
#include "screens/weapons/weapon_screen_test.h"

namespace {

class Pedestal : public WeaponScreenTest {
protected:
    /// Under the player's feet.
    Ref<Object> Place() {
        const Ref<Object> pedestal = Instantiate(Assets::Template("fixtures/katana_pedestal"), Player().Position());
        Wait(1);
        return pedestal;
    }
    void Run() {
        Input::PressFinger(0, m_thumb);
        RunFrames();
        Input::MoveFinger(0, m_thumb - Vec2(0, 200));
        RunFrames(10);
    }
    void Stop() const { Input::ReleaseFinger(0, m_thumb); }
    static bool ShowsModel(const Object& pedestal) { return pedestal.Find("katana")->IsActive(); }

private:
    const Vec2 m_thumb{270, 300};
};

TEST_F(Pedestal, ItsModelComesBackHoweverFastWeaponsAreSwitched) {
    const Ref<Object> pedestal = Place();
    Player().RequestSwitch(KATANA);
    Player().RequestSwitch(UZI);
    Wait(1);
    EXPECT_TRUE(ShowsModel(*pedestal));

    for (int time = 0; time < 2; ++time) {
        Player().RequestSwitch(KATANA);
        Wait(1);
        EXPECT_FALSE(ShowsModel(*pedestal));
    }
}

TEST_F(Pedestal, OpensNothingWhileItsWeaponIsInHand) {
    Player().RequestSwitch(KATANA);
    EXPECT_FALSE(ShowsModel(*Place()));
    EXPECT_FALSE(Shows("KATANA"));
}

TEST_F(Pedestal, InAFightItsPanelWaitsUntilThePlayerStopsThere) {
    Enter(INGAME);
    Run();
    const Ref<Object> passed = Instantiate(Assets::Template("fixtures/katana_pedestal"), Player().Position());
    EXPECT_FALSE(RunUntil([] { return Shows("KATANA"); }, 1));
    EXPECT_GT(glm::distance(Player().Position(), passed->Position()), 1);

    Stop();
    Place();
    EXPECT_TRUE(Shows("KATANA"));
}

TEST_F(Pedestal, ItsButtonsFollowTheSwitchAndTheUnlockAndCloseAtDefeat) {
    Set(Parameters().EnableTryWeaponOnWeaponSpot, false);
    Place();
    EXPECT_TRUE(PressablePoint("Unlock"));
    EXPECT_FALSE(PressablePoint("Try"));
    EXPECT_FALSE(PressablePoint("Equip"));
    Weapons().UnlockWeapon(KATANA);
    Wait(1);
    EXPECT_FALSE(PressablePoint("Unlock"));
    EXPECT_TRUE(PressablePoint("Equip"));
    Enter(GAMEOVER);
    Wait(1);
    EXPECT_FALSE(Shows("KATANA"));
}

} // namespace
