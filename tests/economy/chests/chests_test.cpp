/*
 * Plays through treasure chests: unlocking a room reveals one, walking up to it brings up the
 * unlock panel, videos or a timer open it, and the reward screen pays the prize. The tests move
 * the player and tap the panels, then read the save, the visible texts and the resource events.
 * Chest progress lives in the save under the chest's id, which lets a test change a running chest
 * from outside.
 */
#include "combat/player/player_controller.h"
#include "core/save/game_save_data.h"
#include "economy/chests/treasure_chest_object.h"
#include "engine/canvas/image.h"
#include "engine/render/model.h"
#include "engine/scene/scene.h"
#include "screens/chests/treasure_chest_screen.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "world/base/section.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_level.h"

#include <set>

namespace {

class ChestsTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }

    /// Buys a room, the armoury by default.
    static Ref<TreasureChestObject> RevealChest(const std::string& room = "Z1-3") {
        Section::Find(room)->UnlockSection();
        return Section::Find(room)->GetComponentInChildren<TreasureChestObject>();
    }
    void WalkUpTo(const TreasureChestObject& chest, Vec3 from = -Math::kRight) {
        // The stop at 4 units comes first so that the player approaches anew, even after standing
        // beside the chest. The 0.6 seconds at the near stop also outlast the time in which a
        // fresh panel refuses touches.
        for (const float distance : {4.0f, 1.2f}) {
            Player().Teleport(chest.Position() + from * distance);
            RunSeconds(0.6);
        }
    }
    static TreasureChestScreen& Screen() {
        return *UIViewManager::GetView("ChestReward")->GetComponent<TreasureChestScreen>();
    }
};

TEST_F(ChestsTest, AChestThatAppearsInAFightKeepsQuietUntilTheLobby) {
    StartWaves("1:nor_A");
    const Ref<TreasureChestObject> chest = RevealChest();
    WalkUpTo(*chest);
    EXPECT_FALSE(IsVisible("ChestUnlock"));
    Enter(LOBBY);
    WalkUpTo(*chest);
    EXPECT_TRUE(IsVisible("ChestUnlock"));
}

TEST_F(ChestsTest, ThePanelShowsTheChestThatOpenedIt) {
    // The same picture is read on both visits, so a panel that kept the first chest's model would
    // fail the second check.
    const Image& picture = *Part("ChestUnlock", "Showcase")->Find("Icon")->GetComponent<Image>();
    WalkUpTo(*RevealChest("Z1-5"), Math::kRight);
    EXPECT_EQ(picture.GetSprite().still.model, Assets::Load<Model>("base/chest_grand"));
    Tap("Close");
    WalkUpTo(*RevealChest());
    EXPECT_EQ(picture.GetSprite().still.model, Assets::Load<Model>("base/chest"));
}

TEST_F(ChestsTest, ThePanelThatComesUpUnderAThumbTakesNoTouchAtFirst) {
    const Ref<TreasureChestObject> chest = RevealChest();
    Player().Teleport(chest->Position() - Math::kRight * 4.f);
    RunSeconds(0.6);
    Player().Teleport(chest->Position() - Math::kRight * 1.2f);
    // Waiting for the panel itself starts the clock at its appearance: touches are still refused
    // after 0.3 seconds and accepted after 0.6.
    ASSERT_TRUE(RunUntil([] { return IsVisible("ChestUnlock"); }, 1));
    RunSeconds(0.3);
    EXPECT_FALSE(PressablePoint("OpenNow"));
    RunSeconds(0.3);
    EXPECT_TRUE(PressablePoint("OpenNow"));
}

TEST_F(ChestsTest, ALongWaitTakesSeveralVideosAndMoreThanEnoughOpenItToo) {
    const Ref<TreasureChestObject> chest = RevealChest();
    // The number of chests opened so far sets the terms of the next one; after nine it is 21
    // minutes or three videos.
    Save().RVChestOpenedCount = 9;
    WalkUpTo(*chest);
    EXPECT_TRUE(Shows("WAIT 21 MIN"));
    for (const char* count : {"0/3", "1/3"}) {
        EXPECT_TRUE(Shows(count));
        Tap("OpenNow");
    }
    EXPECT_TRUE(Shows("2/3"));
    EXPECT_FALSE(IsVisible("ChestReward"));

    // As when the remote values have shortened the wait since.
    Save().AllChestData.at("C1-1").TotalRv = 1;
    // This is the third video where one would now do. A test for equality with the total would
    // miss 3 against 1 and leave the chest shut, so the count has to be compared as "at least".
    Tap("OpenNow");
    EXPECT_TRUE(IsVisible("ChestReward"));
}

TEST_F(ChestsTest, EveryLobbyRestartsTheOneCountdown) {
    const Ref<TreasureChestObject> chest = RevealChest();
    WalkUpTo(*chest);
    Tap("StartTimer");
    RunSeconds(1);
    // A countdown left over from before would still run to the old end, and bring out the button.
    Save().RVChestOpenedCount = 40;
    // Thirty minutes less the ten skipped and the seconds run leave just under twenty, hence "19 :
    // 5" with the last digit left open.
    Save().AllChestData.at("C1-1").ChestOpenEndTime = DateTime::Now().AddMinutes(30);
    StartWaves("1:nor_A");
    Enter(LOBBY);
    Calendar::Advance(TimeSpan::FromMinutes(10));
    RunSeconds(2);
    EXPECT_FALSE(chest->Owner().FindDescendant("OpenReady")->IsActiveSelf());
    EXPECT_THAT(Canvases::VisibleTexts(), testing::Contains(testing::StartsWith("19 : 5")));
    // With 75 minutes to go the text gains an hours part: just under 1 hour 15 minutes reads "01 :
    // 14 : 5" and one more digit.
    Save().AllChestData.at("C1-1").ChestOpenEndTime = DateTime::Now().AddMinutes(75);
    RunSeconds(1.1);
    Enter(INGAME);
    Enter(LOBBY);
    RunSeconds(0.1);
    EXPECT_THAT(Canvases::VisibleTexts(), testing::Contains(testing::StartsWith("01 : 14 : 5")));
}

TEST_F(ChestsTest, APrizeIsPaidOnceAlsoWhenItsChestHasGone) {
    const Ref<TreasureChestObject> chest = RevealChest();
    TreasureChestScreen::Prize prize;
    prize.chest = chest;
    prize.coinOverride = 50;
    prize.gemOverride = 0;
    int claims = 0;
    prize.onClaimed = [&claims] { ++claims; };
    Screen().Show(prize);
    // The chest goes while its prize is on show, so neither the payment nor onClaimed may depend
    // on it.
    chest->Owner().Destroy();
    const float coins = Coins();
    ResourceEvents events;
    Tap("Claim");
    // A second claim straight after the tap, past the button. It must add no coins and no further
    // call of onClaimed.
    Screen().AcceptReward(1);
    RunSeconds(1);
    EXPECT_EQ(Coins(), coins + 50);
    EXPECT_EQ(claims, 1);
    // The zero gem amount is reported as well, ahead of the coins.
    EXPECT_THAT(events.Take(), testing::ElementsAre("Source hard_currency 0 reward treasureChest",
                                                    "Source soft_currency 50 reward treasureChest"));

    // The same screen opens a second time, now with a skin.
    prize.rewardTemplate = Assets::Template("chests/skin_reward");
    prize.playerSkin = EPlayerSkinType::NEON;
    Screen().Show(prize);
    RunSeconds(0.6);
    EXPECT_FALSE(PressablePoint("Claim"));
    Tap("Claim");
    RunSeconds(1);
    EXPECT_TRUE(Save().PlayerSkinData[EPlayerSkinType::NEON].Unlocked);
    // The counter runs on from the first prize, so 2 means one call for each showing.
    EXPECT_EQ(claims, 2);
}

TEST_F(ChestsTest, DronePartsAreDoubledTooAndHoldTheScreenUntilTheyAreCounted) {
    TreasureChestScreen::Prize prize;
    prize.rewardTemplate = Assets::Template("drones/rewards/tesla");
    prize.rewardQuantity = 3;
    prize.configuration = RvChestConfiguration{.timerChestRvMultiply = 2};
    Screen().Show(prize);
    // The multiplier of 2 turns the 3 parts into 6.
    Tap("ClaimMore");
    EXPECT_TRUE(Part("ChestReward", "ClaimMore")->IsActive()) << "CLAIM jumps into its place";
    // After 0.4 seconds the parts are still being counted and the screen has to stay; two seconds
    // later it has closed by itself.
    RunSeconds(0.4);
    EXPECT_TRUE(IsVisible("ChestReward"));
    RunSeconds(2);
    EXPECT_FALSE(IsVisible("ChestReward"));
    EXPECT_EQ(Save().DroneModulesData[EDroneModuleType::TESLA].Quantity, 6);
}

TEST_F(ChestsTest, EveryWorldHasChestsOfItsOwnOutsideTheTutorialsRooms) {
    // One set for all the worlds, so an id used in two of them fails too. Chests sharing an id
    // would share one record in the save.
    std::set<std::string> ids;
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        // Chests that are switched off in the template are counted as well.
        const auto chests = world->WorldTemplate->GetComponentsInChildren<TreasureChestObject>(Inactive::Include);
        EXPECT_GE(chests.size(), 2u) << start;
        for (const Ref<TreasureChestObject>& chest : chests) {
            EXPECT_TRUE(ids.insert(chest->UniqueId()).second) << chest->UniqueId();
            EXPECT_THAT(chest->GetComponentInParent<Section>()->UniqueId(),
                        testing::Not(testing::AnyOf("Z1-1", "Z1-2")));
        }
    }
}

} // namespace
