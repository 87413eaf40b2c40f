#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "engine/canvas/button.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "screens/hud/help_buttons.h"
#include "screens/screen_test.h"
#include "world/base/barricade.h"
#include "world/base/section.h"
#include "world/game_logic.h"
#include "world/modes/infinite_mode_wave_logic.h"

namespace {

class Bots : public ScreenTest {
protected:
    Bots() {
        Set(Parameters().BotUnlockLevel, 0);
        StartLevel(1);
        Enter(LOBBY);
        RunSeconds(0.5);
    }

    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static std::vector<Ref<BotController>>& Active() { return Shortcuts::Get<GameLogic>()->ActiveBots; }
    static bool HasMark(std::string_view name) { return Part("RightPanel", name)->IsActiveSelf(); }

    Ref<BotController> CallBot() {
        Tap("Ally");
        RunSeconds(0.6);
        return Active().at(0);
    }

    void SendAway(const Ref<BotController>& bot) {
        bot->Despawn();
        RunSeconds(1.2);
    }
};

TEST_F(Bots, OneShowsOffALockedWeaponAndItsKillsAreNotThePlayers) {
    for (auto& [type, record] : Save().AllWeaponData)
        record.Unlocked = type != WeaponType::MINIGUN;
    const Ref<BotController> bot = CallBot();
    EXPECT_EQ(bot->CurrentWeapon()->WeaponType(), WeaponType::MINIGUN);

    // The player holds his fire, which is nothing to the bot.
    StartLevel(1);
    const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->RegisterZombie(
        CrowdController::SpawnZombieObject(EZombieType::NORMAL, {3, 0, 2}), nullptr, EZombieType::NORMAL, 0);
    EXPECT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 5));
    EXPECT_EQ(Save().AllWeaponData[WeaponType::RIFLE].KillCount + Save().AllWeaponData[WeaponType::MINIGUN].KillCount,
              0);
}

TEST_F(Bots, OneThatIsKilledLiesForAWhileAndGivesTheButtonBack) {
    const Ref<BotController> bot = CallBot();
    bot->TakeDamage(1);
    bot->TakeDamage(1000);
    EXPECT_EQ(bot->Health(), bot->GetMaxHealth() - 1);
    RunSeconds(Parameters().InvicibilityCooldown + 0.1);
    bot->TakeDamage(1000);
    RunSeconds(3.5);
    EXPECT_TRUE(bot->IsDead());
    EXPECT_FALSE(PressablePoint("Ally"));
    RunSeconds(1.6);
    EXPECT_FALSE(bot);
    EXPECT_TRUE(PressablePoint("Ally"));
}

TEST_F(Bots, OneThatIsCalledInFrontOfAStallAppearsBehindThePlayer) {
    Instantiate(Assets::Template("base/upgrade_merchant"), Player().Position())
        ->GetComponent<Collider>()
        ->SetEnabled(false);
    RunFrames(2);
    EXPECT_LT(CallBot()->Position().z, Player().Position().z - 1);
}

TEST_F(Bots, InInfiniteModeOneStaysForItsWaves) {
    const Ref<BotController> bot = CallBot();
    Set(Parameters().BotAliveForInfiniteModeWaveAmount, 2);
    for (int wave = 0; wave < 3; ++wave) {
        ASSERT_TRUE(bot) << wave;
        Shortcuts::Get<InfiniteModeWaveLogic>()->OnWaveStart(wave);
        RunSeconds(4.6);
    }
    EXPECT_FALSE(bot);
}

TEST_F(Bots, OneThatIsTeleportedForgetsItsRoomsAndKeepsLookingForAWay) {
    Section::Find("Z1-2")->UnlockSection();
    const Ref<BotController> bot = CallBot();
    ASSERT_FALSE(bot->CurrentRooms().empty());
    bot->Teleport({200, 0, 200});
    RunSeconds(0.5);
    EXPECT_TRUE(bot->CurrentRooms().empty());
    EXPECT_THAT(TakeWarnings(), testing::Contains(testing::HasSubstr("No navigation path")));

    // It is in no room until the next physics step, so its first look-up there fails too.
    bot->Owner().SetPosition(Section::Find("Z1-2")->Position() + Vec3(0, 0, -2));
    EXPECT_TRUE(RunUntil([&] { return glm::distance(bot->Position(), Player().Position()) < 3; }, 8));
}

TEST_F(Bots, OnlyThePlayersTouchRepairsABarricade) {
    Set(Parameters().BarricadeRepairAuto, false);
    Set(Parameters().BarricadeRepairPrice, 5);
    const Ref<BotController> bot = CallBot();
    const Ref<Barricade> gate = Scenes::FindAll<Barricade>().front();
    const Vec3 inside = gate->Position() - gate->Owner().Forward() * 0.9f;
    StartLevel(1);
    gate->TakeDamage(1e6f);
    Enter(LOBBY);
    ASSERT_TRUE(gate->CanBeRepaired());
    const float coins = Coins();
    bot->Teleport(inside);
    RunSeconds(1);
    EXPECT_EQ(Coins(), coins);
    Player().Teleport(inside);
    RunSeconds(1);
    EXPECT_EQ(Coins(), coins - 5);
}

TEST_F(Bots, TheButtonsMarksFollowThePriceOfTheNext) {
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    EXPECT_TRUE(HasMark("Badge"));
    EXPECT_FALSE(HasMark("Video"));
    SendAway(CallBot());
    EXPECT_EQ(Save().BotRvWatched, 0);
    EXPECT_FALSE(HasMark("Badge"));
    EXPECT_TRUE(HasMark("Video"));

    // Back before it has quite gone.
    StartLevel(1);
    Enter(GAMEOVER);
    Save().IsBotFree = true;
    Enter(LOBBY);
    EXPECT_TRUE(HasMark("Badge"));
    EXPECT_FALSE(HasMark("Video"));
}

TEST_F(Bots, ASecondTapBringsNoSecondBot) {
    Part("RightPanel", "Ally")->GetComponent<UIButton>()->SetClickCooldownDuration(0);
    Tap("Ally");
    Part("RightPanel", "Ally")->GetComponent<Button>()->Press();
    EXPECT_EQ(Active().size(), 1u);
    EXPECT_EQ(Save().BotUseCount, 1);
}

} // namespace
