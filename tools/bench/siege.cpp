/*
 * Keeps a running game under a steady load of zombies, so that its frames can be measured.
 * Construction loads the game, enters INGAME, collects the gates and runs a warm-up. From then on
 * a frame has two steps: the crowd is filled up to its target, then the engine advances. One
 * counter, m_spawned, picks both the type and the gate of an arrival, so that sequence stays the
 * same whichever zombies die.
 */
#include "siege.h"

#include "app/start_game.h"
#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/math/random.h"
#include "engine/platform/screen.h"
#include "engine/scene/scene.h"
#include "world/base/barricade.h"
#include "world/base/section.h"
#include "world/drones/drone_manager.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"
#include "world/tutorial/ftue_manager.h"

Siege::Siege(std::size_t zombies, int levelIndex, Company company, Pace pace)
    : m_engine({.assetFolders = {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets"},
                .scenes = GameScenes(),
                .virtualStart = DateTime::FromParts(2026, 3, 2),
                .waitForWorkers = pace == Pace::Repeatable}),
      m_zombies(zombies), m_company(company) {
    Screen::SetWindowSize({540, 960});
    StartGame();
    Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
    // Loading takes frames to finish, and INGAME is set only after that.
    while (!HasGameLoaded())
        m_engine.Frame();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    level.SetEnabled(false);
    level.TotalZombies = std::numeric_limits<int>::max();
    Shortcuts::Get<PlayerController>()->IsImmortal.AddToken(this);
    // Reinforce divides by the number of gates, so at least one has to be found here before Run
    // starts the first frame.
    for (const Ref<Object>& root : Scenes::Roots())
        std::ranges::copy(root->GetComponentsInChildren<Barricade>(), std::back_inserter(m_gates));

    if (company == Company::AllyAndDrone)
        Shortcuts::Get<DroneManager>()->UnlockDrone();
    Run(kWarmUpSeconds);
}

void Siege::Run(double seconds) {
    // A length that is not a whole number of frames is rounded up: two and a half frames' worth
    // runs three.
    for (double time = 0; time < seconds; time += Engine::kFrameSeconds)
        Frame(Engine::kFrameSeconds);
}

void Siege::Frame(double seconds) {
    Reinforce();
    m_engine.Frame(seconds);
}

void Siege::Reinforce() {
    CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    // The size is read again on each turn, so the loop ends only because registering a zombie adds
    // it to this list.
    while (crowd.Zombies().size() < m_zombies) {
        constexpr EZombieType kMix[] = {EZombieType::NORMAL, EZombieType::NORMAL, EZombieType::FAST,
                                        EZombieType::NORMAL, EZombieType::FAT};
        const EZombieType type = kMix[m_spawned % std::size(kMix)];
        // The counter moves on here, after the type was chosen from the same value. With two
        // gates, arrival 7 is FAST (7 % 5 = 2) and goes to gate 1.
        const Ref<Barricade>& gate = m_gates[m_spawned++ % m_gates.size()];
        const Vec3 position = gate->Owner().TransformPoint({Random::Range(-6.0f, 6.0f), 0, Random::Range(5.0f, 25.0f)});
        crowd.RegisterZombie(CrowdController::SpawnZombieObject(type, position), gate, type, 0);
    }
    if (m_company == Company::AllyAndDrone)
        KeepAnAlly();
}

void Siege::BuyTheBase() {
    Shortcuts::Get<FTUEManager>()->CutShort();
    Shortcuts::SaveData().FirstInventoryFTUE = true;
    // A room can bring others with it.
    for (std::size_t known = 0; known < Section::AllSections.size();) {
        known = Section::AllSections.size();
        // Walks a copy, since unlocking may add to AllSections. If three sections grow to five, a
        // second pass unlocks all five, and the loop ends once the count stays at five.
        for (const auto& [id, section] : std::map(Section::AllSections))
            section->UnlockSection();
        Run(1);
    }
}

void Siege::KeepAnAlly() {
    const GameLogic& game = *Shortcuts::Get<GameLogic>();
    if (game.ActiveBots.empty())
        Instantiate(Assets::Template("player/bot"), game.Player()->Position() + Math::kRight);
    else
        game.ActiveBots.front()->HealFactor(1);
}
