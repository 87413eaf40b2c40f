/*
 * Works the pages of the debug menu on a booted game and compares the game's own state before and
 * after: the save, the camera, materials, renderers and the time scale. Open() boots the game and
 * goes into a category; from there the tests tap and type by control name. Several of them boot or
 * restart once more to see what was kept and what was not.
 */
#include "combat/player/player_controller.h"
#include "core/camera/h_camera_follower.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "debug/debug_gui_test.h"
#include "debug/pages/camera_debug.h"
#include "engine/assets/serial.h"
#include "engine/platform/screen.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "world/worlds/base_dressing.h"

namespace {

class DebugPages : public DebugGuiTest {
protected:
    void Open(const std::string& category) {
        // The tag opens the menu without a password. Unlike OpenPage, this boots the whole game,
        // which the pages need for a player, a camera and a save to work on.
        Manager().DebugManagerTag()[DebugManager::kUnlockedTag] = true;
        BootGame();
        Press(Key::D);
        Tap(category);
    }

    void Hold(const std::string& name, double seconds) {
        // The place is looked up once, so the finger stays put even if the control moves while it
        // is held.
        const Vec2 point = Find(name).value();
        Input::PressFinger(0, point);
        RunSeconds(seconds);
        Input::ReleaseFinger(0, point);
        RunFrames(3);
    }

    static HCameraFollower& Follower() { return *Shortcuts::Get<HCameraFollower>(); }
    static Vec3 PlayerPosition() { return Shortcuts::Get<PlayerController>()->Position(); }
    static float Coins() { return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()); }
};

TEST_F(DebugPages, LookingAtEveryPageChangesNothing) {
    const std::map<std::string, std::vector<std::string>> categories = {
        {"Tools",
         {"Camera", "Environment", "Game Parameters", "Advertising", "Save", "Language", "Console Logs",
          "Notifications", "Performance"}},
        {"Cheats",
         {"Drone", "Global Upgrades", "Skins", "Weapons", "Daily Rewards", "Daily Missions", "Daily Deals", "Currency",
          "Level System"}}};
    const auto progress = [] {
        // Playtime grows by itself and would make two looks at the same save differ, so it is
        // zeroed before each.
        Shortcuts::SaveData().Playtime = 0;
        return std::tuple(Serial::ToJson(Shortcuts::SaveData(), true), Coins(), Follower().BaseFov(),
                          Shortcuts::LevelManager().CurrentLevelIndex());
    };
    Open("Tools");
    // Not a whole number, so a page that writes a rounded value back just by being shown is
    // caught.
    Follower().SetBaseFov(52.5f);
    RunSeconds(2);
    const auto before = progress();
    for (const auto& [category, pages] : categories) {
        // The test starts inside a category and ends each round inside one, so one step back
        // always leads to the top.
        Tap("Back");
        Tap(category);
        std::vector<std::string> listed;
        for (const DebugGui::Control& control : DebugGui::Controls())
            listed.push_back(control.name);
        // The category has other controls too, so only the last ones listed are compared, in
        // order.
        EXPECT_EQ(std::vector(listed.end() - pages.size(), listed.end()), pages);
        for (const std::string& page : pages) {
            Tap(page);
            Tap("Back");
        }
    }
    EXPECT_EQ(progress(), before);
}

TEST_F(DebugPages, TheCameraOrbitsPansAndKeepsAPresetOverARestart) {
    Open("Tools");
    Tap("Camera");
    const Vec3 start = Follower().Position();
    Hold("TurnLeft", 1);
    // Holding the button moves the camera sideways while its distance to the player stays the
    // same, so it circles the player.
    EXPECT_LT(Follower().Position().x, start.x - 1);
    EXPECT_NEAR(glm::distance(Follower().Position(), PlayerPosition()), glm::distance(start, PlayerPosition()), 0.01f);

    const Vec2 slider = Find("FOV").value();
    Input::PressFinger(0, slider);
    RunFrames(3);
    // The finger goes all the way to the left edge, beyond the slider, and still drags it to its
    // lowest value.
    Input::MoveFinger(0, {0, slider.y});
    RunFrames(3);
    Input::ReleaseFinger(0, {0, slider.y});
    RunFrames(3);
    EXPECT_EQ(Follower().BaseFov(), 1);

    Tap("Pan");
    const Vec3 player = PlayerPosition();
    const Vec3 unpanned = Follower().Position();
    const Vec2 low = Vec2(Screen::Size()) * Vec2(0.5f, 0.35f);
    // A drag over a tenth of the screen's height moves the camera 3 units along its own up
    // direction. The player must not take the same drag as a command to walk.
    const Vec2 high = low + Vec2(0, Screen::Height() / 10.0f);
    Input::PressFinger(0, low);
    RunFrames(2);
    Input::MoveFinger(0, high);
    RunSeconds(0.5);
    Input::ReleaseFinger(0, high);
    RunFrames(2);
    EXPECT_NEAR(glm::dot(Follower().Position() - unpanned, Follower().Owner().Up()), 3, 0.05f);
    EXPECT_LT(glm::distance(PlayerPosition(), player), 0.01f);

    const Vec3 kept = Follower().Owner().LocalPosition();
    Tap("Presets");
    TypeInto("Name", "side");
    Tap("Save");
    Open("Tools");
    // Static state that a new boot has to clear, or the next drag would still pan.
    EXPECT_FALSE(CameraDebug::ShouldPan);
    Tap("Camera");
    Tap("Presets");
    // Several rows have a button called Load, so the row's name is given with it.
    Tap("Preset1/Load");
    EXPECT_EQ(Follower().Owner().LocalPosition(), kept);
    Tap("Preset1/X");
    Tap("Default/Load");
    // The default can still be loaded when no preset is saved, and it leads back to where the
    // camera stood at the very start.
    EXPECT_TRUE(Shortcuts::SaveData().CameraPresets.empty());
    EXPECT_LT(glm::distance(Follower().Position(), start), 0.01f);
}

TEST_F(DebugPages, TheCameraFliesAheadAndLooksBackAtThePlayer) {
    Open("Tools");
    Tap("Camera");
    const Object& camera = Follower().Owner();
    const Vec3 start = camera.Position(), ahead = camera.Forward();
    Hold("Fwd", 1);
    EXPECT_NEAR(glm::dot(camera.Position() - start, ahead), 6, 0.2f);

    const auto looksAtPlayer = [&] {
        // The cosine of the angle between the view and the player: 1 is straight at them, 0.95
        // about 18 degrees off and 0.99 about 8.
        return glm::dot(camera.Forward(), glm::normalize(PlayerPosition() - camera.Position()));
    };
    // After this tap the same button turns the camera where it stands instead of circling the
    // player, so the player drifts out of the middle.
    Tap("Rotate Around");
    Hold("TurnLeft", 1);
    EXPECT_LT(looksAtPlayer(), 0.95f);
    Tap("Reset Look At");
    EXPECT_GT(looksAtPlayer(), 0.99f);
}

TEST_F(DebugPages, ANumberOutOfRangeIsNotSaved) {
    Open("Cheats");
    GameSaveData& save = Shortcuts::SaveData();
    const struct {
        const char* page;
        const char* field;
        const char* refused;
        // Refers into the live save, so each check reads the value as it is at that moment.
        const int& saved;
        // Null where typing alone writes the value.
        const char* button = nullptr;
    } cases[] = {{"Daily Rewards", "Daily reward day", "7", save.DailyRewardDay},
                 {"Daily Rewards", "Daily reward day", "-1", save.DailyRewardDay},
                 {"Daily Rewards", "Daily reward week", "-1", save.DailyRewardWeek},
                 {"Daily Missions", "Mission Index", "-1", save.MissionIndex},
                 {"Global Upgrades", "PLAYER_HEALTH", "-5", save.UpgradeLevels[EUpgradeType::PLAYER_HEALTH],
                  "Set PLAYER_HEALTH"}};
    for (const auto& [page, field, refused, saved, button] : cases) {
        // The 6 is taken first, which shows that the field works; the refused number must then
        // leave it at 6. For the reward day this puts the limit between 6 and 7.
        for (const char* typed : {"6", refused}) {
            Tap(page);
            TypeInto(field, typed);
            if (button)
                Tap(button);
            EXPECT_EQ(saved, 6) << field << " after " << typed;
            Tap("Back");
        }
    }
}

TEST_F(DebugPages, ThePickerRepaintsTheWalls) {
    Open("Tools");
    Tap("Environment");
    const Color before = Assets::Load<Material>("world/wall")->MainColor();
    Tap("Wall Color");
    Tap("Picker");
    EXPECT_NE(Assets::Load<Material>("world/wall")->MainColor(), before);
}

TEST_F(DebugPages, TheGroundAndTheDecorationsOutsideCanBeHidden) {
    Open("Tools");
    Tap("Environment");
    const auto isSeen = [](const Component& part) {
        // One active renderer below the part is enough to count as seen, so hiding has to reach
        // all of them.
        return std::ranges::any_of(part.Owner().GetComponentsInChildren<Renderer>(),
                                   [](const auto& renderer) { return renderer->IsActiveAndEnabled(); });
    };
    const std::pair<const char*, const Component&> cases[] = {
        {"Hide ground outside", *Shortcuts::Get<MainGround>()},
        {"Hide decorations outside", *Shortcuts::Get<MainOutsideDecoration>()}};
    for (const auto& [toggle, part] : cases) {
        EXPECT_TRUE(isSeen(part));
        Tap(toggle);
        EXPECT_FALSE(isSeen(part)) << toggle;
        Tap(toggle);
        EXPECT_TRUE(isSeen(part)) << toggle;
    }
}

TEST_F(DebugPages, AResetLeavesNothingOfTheOldGame) {
    Open("Tools");
    Tap("Save");
    // A won level is paid as the game quits.
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    // Leaves a win that is not yet paid, so the old game still has coins to hand out after the
    // reset.
    Shortcuts::GameStateManager().SetState(EGameState::VICTORY);
    Tap("Reset current slot save data");
    EXPECT_TRUE(Engine::Get().IsQuitRequested());
    // The old game runs on to the end of the frame, and finds the fresh record when it looks for its own.
    ++Shortcuts::SaveData().DeathCount;
    RestartGame();
    // The count raised above and the unpaid win both belong to the old game; neither may reach the
    // record that the restart loads.
    EXPECT_EQ(Shortcuts::SaveData().DeathCount, 0);
    EXPECT_EQ(Coins(), 0);
    EXPECT_EQ(Shortcuts::LevelManager().CurrentLevelIndex(), 0);
}

TEST_F(DebugPages, ShiftSpeedsUpTheSimulatorUnlessItIsPausedAndNeverTheGame) {
    Scenes::Load("FightSimulator");
    RunFrames(2);
    Referable pauser;
    Shortcuts::Get<PauseManager>()->AddPauseToken(&pauser);
    Input::PressKey(Key::Shift);
    RunFrames(2);
    // Shift is held, but the pause token goes first.
    EXPECT_EQ(Time::Scale(), 0);
    Shortcuts::Get<PauseManager>()->RemovePauseToken(&pauser);
    // No frame runs in between: removing the last token brings back the faster scale at once.
    EXPECT_EQ(Time::Scale(), 5);
    Input::ReleaseKey(Key::Shift);
    RunFrames(2);
    EXPECT_EQ(Time::Scale(), 1);

    // The same key again, now in the real game, where the scale has to stay at 1.
    BootGame();
    Input::PressKey(Key::Shift);
    RunFrames(2);
    EXPECT_EQ(Time::Scale(), 1);
}

} // namespace
