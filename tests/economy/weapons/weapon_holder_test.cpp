
/*
 * Checks the katana pedestal: whether its model stands on it, where its sign floats and which
 * buttons it offers. The pedestal is put within reach of a player who stays where he is, so
 * placing it is what brings the two together. What it shows then follows the weapon in hand, the
 * unlocking and the state of the game.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/render/camera.h"
#include "screens/weapons/weapon_screen_test.h"

namespace {

class Pedestal : public WeaponScreenTest {
protected:
    /// Right beside the player, who looks at it from the camera's side unless told otherwise.
    Ref<Object> Place(Vec3 way = Math::kForward) {
        const Ref<Object> pedestal =
            Instantiate(Assets::Template("fixtures/katana_pedestal"), Player().Position() + way * 1.4f);
        // Gives the pedestal time to notice the player and to open its sign.
        Wait(1);
        return pedestal;
    }
    static bool ShowsModel(const Object& pedestal) { return pedestal.Find("katana")->IsActive(); }
};

TEST_F(Pedestal, ItsModelComesBackHoweverFastWeaponsAreSwitched) {
    const Ref<Object> pedestal = Place();
    // No frame runs between the two requests, so the katana is given up before the switch can
    // finish.
    Player().RequestSwitch(KATANA);
    Player().RequestSwitch(UZI);
    Wait(1);
    EXPECT_TRUE(ShowsModel(*pedestal));

    // The second round asks for the weapon already in hand, and the model must stay away then too.
    for (int time = 0; time < 2; ++time) {
        Player().RequestSwitch(KATANA);
        Wait(1);
        EXPECT_FALSE(ShowsModel(*pedestal));
    }
}

TEST_F(Pedestal, OpensNothingWhileItsWeaponIsInHand) {
    Player().RequestSwitch(KATANA);
    // The switch was only requested above. The second that Place waits also lets it finish.
    EXPECT_FALSE(ShowsModel(*Place()));
    EXPECT_FALSE(Shows("KATANA"));
}

TEST_F(Pedestal, ItsSignFloatsAboveHisHealthBarFromWhicheverSideHeComes) {
    Player().Teleport({200, 0, 200});
    for (const Vec3& way : {Vec3(0, 0, 1), Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(-1, 0, 0)}) {
        const Ref<Object> pedestal = Place(way);
        const Vec3 bar = Camera::Main()->WorldToScreenPoint(Player().GetHealthBarPosition());
        const Rect board = RectTransform::Of(*pedestal->FindDescendant("Board")).ScreenRect();
        // The lower edge of the board must clear the health bar by more than 20 in screen units.
        EXPECT_GT(board.min.y, bar.y + 20) << way.x << ", " << way.z;
        EXPECT_TRUE(PressablePoint("Unlock"));
        pedestal->Destroy();
        // The old sign has to be gone before the next pedestal brings another button named Unlock.
        Wait(0.1);
    }
}

TEST_F(Pedestal, ItsButtonsFollowTheSwitchAndTheUnlockAndCloseAtDefeat) {
    // With trying switched off, Unlock must stand there without Try beside it.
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
