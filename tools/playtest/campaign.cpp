// Playing the campaign from wherever the save stands, as a player would. Nothing here writes to the game.

#include "buttons.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/scene/scene.h"
#include "pilot.h"
#include "shopper.h"
#include "tutorial.h"
#include "wallet.h"
#include "world/base/barricade.h"
#include "world/level/level_logic.h"

#include <chrono>
#include <nlohmann/json.hpp>

namespace {

constexpr int kBuilderAttempts = 8;
constexpr int kFrugalAttempts = 3; ///< Nothing changes between them.
constexpr double kLongestLullSeconds = 60;
constexpr int kLongestTutorialSteps = 60;

int s_levelsWithFalls = 0; ///< Since the process started.

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

std::string DescribeSurvivors() {
    constexpr std::size_t kMostListed = 5;
    std::vector<std::string> lines;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (lines.size() < kMostListed)
            lines.push_back(fmt::format("{} at ({:.1f}, {:.1f})", EnumName(zombie->ZombieType), zombie->Position().x,
                                        zombie->Position().z));
    }
    return Strings::Join(lines, ", ");
}

/// One player's way through the levels. A builder spends what he earns; a frugal player only what the tutorial asks.
class Campaign : public Referable {
public:
    Campaign(Driver& driver, bool isFrugal) : m_driver(driver), m_isFrugal(isFrugal), m_shopper(driver) {
        Shortcuts::Get<PlayerController>()->OnDamageTaken.Add(this, &Campaign::NoteWound);
        Shortcuts::Inventory().OnGlobalWalletUpdated.Add(this, &Campaign::NoteIncome);
    }

    /// Ends in the free lobby: of that level, or of one that has beaten a frugal player.
    void PlayUntil(int levelIndex) {
        const auto wallStart = std::chrono::steady_clock::now();
        const double start = Time::RealNow();
        int won = 0;
        int wonAtOnce = 0;
        m_driver.Execute("lobby");
        while (LevelIndex() < levelIndex && PlayLevel()) {
            ++won;
            wonAtOnce += m_tally.attempts == 1 && m_tally.revives == 0;
        }
        s_levelsWithFalls += won - wonAtOnce;
        const double played = Time::RealNow() - start;
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - wallStart;
        fmt::print(stderr,
                   "campaign: {} levels won, {} of them without a fall, in {:.0f} s at {:.0f} times real time\n", won,
                   wonAtOnce, played, played / taken.count());
    }

private:
    /// Of all the attempts at one level.
    struct Tally {
        int attempts = 0;
        int revives = 0;
        int wounds = 0;
        int breaches = 0;
        double seconds = 0;
        int coinsEarned = 0;
        std::map<std::string, int> bought;
    };

    bool PlayLevel() {
        const int index = LevelIndex();
        m_tally = {};
        while (LevelIndex() == index && m_tally.attempts < (m_isFrugal ? kFrugalAttempts : kBuilderAttempts)) {
            Prepare();
            Attempt();
        }
        if (LevelIndex() > index + 1)
            Fail("a level began unasked, next to level {}", index + 1);
        const bool won = LevelIndex() > index;
        Report(index, won);
        if (!won && !m_isFrugal)
            Fail("level {} is still lost after {} attempts", index + 1, m_tally.attempts);
        return won;
    }

    void Prepare() {
        m_driver.Execute("lobby");
        for (int step = 0; FollowTutorial(m_driver); ++step) {
            if (step == kLongestTutorialSteps)
                Fail("the tutorial is stuck before level {}", LevelIndex() + 1);
            m_driver.Wait(0.5);
        }
        if (!m_isFrugal) {
            for (const auto& [name, count] : m_shopper.GoRound())
                m_tally.bought[name] += count;
        }
        m_driver.Execute("lobby");
        // The first room is where the first gates are, and every world has its middle at the origin.
        WalkTo(m_driver, Vec3(0), 20);
        m_driver.Execute("lobby");
    }

    void Attempt() {
        ++m_tally.attempts;
        m_driver.Execute("tap Start");
        if (!m_driver.WaitUntil([] { return State() == EGameState::INGAME; }, 5))
            Fail("level {} does not start", LevelIndex() + 1);
        do {
            FightToTheEnd();
        } while (State() == EGameState::GAMEOVER && Revive());
        for (const Ref<Barricade>& barricade : Scenes::FindAll<Barricade>())
            m_tally.breaches += barricade->IsDestroyed();
        m_driver.Execute("lobby");
    }

    void FightToTheEnd() {
        const double start = Time::RealNow();
        for (float progress = -1; !Fight(m_driver, kLongestLullSeconds);) {
            if (std::exchange(progress, DamageDone()) == DamageDone()) {
                const Vec3 player = Shortcuts::Get<PlayerController>()->Position();
                Fail("level {} cannot end: the player is at ({:.1f}, {:.1f}), and left are: {}", LevelIndex() + 1,
                     player.x, player.z, DescribeSurvivors());
            }
        }
        m_tally.seconds += Time::RealNow() - start;
    }

    /// In zombies, counting the wounded by the share that they have lost.
    static float DamageDone() {
        auto done = static_cast<float>(Shortcuts::Get<LevelLogic>()->KilledZombies);
        for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies())
            done += 1 - zombie->GetHealthPercent();
        return done;
    }

    bool Revive() {
        if (!m_driver.WaitUntil([] { return FindPressable("Revive").has_value(); }, 3))
            return false;
        m_driver.Wait(0.5);
        m_driver.Execute("tap Revive");
        m_driver.Execute("watch");
        if (!m_driver.WaitUntil([] { return State() == EGameState::INGAME; }, 5))
            Fail("the video has not revived the player");
        ++m_tally.revives;
        return true;
    }

    void NoteWound(float /*healthLeft*/) { ++m_tally.wounds; }

    void NoteIncome(const Ref<GCurrency>& currency, float balance, float before) {
        if (currency == Shortcuts::MainCurrency() && balance > before)
            m_tally.coinsEarned += Math::RoundToInt(balance - before);
    }

    void Report(int index, bool won) const {
        std::vector<std::string> bought;
        for (const auto& [name, count] : m_tally.bought)
            bought.push_back(fmt::format("{} {}", count, name));
        const GameSaveData& save = Shortcuts::SaveData();
        fmt::print(stderr,
                   "level {:2} {:4}: attempts {}, revives {}, seconds {:3.0f}, coins +{:<3} = {:<4} gems {:<3} "
                   "breaches {}, wounds {}, {} {}; bought {}\n",
                   index + 1, won ? "won" : "lost", m_tally.attempts, m_tally.revives, m_tally.seconds,
                   m_tally.coinsEarned, Wallet::Coins(), Wallet::Gems(), m_tally.breaches, m_tally.wounds,
                   EnumName(save.CurrentWeapon), save.AllWeaponData.at(save.CurrentWeapon).Level,
                   bought.empty() ? "nothing" : Strings::Join(bought, ", "));
    }

    Driver& m_driver;
    bool m_isFrugal = false;
    Shopper m_shopper;
    Tally m_tally;
};

void PlayCampaign(Driver& driver, Arguments& arguments) {
    const int levelIndex = arguments.Integer();
    Campaign(driver, arguments.Take("frugal")).PlayUntil(levelIndex);
}

} // namespace

REGISTER_COMMAND("campaign", PlayCampaign);
REGISTER_STATUS("levelsWithFalls", [] { return s_levelsWithFalls; });
