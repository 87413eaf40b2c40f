/*
 * Boots the game, turns off what would disturb a level, and lets tests start levels and kill
 * zombies. The parameters are set after the boot, on the game that will be played. Custom levels
 * are written as asset files and put in place of the level list, then started like any other
 * level.
 */
#include "support/level_test.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/inventory.h"
#include "core/levels/level_settings.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "world/level/level_logic.h"

void LevelTest::Boot() {
    BootGame();
    Set(Parameters().GoldZombieSpawnChance, 0);
    Set(Parameters().GemZombieSpawnChance, 0);
    Set(Parameters().EnableInterstitialOnLevelVictory, false);
    Set(Parameters().EnableInterstitialOnLevelGameOver, false);
    Set(Parameters().PowerupsEnabled, false);
    Set(Parameters().RatingPopupEnabled, false);
    Set(Parameters().SurveyPopupEnabled, false);
    Set(Parameters().WofEnabled, false);
    Set(Parameters().WinStreakEnabled, false);
    // The hunt has read its configuration already.
    Shortcuts::SaveData().ZombieHuntSaveData.NextZombieHuntStartLevel = std::numeric_limits<int>::max();
    Shortcuts::SaveData().FirstInventoryFTUE = true;
    Player().PreventShoot.AddToken(this);
    Player().IsImmortal.AddToken(this);
}

LevelLogic& LevelTest::Logic() {
    return *Shortcuts::Get<LevelLogic>();
}

PlayerController& LevelTest::Player() {
    return *Shortcuts::Get<PlayerController>();
}

std::vector<ZombiePtr> LevelTest::Zombies() {
    return Shortcuts::Get<CrowdController>()->Zombies();
}

float LevelTest::Coins() {
    return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency());
}

float LevelTest::Gems() {
    return Shortcuts::Inventory().GetMoney(Shortcuts::HardCurrency());
}

void LevelTest::Enter(EGameState state) {
    Shortcuts::GameStateManager().SetState(state);
    // No frame is run, so the state has to change within the call. A failure here leaves only this
    // method; the caller goes on.
    ASSERT_EQ(State(), state);
}

void LevelTest::StartLevel(int index) {
    Shortcuts::LevelManager().SetCurrentLevelIndex(index);
    Enter(EGameState::INGAME);
}

void LevelTest::StartCustomLevel(std::string_view json, int index) {
    const std::string name = fmt::format("custom{}", ++m_customLevels);
    WriteAsset("levels/" + name + ".json", json);
    Shortcuts::Get<LevelSettings>()->LevelList->Levels = {Assets::Load<BaseLevel>(name)};
    StartLevel(index);
}

void LevelTest::StartWaves(std::string_view waveString) {
    // fmt turns the doubled braces into single ones and puts the wave string in as it is, so a
    // quote or backslash in it would break the JSON.
    StartCustomLevel(
        fmt::format(R"({{"$type": "ZombieGameLevelPolytry", "zombieWaveDefaultValue": "{}"}})", waveString));
}

void LevelTest::Kill(const ZombiePtr& zombie) {
    zombie->ShotLaunched(std::numeric_limits<float>::max());
    zombie->Hit(&Player());
}

std::vector<EZombieType> LevelTest::KillUpTo(int count) {
    std::vector<EZombieType> types;
    // The target is the level's own total, not the number of kills made here: with 3 counted
    // already, a count of 5 asks for two more, and a count of 3 returns an empty list. If no
    // zombie comes within RunUntil's 30 seconds, the test fails but still gets the types so far.
    while (Logic().KilledZombies < count) {
        if (!RunUntil([] { return !Zombies().empty(); })) {
            ADD_FAILURE() << "No zombie came after " << Logic().KilledZombies << " kills";
            break;
        }
        // The type is noted before the kill, while the zombie is sure to be at the front of the
        // list.
        types.push_back(Zombies().front()->ZombieType);
        Kill(Zombies().front());
    }
    return types;
}
