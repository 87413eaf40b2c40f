// Playing the campaign from wherever the save stands, as a player would. Nothing here writes to the game.

#include "buttons.h"
#include "collector.h"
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
#include "fight_watch.h"
#include "modes.h"
#include "pilot.h"
#include "powerups.h"
#include "screen_watch.h"
#include "shopper.h"
#include "tutorial.h"
#include "wallet.h"
#include "world/base/barricade.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/modes/away_mode.h"

#include <chrono>
#include <nlohmann/json.hpp>

namespace {

constexpr int kBuilderAttempts = 8;
constexpr int kCasualAttempts = 5;
constexpr int kFrugalAttempts = 3; ///< Nothing changes between them.
constexpr int kNoviceAttempts = 12;
constexpr int kLevelsADay = 8;
// Also the length of one slice of a fight: FightToTheEnd looks for progress after each slice.
constexpr double kLongestLullSeconds = 60;
constexpr int kLongestTutorialSteps = 60;

// Since the process started.
int s_levelsWithFalls = 0;
std::size_t s_mostScreensAfterLevel = 0;
// A level that is lost is recorded too, before PlayLevel gives up on it.
nlohmann::json s_levelsPlayed = nlohmann::json::array();

/// Who plays. Without any of these, it is an expert who spends what he earns and takes the revive.
struct Persona {
    bool isCasual = false;      ///< Fights as an ordinary person does, and takes no revive.
    bool watchesVideos = false; ///< Every one that comes his way, the revive included.
    bool isNovice = false;      ///< Casual too; buys at random, and leaves missions and gifts alone.
    bool isFrugal = false;      ///< Buys only what the tutorial asks for.
    bool isIdle = false;        ///< Buys nothing, taps Start, and never touches the screen again.
    bool callsTank = false;     ///< An idle player who does touch it, for the tank.
    bool takesRevive = false;   ///< Of all the videos, that one.
    bool triesOnce = false;     ///< Each level.

    int Attempts() const {
        // The order decides. An idle player gets one attempt whatever else is set, and a novice
        // must be asked about before a casual one because PlayCampaign sets both flags for him: he
        // gets 12 attempts, not 5.
        if (isIdle || triesOnce)
            return 1;
        return isNovice ? kNoviceAttempts : isCasual ? kCasualAttempts : isFrugal ? kFrugalAttempts : kBuilderAttempts;
    }
    bool Shops() const { return !isFrugal && !isIdle; }
    // `takesRevive` settles it alone, even for an idle player. Otherwise an idle player never
    // revives, and a casual one does only if he watches videos.
    bool Revives() const { return takesRevive || ((!isCasual || watchesVideos) && !isIdle); }
};

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

int CountShutRooms() {
    // Only sections whose key starts with 'Z' count, and an entry without a section is skipped.
    return static_cast<int>(std::ranges::count_if(Section::AllSections, [](const auto& entry) {
        return entry.first.starts_with('Z') && entry.second && !entry.second->Unlocked;
    }));
}

int CountLockedWeapons() {
    // Dynamite is left out whether it is unlocked or not.
    return static_cast<int>(std::ranges::count_if(Shortcuts::SaveData().AllWeaponData, [](const auto& entry) {
        return entry.first != WeaponType::DYNAMITE && !entry.second.Unlocked;
    }));
}

std::string DescribeSurvivors() {
    // The list goes into a failure message, so it stops growing at five however many zombies are
    // left.
    constexpr std::size_t kMostListed = 5;
    std::vector<std::string> lines;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (lines.size() < kMostListed)
            lines.push_back(fmt::format("{} at ({:.1f}, {:.1f})", EnumName(zombie->ZombieType), zombie->Position().x,
                                        zombie->Position().z));
    }
    return Strings::Join(lines, ", ");
}

/// One player's way through the levels.
class Campaign : public Referable {
public:
    /// With `keepFolder`, the save with which he first enters each level is copied there, under the level's number.
    Campaign(Driver& driver, Persona persona, std::filesystem::path keepFolder)
        : m_driver(driver), m_persona(persona), m_keepFolder(std::move(keepFolder)),
          m_shopper(driver, persona.isNovice ? Shopper::Habit::AtRandom : Shopper::Habit::BestValue),
          m_collector(driver, persona.watchesVideos), m_watch(driver) {
        // These three handlers write into `m_tally` whenever the game raises their events, so
        // whatever happens between two resets in PlayLevel, gifts and shopping included, is put
        // down to the level being played.
        Shortcuts::Get<PlayerController>()->OnDamageTaken.Add(this, &Campaign::NoteWound);
        Shortcuts::Inventory().OnGlobalWalletUpdated.Add(this, &Campaign::NoteIncome);
        Log::OnMessage().Add(this, &Campaign::NoteKiller);
    }

    /// Ends in the free lobby: of that level, or of one that has beaten a player who does not shop.
    void PlayUntil(int levelIndex) {
        // Two clocks run side by side: the engine's and the machine's. Their quotient is the speed
        // printed at the end, so 600 s played in 20 s of wall time makes 30 times.
        const auto wallStart = std::chrono::steady_clock::now();
        const double start = Time::RealNow();
        int won = 0;
        int wonAtOnce = 0;
        m_driver.Execute("lobby");
        while (LevelIndex() < levelIndex && PlayLevel()) {
            ++won;
            // One attempt without a revive counts as a win at once. The other wins are added to
            // `s_levelsWithFalls` below; a level that ends the campaign lost is in neither number.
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
        // Set anew by each attempt, so it tells of the last one.
        bool isArena = false;
        int attempts = 0;
        int revives = 0;
        int wounds = 0;
        // Barricades found destroyed at the end of each attempt, added up over the attempts.
        int breaches = 0;
        double seconds = 0;
        double lastSeconds = 0; ///< Of the last attempt alone.
        int coinsEarned = 0;
        int gemsEarned = 0;
        std::vector<std::string> killers; ///< The type of zombie that each fall was due to.
        // Grows before every attempt, while `hadBought` keeps what was true at the first start.
        std::map<std::string, int> bought;
        std::set<std::string> screens; ///< After the last attempt.
        // Before the first attempt.
        bool hadBought = false;
        int shutRooms = 0;
        int offersLeft = 0;
    };

    // Plays one level until the level index moves on or the attempts run out, and returns whether
    // it was won. The tally starts empty here and covers everything up to Record.
    bool PlayLevel() {
        const int index = LevelIndex();
        m_tally = {};
        // With eight levels a day, the clock jumps before levels 9, 17 and so on, but not before
        // the first. Players who do not shop stay within the same day.
        if (m_persona.Shops() && index > 0 && index % kLevelsADay == 0)
            m_driver.Execute("clock +24");
        // Each attempt is prepared anew, so what a lost one earned can be spent before the next.
        while (LevelIndex() == index && m_tally.attempts < m_persona.Attempts()) {
            Prepare();
            Attempt();
        }
        // A win moves the index by exactly one. A larger step means that a further level was
        // played without being asked for.
        if (LevelIndex() > index + 1)
            Fail("a level began unasked, next to level {}", index + 1);
        const bool won = LevelIndex() > index;
        Report(index, won);
        Record(index, won);
        // Comes after Report and Record, so the lost level still shows in the output and the
        // status. For players who do not shop or who try once, losing is a result and not an
        // error, and it ends PlayUntil quietly.
        if (!won && m_persona.Shops() && !m_persona.triesOnce)
            Fail("level {} is still lost after {} attempts", index + 1, m_tally.attempts);
        return won;
    }

    // Gets from any state to a lobby where Start can be tapped. The tutorial comes first, then
    // gifts, then shopping, so that what was collected can be spent in the same round.
    void Prepare() {
        m_driver.Execute("lobby");
        for (int step = 0; FollowTutorial(m_driver); ++step) {
            // Sixty steps may pass, each with half a second after it; if there is still one to
            // follow after that, the run fails instead of looping for ever.
            if (step == kLongestTutorialSteps)
                Fail("the tutorial is stuck before level {}", LevelIndex() + 1);
            m_driver.Wait(0.5);
        }
        // A novice shops but leaves the gifts alone, so he skips only this round.
        if (m_persona.Shops() && !m_persona.isNovice)
            m_collector.GoRound();
        if (m_persona.Shops()) {
            // The shopper gets a callback for catching bubbles, which does nothing for a player
            // who watches no videos. Counts are added to those from earlier attempts at the level.
            for (const auto& [name, count] : m_shopper.GoRound([this] { m_collector.CatchBubble(); }))
                m_tally.bought[name] += count;
        }
        m_collector.ReturnToLobby();
        // The first room is where the first gates are, and every world has its middle at the origin.
        WalkTo(m_driver, Vec3(0), 20);
        m_collector.ReturnToLobby();
        if (m_persona.Shops())
            m_collector.CallAlly();
    }

    // Runs one try at the level from the tap on Start back to the lobby. Whether it was won is not
    // returned; PlayLevel sees it from the level index.
    void Attempt() {
        ++m_tally.attempts;
        m_driver.Execute("tap Start");
        AnswerArenaOffer(m_driver, m_persona.Shops());
        // Read only once the offer has been answered, since the answer can decide which mode is
        // played.
        m_tally.isArena = AwayMode::IsUnderWay();
        if (!m_driver.WaitUntil([] { return State() == EGameState::INGAME; }, 5))
            Fail("level {} does not start", LevelIndex() + 1);
        if (m_persona.Shops())
            m_collector.ChoosePowerup();
        // Called for shoppers too, because ChoosePowerup can return without having pressed a card.
        DeclinePowerup(m_driver);
        if (m_tally.attempts == 1)
            NoteFirstStart();
        // `seconds` runs on over all attempts, so the last one is a difference: 90 before and 130
        // after give 40.
        const double secondsBefore = m_tally.seconds;
        do {
            // Each round is one life. The conditions are tested in order, so Revive, which taps
            // the screen, runs only after a defeat and only for a player who takes revives.
            FightToTheEnd();
        } while (State() == EGameState::GAMEOVER && m_persona.Revives() && Revive());
        m_tally.lastSeconds = m_tally.seconds - secondsBefore;
        // Has to happen before the return to the lobby, while the barricades still stand as the
        // fight left them.
        for (const Ref<Barricade>& barricade : Scenes::FindAll<Barricade>())
            m_tally.breaches += barricade->IsDestroyed();
        // Created only now, so that it covers the way back to the lobby and not the fight.
        ScreenWatch screens(m_driver);
        m_collector.ReturnToLobby();
        m_tally.screens = screens.Seen();
        s_mostScreensAfterLevel = std::max(s_mostScreensAfterLevel, m_tally.screens.size());
    }

    // Notes the state in which the level is first met. Later attempts must not change it, hence
    // the check on the attempt count in Attempt.
    void NoteFirstStart() {
        m_tally.hadBought = !m_tally.bought.empty();
        m_tally.shutRooms = CountShutRooms();
        m_tally.offersLeft = m_shopper.CountOffers();
        if (m_keepFolder.empty())
            return;
        // Starting the level has just saved.
        namespace fs = std::filesystem;
        const fs::path copy = m_keepFolder / std::to_string(LevelIndex() + 1);
        // An existing folder is no error, and files in it are overwritten, so a second campaign
        // can use the same place.
        fs::create_directories(copy);
        fs::copy(m_driver.Options().dataFolder, copy,
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }

    /// False while the level still runs.
    bool FightFor(double seconds) {
        if (m_persona.isIdle) {
            const auto isOver = [] { return State() != EGameState::INGAME; };
            // Also true once the fight is over, so that the wait does not outlast it; the
            // `!isOver()` below then tells the two cases apart.
            const auto isCornered = [&] { return isOver() || m_collector.WantsHelp(); };
            if (m_persona.callsTank && m_driver.WaitUntil(isCornered, seconds) && !isOver())
                m_collector.CallHelp();
            // A second wait of full length, so for a player who calls the tank one slice can take
            // up to about twice `seconds`.
            return m_driver.WaitUntil(isOver, seconds);
        }
        // Without a collector, a frugal player has nobody to call for help during the fight.
        return Fight(m_driver, seconds, m_persona.isCasual ? Skill::Casual : Skill::Expert,
                     m_persona.Shops() ? &m_collector : nullptr);
    }

    // Lets the fight run slice by slice and fails if a whole slice passes without damage to the
    // zombies, which would otherwise keep the loop going for ever.
    void FightToTheEnd() {
        const double start = Time::RealNow();
        for (float progress = -1; !FightFor(kLongestLullSeconds);) {
            // The exchange stores the new value and yields the old one, which is compared with the
            // present damage. The starting -1 cannot match, so the first slice never fails; 3.5
            // after one slice and 3.5 after the next does.
            if (std::exchange(progress, DamageDone()) == DamageDone()) {
                const Vec3 player = Shortcuts::Get<PlayerController>()->Position();
                Fail("level {} cannot end: the player is at ({:.1f}, {:.1f}), the views are {}, and left are: {}",
                     LevelIndex() + 1, player.x, player.z, Registry::StatusFields().at("views")().dump(),
                     DescribeSurvivors());
            }
        }
        // Added once per life, so the time spent on the revive itself is not counted.
        m_tally.seconds += Time::RealNow() - start;
    }

    /// In zombies, counting the wounded by the share that they have lost.
    static float DamageDone() {
        // Three killed and a fourth down to a quarter of its health make 3.75, so wearing down one
        // tough zombie also counts as progress.
        auto done = static_cast<float>(Shortcuts::Get<LevelLogic>()->KilledZombies);
        for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies())
            done += 1 - zombie->GetHealthPercent();
        return done;
    }

    /// False when the fight does not go on.
    bool Revive() {
        // The button may take a moment to show. If it is not there within three seconds, the
        // attempt ends as a defeat.
        if (!m_driver.WaitUntil([] { return FindPressable("Revive").has_value(); }, 3))
            return false;
        m_driver.Wait(0.5);
        m_driver.Execute("tap Revive");
        m_driver.Execute("watch");
        if (!m_driver.WaitUntil([] { return State() != EGameState::GAMEOVER; }, 5))
            Fail("the video has not revived the player");
        // Counted even if the fight turns out to be over, so a win that needed the video is not
        // taken for one without a fall.
        ++m_tally.revives;
        // The blast that brings him back may have killed the last zombies.
        return State() == EGameState::INGAME;
    }

    void NoteWound(float /*healthLeft*/) { ++m_tally.wounds; }

    /// The game reports "Death:LEVEL:WAVE:TYPE".
    void NoteKiller(LogLevel /*level*/, const std::string& message) {
        // The prefix itself ends in a colon, so the search from the right always finds one, and
        // what follows the last colon is the type.
        if (message.starts_with("Analytics Death:"))
            m_tally.killers.push_back(message.substr(message.rfind(':') + 1));
    }

    void NoteIncome(const Ref<GCurrency>& currency, float balance, float before) {
        // Spending lowers the balance and is cut off at zero: 150 to 120 adds nothing, 120 to 150
        // adds 30. So the tally holds income, not the net change.
        const int gain = std::max(Math::RoundToInt(balance - before), 0);
        if (currency == Shortcuts::MainCurrency())
            m_tally.coinsEarned += gain;
        else if (currency == Shortcuts::HardCurrency())
            m_tally.gemsEarned += gain;
    }

    // Prints one line to stderr. An arena is shown as "loot" whether it was won or not; the sums
    // after the equals signs are the balances at this moment.
    void Report(int index, bool won) const {
        std::vector<std::string> bought;
        bought.reserve(m_tally.bought.size());
        for (const auto& [name, count] : m_tally.bought)
            bought.push_back(fmt::format("{} {}", count, name));
        const GameSaveData& save = Shortcuts::SaveData();
        fmt::print(
            stderr,
            "level {:2} {:4}: attempts {}, revives {}, seconds {:3.0f}, coins +{:<3} = {:<4} gems +{:<2} = {:<3} "
            "breaches {}, wounds {}, {} {}; bought {}\n",
            index + 1,
            m_tally.isArena ? "loot"
            : won           ? "won"
                            : "lost",
            m_tally.attempts, m_tally.revives, m_tally.seconds, m_tally.coinsEarned, Wallet::Coins(),
            m_tally.gemsEarned, Wallet::Gems(), m_tally.breaches, m_tally.wounds, EnumName(save.CurrentWeapon),
            save.AllWeaponData.at(save.CurrentWeapon).Level, bought.empty() ? "nothing" : Strings::Join(bought, ", "));
    }

    void Record(int index, bool won) {
        // The weapon and the count of locked ones are read now, after the last attempt, while
        // `offersLeft`, `shutRooms` and `hadBought` date from the first start.
        s_levelsPlayed.push_back({{"level", index + 1},
                                  {"won", won},
                                  {"arena", m_tally.isArena},
                                  {"attempts", m_tally.attempts},
                                  {"revives", m_tally.revives},
                                  {"coinsEarned", m_tally.coinsEarned},
                                  {"gemsEarned", m_tally.gemsEarned},
                                  {"bought", m_tally.bought},
                                  {"offersLeft", m_tally.offersLeft},
                                  {"weaponsLocked", CountLockedWeapons()},
                                  {"killers", m_tally.killers},
                                  {"weapon", EnumName(Shortcuts::SaveData().CurrentWeapon)},
                                  {"wounds", m_tally.wounds},
                                  {"breaches", m_tally.breaches},
                                  {"seconds", m_tally.seconds},
                                  {"lastSeconds", m_tally.lastSeconds},
                                  {"hadBought", m_tally.hadBought},
                                  {"shutRooms", m_tally.shutRooms},
                                  {"screens", m_tally.screens},
                                  {"inView", m_watch.Take()}});
    }

    Driver& m_driver;
    Persona m_persona;
    // Empty when no copies are wanted.
    std::filesystem::path m_keepFolder;
    Shopper m_shopper;
    Collector m_collector;
    FightWatch m_watch;
    // Replaced at the start of each level; the event handlers write to it too.
    Tally m_tally;
};

void PlayCampaign(Driver& driver, Arguments& arguments) {
    const bool isCount = arguments.Take("next");
    // The plain number is the index to reach, so 10 plays until ten levels are won. With "next" it
    // counts from the present one: at index 4, "next 3" aims for 7.
    const int levelIndex = arguments.Integer() + (isCount ? LevelIndex() : 0);
    // Taken ahead of the others because two fields of the persona depend on it.
    const bool isNovice = arguments.Take("novice");
    const Persona persona{.isCasual = arguments.Take("casual") || isNovice,
                          .watchesVideos = arguments.Take("videos"),
                          .isNovice = isNovice,
                          .isFrugal = arguments.Take("frugal"),
                          .isIdle = arguments.Take("idle"),
                          .callsTank = arguments.Take("tank"),
                          .takesRevive = arguments.Take("revive"),
                          .triesOnce = arguments.Take("once")};
    Campaign(driver, persona, arguments.Take("keep") ? arguments.Word() : "").PlayUntil(levelIndex);
}

} // namespace

REGISTER_COMMAND("campaign", PlayCampaign);
REGISTER_STATUS("levelsPlayed", [] { return s_levelsPlayed; });
REGISTER_STATUS("mostScreensAfterLevel", [] { return s_mostScreensAfterLevel; });
REGISTER_STATUS("levelsWithFalls", [] { return s_levelsWithFalls; });
