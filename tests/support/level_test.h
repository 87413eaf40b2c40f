#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_enums.h"
#include "core/states/game_state_manager.h"
#include "support/game_test.h"

class LevelLogic;
class PlayerController;

/// The whole game in its first lobby, with nothing left to chance: the player neither shoots nor gets hurt, and there
/// are no ads between levels and no treasure zombies.
class LevelTest : public GameTest {
protected:
    /// Has no economy row.
    static constexpr int kFreeLevelIndex = 41;

    LevelTest() { Boot(); }
    /// Starts the game again on the same save.
    void Boot();

    template <class T>
    static void Set(GameParameter<T>& parameter, std::type_identity_t<T> value) {
        parameter.SetValueFromABTest(std::move(value));
    }
    /// Changes the record in a parameter's JSON text.
    template <class Record>
    static void Edit(GameParameter<std::string>& parameter, std::type_identity_t<std::function<void(Record&)>> change) {
        Record record = RecordOf<Record>(parameter);
        change(record);
        Set(parameter, Serial::ToJson(record));
    }
    static GameParameterList& Parameters() { return Shortcuts::GameParameters(); }
    static LevelLogic& Logic();
    static PlayerController& Player();
    static EGameState State() { return Shortcuts::GameStateManager().State(); }
    static std::vector<ZombiePtr> Zombies();
    static float Coins();
    static float Gems();

    void Enter(EGameState state);
    /// Starts the level of that index.
    void StartLevel(int index);
    /// Makes a level file's text the only level of the game, and starts it.
    void StartCustomLevel(std::string_view json, int index = kFreeLevelIndex);
    void StartWaves(std::string_view waveString);

    static void Kill(const ZombiePtr& zombie);
    /// Kills zombies as they come until the level has counted that many, and returns their types.
    std::vector<EZombieType> KillUpTo(int count);

private:
    int m_customLevels = 0;
};
