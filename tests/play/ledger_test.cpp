// Nothing is lost and nothing is paid twice. Each way of paying or being paid is played once. At several moments the
// driver keeps what a quit would leave, what a crash would, and what a crash would after the window has lost its focus.
// The game is then started on each of those saves, and its books are held against those of the undisturbed game.

#include "engine/platform/files.h"
#include "engine/platform/save_store.h"
#include "support/process.h"
#include "support/sanitizers.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <fnmatch.h>
#include <gtest/gtest.h>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>

namespace fs = std::filesystem;
using nlohmann::json;

namespace {

/// Entries of the save by their paths, such as "gems" or "AllWeaponData/UZI/Level". A flag counts 1, and so does a
/// text, whose path then ends in "=text". What is 0 is left out.
using Books = std::map<std::string, double>;
using Patterns = std::vector<std::string>;

/// What every way is audited for, whether it should touch it or not.
const Patterns kPossessions = {"coins",
                               "gems",
                               "tokens",
                               "level",
                               "UpgradeLevels/*",
                               "SectionData/*",
                               "TrapSectionData/*",
                               "TurretLevel/*",
                               "NPCShooterLevel/*",
                               "AllWeaponData/*/Unlocked",
                               "AllWeaponData/*/Level",
                               "AllWeaponData/*/IsGolden",
                               "AllWeaponData/*/RVWatchedToGold",
                               "PlayerSkinData/*/Unlocked",
                               "DroneData/IsUnlocked",
                               "DroneModulesData/*/Quantity",
                               "DroneModulesData/*/Level",
                               "OpenedChest/*",
                               "Free*",
                               "ArenaFreeAccessCount",
                               "Is*Free",
                               "PiggyBankGemAmount",
                               "StreakCount",
                               "ZombieHuntSaveData/CurrentZombieHuntLevel"};

/// Where the next start puts what a save notes as owed.
const std::map<std::string, std::string> kDebts = {
    {"Owed/Unpaid/Coins", "coins"},
    {"Owed/Unpaid/Gems", "gems"},
    {"Owed/PiggyBankGems", "PiggyBankGemAmount"},
    {"Owed/HuntStep", "ZombieHuntSaveData/CurrentZombieHuntLevel"},
};

/// What tells saves apart that are the same to the player.
const Patterns kClocks = {"Playtime", "LastRecordedTime", "*Cooldown"};

/// A start is many times slower under the sanitizers. They get the quits of one way for each piece of code that
/// settles a payment as the game ends or starts.
const Patterns kSanitizedWays = {"Room",        "VictoryGauge", "StreakLost",       "PiggyBankFilled",
                                 "ArenaGauge",  "RunGauge",     "OfflineChests",    "MissionForDroneParts",
                                 "WheelWeapon", "StreakSkin",   "HuntPrizeDoubled", "ChoiceOfATrial",
                                 "TimedOffer"};

// Decides how strictly a crash is judged. After one, the books of a Whole way must equal those
// before or those after it. Those of a way InSteps may lie between the two. A Once way may stand
// anywhere, provided that going for it again leads to the final books.
enum class Kind {
    Whole,   ///< No save holds a part of it.
    Once,    ///< It is on offer until it is taken, so going for it again must end in the same books.
    InSteps, ///< A save may hold a part of it, but no money without the first receipt.
};

// At each moment three copies of the save are kept, numbered by the moment's index. The scripts
// run one after another in a single game, so a moment can rely on what the earlier ones did.
struct Moment {
    std::string script;      ///< Leads here from the moment before.
    std::string resume = {}; ///< What a player who has quit here does to fetch what still waits for him.
    bool isTooEarly = false; ///< Nothing has been paid or won yet, so a quit changes nothing.
};
using Moments = std::vector<Moment>;

// The undisturbed game plays the set-up, the approach and then the moments. The books from before
// are taken between the approach and the first moment, so whatever the set-up grants counts as
// owned already and not as paid by the way.
struct Way {
    std::string name;
    Kind kind;
    // Words for the driver's command line. They go to every start of this way, the restarts
    // included, so that a restart plays under the same rules.
    std::string options;
    std::string setUp;
    std::string approach;   ///< Leads from the lobby to just before the payment.
    Moments moments;        ///< All is settled by the last.
    Patterns receipts;      ///< What it must change: the goods, or the mark that the prize is taken.
    Books owed = {};        ///< What the next start pays while the save holds the prize as owed.
    std::string again = {}; ///< How to go for it again, if not by the approach and the moments.
};

// GoogleTest finds this by its name and prints the way as its name instead of as raw bytes.
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

// Joins two stretches of a way. The index of a moment in the joined list names its folders, so
// DuringVideo + PaidBy gives moments 0 to 3 and folders such as "crash3".
Moments operator+(Moments first, const Moments& rest) {
    first.insert(first.end(), rest.begin(), rest.end());
    return first;
}

// After a quit at such a moment the books must be those of a quit before the first moment. At any
// other moment they must already be the final ones.
Moment TooEarly(std::string script) {
    return {.script = std::move(script), .isTooEarly = true};
}

// Neither moment is too early, so a purchase must outlast a quit from the very moment the script
// has run, not just after its animation.
Moments BoughtBy(std::string script) {
    return {{std::move(script)}, {"wait 1.5"}};
}

/// As it is granted, with its coins in the air, and once they have landed.
Moments PaidBy(std::string script) {
    // The moments come right after the script, 0.9 seconds after it and 4 seconds after that.
    return {{std::move(script)}, {"wait 0.9"}, {"wait 4"}};
}

// Stops half a second into the video, when nothing may be granted yet. The video is left running,
// so the next moment has to begin by watching it to its end.
Moments DuringVideo(const std::string& button) {
    return {TooEarly("tap " + button + "\nuntil ads.playing == true within 1\nwait 0.5")};
}

Moments ForVideo(const std::string& button) {
    return DuringVideo(button) + PaidBy("watch");
}

/// The lobby's buttons and its world follow the level at the next start.
std::string AtLevel(int index) {
    return fmt::format("set level {}\nrestart\n", index);
}

/// Waits until the button has come and stands still.
std::string Await(const std::string& button) {
    // Begins and ends with a line break, so it can follow a command that has none. The empty lines
    // that this can leave are dropped by Attempts.
    return "\nuntil buttons has " + button + " within 15\nwait 1\n";
}

std::string Press(const std::string& button) {
    return Await(button) + "tap " + button + "\n";
}

using enum Kind;

// Keeps popups and extras that these parameters govern out of the way. It ends in a space so that
// more options can follow it directly. The braces at the end are a value for the driver: the text
// is handed to fmt::format as an argument and not as a format.
const std::string kQuiet = "--param RatingPopupEnabled=false --param WofEnabled=false --param EnableBonusLevel=false "
                           "--param PowerupsEnabled=false --param ZombieHuntConfiguration={} ";
// Has no space at its end, unlike the constant above, so an option that follows it must bring its
// own.
const std::string kLatePrizes = "--assets play/setups/late_prizes";
// With this a fight ends in a win. Ways that need a defeat leave it out, or take the immortality
// back as StreakLost does.
const std::string kArmed = "set weapon minigun 15\nset immortal on\n";
const std::string kWin = "tap Start\nfight\n";
const std::string kTwoRooms = "set section Z1-2\nset section Z1-3\n";
// Must stand below kTwoRooms, as constants of a file are initialised in the order in which they
// are written.
const std::string kAllRooms = kTwoRooms + "set section Z1-4\nset section Z1-5\n";

std::vector<Way> BaseWays() {
    const std::string upgrades = "walk UpgradeMerchant" + Await("Health/Action/Upgrade");
    const std::string spot = "walk Spot_T1-1/Sign" + Await("Build");
    const std::string shooter = "walk Shooter_S1-1/Circle" + Await("Upgrade");
    const std::string noVip = "set product vip_subscription off\nset level 1\n" + kAllRooms + kArmed;
    // The repair drones set out a moment after the lobby has come, and the player waits near enough to be first.
    const std::string breach =
        "set ceasefire on\ntap Start\nuntil sounds has Barricade_Break\nset ceasefire off\nfight\n"
        "walk 0 3\nuntil state == LOBBY\nset coins 50";
    // The barricade's health is checked right after the repair and again after a restart, since
    // the check is also what the player does on resuming. The coins alone would not show a repair
    // that was paid for and then lost.
    const auto repairedBy = [](std::string script) {
        const std::string isWhole = "expect repairs.health == 12";
        return Moments{{std::move(script), isWhole}, {"wait 1.5\n" + isWhole, isWhole}};
    };
    // A room is paid for bit by bit while the player stands at its station: from 100 coins,
    // anything below 100 is a beginning and 70 means that the price of 30 is paid. A quit at the
    // first moment can therefore leave a part payment, and its resume walks there again to pay the
    // rest. The later moments need no resume.
    return {
        {"Room",
         Once,
         "",
         "set coins 100",
         "",
         {{"walk Station_Z1-3\nuntil coins < 100 within 2", "walk Station_Z1-3\nwait 3"},
          {"until coins == 70 within 3"},
          {"wait 2"}},
         {"SectionData/Z1-3/Unlocked"}},
        {"RoomForAVideo",
         Whole,
         "--param EnableSectionRV=true --param SectionRVMinLevel=0 --param SectionRVProbability=1",
         "set coins 3",
         "walk Station_Z1-2" + Await("Claim"),
         ForVideo("Claim"),
         {"SectionData/Z1-2/Unlocked"}},
        {"PlayerUpgrade",
         Whole,
         "",
         kAllRooms + "set coins 100",
         upgrades,
         BoughtBy("buy Health/Action/Upgrade"),
         {"UpgradeLevels/PLAYER_HEALTH"}},
        {"PlayerUpgradeForAVideo",
         Whole,
         "",
         kAllRooms + "set coins 0\nset level 6",
         upgrades + "deal upgrade videos",
         ForVideo("Health/Action/Upgrade"),
         {"UpgradeLevels/PLAYER_HEALTH"}},
        {"Trap",
         Once,
         "",
         "set coins 300\n" + AtLevel(11),
         "walk Spot_P2-1/Sign" + Await("BuildSpikes"),
         BoughtBy("buy BuildSpikes"),
         {"TrapSectionData/P2-1/*"}},
        {"Turret",
         Once,
         "",
         "set coins 300\n" + AtLevel(5),
         spot,
         BoughtBy("buy Build"),
         {"SectionData/T1-1/Unlocked"}},
        {"TurretUpgrade",
         Whole,
         "",
         "set coins 300\n" + AtLevel(5),
         spot + "tap Build\nwait 1\nwalk 0 0\nwalk Turret_T1-1/Circle" + Await("Upgrade"),
         BoughtBy("buy Upgrade"),
         {"TurretLevel/T1-1"}},
        {"TurretUpgradeForCoinsAndAVideo",
         Whole,
         "--param TurretsExtension=true",
         "set coins 300\n" + AtLevel(5),
         "walk Spot_T1-2L/Sign" + Press("Build") + "wait 1\nwalk 0 0\nwalk Turret_T1-2L/Circle" + Press("Upgrade") +
             Await("UpgradeForVideo"),
         ForVideo("UpgradeForVideo"),
         {"TurretLevel/T1-2L", "coins"}},
        {"ShooterUpgrade",
         Whole,
         "",
         kTwoRooms + "set coins 100",
         shooter,
         BoughtBy("buy Upgrade"),
         {"NPCShooterLevel/S1-1"}},
        {"ShooterUpgradeForAVideo",
         Whole,
         "",
         kTwoRooms + "set coins 0\nset level 6",
         shooter + "deal upgrade videos",
         ForVideo("Upgrade"),
         {"NPCShooterLevel/S1-1"}},
        {"RepairByButton", Whole, "", noVip, breach, repairedBy("wait 0.2\ntap Repair"), {"coins"}},
        {"RepairByTouch",
         Whole,
         "",
         noVip,
         breach,
         repairedBy("walk GateA/Barricade\nuntil coins < 50 within 2"),
         {"coins"}},
        {"DroneParts",
         Once,
         "",
         "set coins 5000\nset gems 500\n" + AtLevel(20) + "set section Z3-3",
         "walk DroneMerchant" + Await("Offer2"),
         PaidBy("tap Offer2"),
         {"DroneModulesData/*/Quantity", "LastDroneModuleSellableInfos/1/Sold"}},
    };
}

std::vector<Way> ArmouryWays() {
    // The 510 gems cover the 500 that the skin is made to cost below.
    const std::string rich = "set level 1\nset coins 100\nset gems 510\n" + kTwoRooms;
    // At level 15 the rifle has no further level to buy, and the button that sold its upgrades
    // sells the gold instead. This is why GoldAtTheMerchant also presses Upgrade.
    const std::string topRifle = rich + "set weapon rifle 15";
    const std::string merchant = "walk WeaponMerchant" + Await("Upgrade");
    const std::string slot = "tap OpenInventory" + Press("Slot_RIFLE") + "wait 0.5\n";
    // The first two moments stand before Claim is pressed and are not marked too early. So a quit
    // there must already keep the gold, and the button may only confirm it.
    const auto gildedBy = [](std::string script) {
        return Moments{{std::move(script)}, {"wait 1"}, {Press("Claim") + "wait 1"}};
    };
    // GoldForVideos takes three videos. Its set-up watches two and goes back to the lobby, so the
    // books from before are one video short and the moments cover the one that brings the gold.
    return {
        {"WeaponAtItsPedestal",
         Once,
         "",
         rich,
         "walk Pedestal_SHOTGUN" + Await("Unlock"),
         BoughtBy("buy Unlock"),
         {"AllWeaponData/SHOTGUN/Unlocked"}},
        {"WeaponAtTheMerchant",
         Whole,
         "",
         rich,
         merchant + "tap Next\nwait 1",
         BoughtBy("buy Upgrade"),
         {"AllWeaponData/SHOTGUN/Unlocked"}},
        {"WeaponInTheInventory",
         Once,
         "",
         rich,
         "tap OpenInventory" + Press("Slot_SHOTGUN") + Await("Unlock"),
         BoughtBy("buy Unlock"),
         {"AllWeaponData/SHOTGUN/Unlocked"}},
        {"WeaponUpgradeAtTheMerchant",
         Whole,
         "",
         rich,
         merchant,
         BoughtBy("buy Upgrade"),
         {"AllWeaponData/RIFLE/Level"}},
        {"WeaponUpgradeInTheInventory", Whole, "", rich, slot, BoughtBy("buy Upgrade"), {"AllWeaponData/RIFLE/Level"}},
        {"WeaponUpgradeForAVideo",
         Whole,
         "",
         rich,
         merchant + "tap Upgrade" + Await("Try"),
         ForVideo("Try"),
         {"AllWeaponData/RIFLE/Level"}},
        {"GoldAtTheMerchant", Once, "", topRifle, merchant, gildedBy("buy Upgrade"), {"AllWeaponData/RIFLE/IsGolden"}},
        {"GoldInTheInventory", Once, "", topRifle, slot, gildedBy("buy Golden"), {"AllWeaponData/RIFLE/IsGolden"}},
        {"GoldForVideos",
         Once,
         "--param GoldWeaponNeedsRV=true",
         topRifle + "\n" + slot + "tap GoldenVideo\nwatch" + Press("GoldenVideo") + "watch\nlobby",
         slot,
         DuringVideo("GoldenVideo") + gildedBy("watch"),
         {"AllWeaponData/RIFLE/IsGolden"}},
        {"Skin",
         Once,
         "--param PremiumPlayerSkinCost=500",
         rich,
         "walk SkinCircle" + Press("Skin_KNIGHT") + "wait 0.5",
         BoughtBy("buy UnlockSkin"),
         {"PlayerSkinData/KNIGHT/Unlocked"}},
    };
}

std::vector<Way> ShopWays() {
    const std::string deals = "--assets play/setups/deals";
    const std::string shopper = "set level 4\nset section Z1-3\nset gems 100\nrestart";
    const std::string shop = "tap OpenShop\nwait 0.5";
    // Without coins or gems a tap on a price leads to the offers of free ones, which the ways
    // below wait for.
    const std::string broke = "set level 6\nset coins 0\nset gems 0\n" + kTwoRooms;
    // CoinBubbleThenALevel closes its panel and starts a level within moments of being paid. It
    // checks that coins still on their way to the purse are not lost when the lobby is left.
    return {
        {"DealForAWeapon", Once, deals, shopper, shop, BoughtBy("buy Deal_uzi"), {"AllWeaponData/UZI/Unlocked"}},
        {"DealForCoins", Once, deals, shopper, shop, PaidBy("tap Deal_coins_pouch"), {"ActiveDailyDeals/*/Taken"}},
        {"FreeGemsInTheShop",
         Whole,
         "",
         AtLevel(4),
         shop,
         ForVideo("FreeGems"),
         {"gems", "TotalFreeGemsRV", "WorldsData/0/GemEarned"}},
        {"FreeGemsPopup", Whole, "", "", "tap MoreGems" + Await("Claim"), ForVideo("Claim"), {"gems"}},
        {"FreeCoinsPopup",
         Whole,
         "",
         broke,
         "walk WeaponMerchant" + Press("Upgrade") + Await("Claim"),
         ForVideo("Claim"),
         {"coins"}},
        {"CoinBubble",
         Whole,
         "",
         broke,
         "wait 60\nwalk WeaponMerchant within 4" + Await("Bubble"),
         ForVideo("Bubble"),
         {"coins"}},
        {"GemBubble",
         Whole,
         "",
         broke,
         "wait 70\nwalk Pedestal_SHOTGUN" + Await("Bubble") + "wait 3",
         ForVideo("Bubble"),
         {"gems"}},
        {"CoinBubbleThenALevel",
         Whole,
         "",
         broke,
         "wait 60\nwalk WeaponMerchant within 4" + Await("Bubble") + "tap Bubble\nwait 0.5",
         {{"watch\nuntil coins > 0\ntap Close\nwait 0.3\ntap Start\nuntil state == INGAME"}, {"wait 2"}},
         {"coins"}},
        {"PiggyBank",
         Once,
         kQuiet,
         AtLevel(6),
         "tap OpenPiggyBank\nwait 0.5",
         PaidBy("tap EmptyPiggyBank"),
         {"PiggyBankStageIndex", "PiggyBankGemAmount", "WorldsData/0/GemEarned"}},
    };
}

std::vector<Way> LevelWays() {
    const std::string offers = kQuiet + "--param FirstRVMinimumLevel=0 ";
    const std::string offer = kWin + Press("Continue") + Await("Multiply") + "wait 1";
    const std::string victoryGauge = offers + "--param CoinsMultiplierInEOL=true ";
    const std::string choice = "tap Start\ndeal SHIELD 2";
    // The fighting stops once some coins are in hand, so that the player falls and the arena ends
    // with something to pay out.
    const std::string arena = "tap Start" + Press("EnterArena") + "until arena.coins > 0\nset ceasefire on\n";
    const std::string arenaLevel = "set weapon minigun 15\n" + AtLevel(7);
    const std::string fall = "tap Start\nuntil state == GAMEOVER\n";
    // A fall in the arena ends in the state VICTORY, unlike one in a level, which ends in
    // GAMEOVER.
    const std::string fallen = "until state == VICTORY within 90\n";
    const std::string runEntry = "tap OpenInfiniteMode" + Press("Normal");
    // Takes the free entry and the first choice, and then stops fighting so that the run comes to
    // its recap by itself.
    const std::string run =
        runEntry + Press("EnterFree") + "until buttons has Choice1" + Press("Choice1") + "set ceasefire on\n";
    const std::string runRecap = "until views has InfiniteModeRecap within 90\nwait 1.5";
    // The end shared by the arena and the run: the first sight of the lobby, and two seconds
    // later, when what was still moving has settled.
    const Moments home = {{"until state == LOBBY within 10"}, {"wait 2"}};
    // Levels count from 0 and a world has ten, so level 9 is the last of the first world.
    // LevelLostAfterARevive loses focus after the first fall, which makes the game save there; the
    // second fall must then not pay for the first one again. The gauges name no receipt, because
    // the recap has paid a part before the video begins, so for them the possessions alone are
    // compared.
    return {
        {"LevelWon",
         Whole,
         "",
         kArmed,
         "",
         {TooEarly("tap Start\nuntil zombies.killed > 0"),
          {"fight"},
          {"until state == LOBBY"},
          {"wait 0.7"},
          {"wait 4"}},
         {"level"}},
        {"LevelLost",
         Whole,
         kQuiet,
         "set level 7\nset ceasefire on",
         "",
         {{fall}, {Await("NoThanks")}, {"lobby"}, {"wait 4"}},
         {"coins"}},
        {"LevelLostAfterARevive",
         Whole,
         kQuiet,
         "set level 7\nset ceasefire on",
         "",
         {{fall + Await("Revive") + "focus off\nfocus on\ntap Revive\nwatch\nuntil state == INGAME\n" +
           "until state == GAMEOVER"},
          {"lobby"},
          {"wait 4"}},
         {"coins"}},
        {"PiggyBankFilled",
         Whole,
         kQuiet,
         AtLevel(6) + kArmed + kWin + "lobby",
         "",
         {{kWin}, {"wait 1"}, {"wait 0.7"}, {"until state == LOBBY within 10"}},
         {"PiggyBankGemAmount"}},
        {"LastLevelOfAWorld",
         InSteps,
         kQuiet,
         "set level 9\n" + kAllRooms + kArmed,
         "",
         {{kWin}, {Press("Continue") + Press("NextWorld")}, {Press("Continue") + "wait 2"}, {"lobby"}},
         {"level"}},
        {"CoinGaugeInTheLobby", Whole, offers, kArmed, offer, ForVideo("Multiply"), {"coins"}},
        {"CoinGaugeThenAPanel",
         Whole,
         offers,
         kAllRooms + kArmed,
         offer,
         DuringVideo("Multiply") + Moments{{"watch\nwalk UpgradeMerchant"}, {"wait 4"}},
         {"coins"}},
        {"FixedCoinOffer",
         Whole,
         offers + "--param EnableCoinMultiplierGauge=false",
         kArmed,
         offer,
         ForVideo("Multiply"),
         {"coins"}},
        {"VictoryGauge",
         InSteps,
         victoryGauge + "--param CoinsMultiplierFree=0",
         kArmed,
         kWin + Await("Multiply"),
         ForVideo("Multiply"),
         {}},
        {"VictoryGaugeForNothing", InSteps, victoryGauge, kArmed, kWin + Await("Multiply"), PaidBy("tap Multiply"), {}},
        // What these two buy ends with the game; their price must only not be taken again.
        {"PowerupForGems",
         Whole,
         "--param SlotCosts=0_1_10",
         "set gems 25\n" + AtLevel(5),
         choice,
         BoughtBy("buy Card_SHIELD"),
         {"gems"}},
        {"RunForGems",
         Whole,
         "--assets play/setups/paid_run",
         "set gems 60\n" + AtLevel(20),
         runEntry + Await("EnterForGems"),
         {{"buy EnterForGems"}, {"until run.inside == true within 3"}},
         {"gems"}},
        {"ArenaRecap",
         InSteps,
         "",
         arenaLevel,
         arena,
         Moments{{fallen + Await("Claim")}, {"tap Claim\nwait 0.7"}} + home,
         {"level"}},
        {"ArenaGauge",
         InSteps,
         "",
         arenaLevel,
         arena + fallen + Await("Multiply"),
         DuringVideo("Multiply") + Moments{{"watch"}, {"wait 0.9"}} + home,
         {}},
        {"RunRecap", Whole, "", AtLevel(20), "", Moments{{run}, {runRecap}, {"tap Claim"}} + home, {"coins"}},
        {"RunGauge",
         InSteps,
         "",
         AtLevel(20),
         run + runRecap,
         DuringVideo("Multiply") + Moments{{"watch"}, {"wait 0.9"}} + home,
         {}},
    };
}

std::vector<Way> ChestWays() {
    // Chests normally draw their amounts at random. Without the spread a chest opened after a
    // restart pays exactly what it paid in the undisturbed game, and the books can be compared to
    // the coin.
    const std::string exact = "--param TreasureChestCoinRandomPercentage=0 --param TreasureChestGemRandomPercentage=0 ";
    // The quotes around the value are for the shell, as the JSON holds spaces and quotes of its
    // own.
    const std::string twoVideos = exact + R"(--param 'RVChestConfiguration={"timerChestEnabled": true, )"
                                          R"("timerChestInitialTimer": 3, "timerChestRVThreshold": 2}')";
    const std::string rooms = "set level 4\n" + kTwoRooms;
    const std::string chest = "walk Chest_C1-1\nwait 1\n";
    const std::string claim = Press("Claim");
    // What a returning player does when the chest is ready but not yet claimed.
    const std::string fetch = chest + "tap Open" + claim;
    // What he does when one of the two videos has been watched: the count must have been saved, so
    // a single further video has to be enough.
    const std::string lastVideo = chest + "tap OpenNow\nwatch" + claim;
    // Goes for the chest from any state by trying all its buttons in turn. Attempts marks each
    // line as one that need not succeed, so those whose button is missing do no harm.
    const std::string anyhow = chest + "tap OpenNow\nwatch\ntap OpenNow\nwatch\ntap Open" + claim;
    const Patterns opened = {"OpenedChest/*"};
    // The clock counts in hours, so +0.06 is a little over three and a half minutes. A quit right
    // after StartTimer can be resumed by simply opening the chest, because a restart begins at the
    // date at which the last game ended, and by then the timer has run out.
    return {
        {"ChestByItsTimer",
         Once,
         exact,
         rooms,
         chest,
         Moments{{"tap StartTimer", fetch}, {"clock +0.06" + Press("OpenReady"), fetch}} + BoughtBy(claim),
         opened,
         {},
         anyhow},
        {"ChestForAVideo",
         Once,
         exact,
         rooms,
         chest,
         DuringVideo("OpenNow") + Moments{{"watch", fetch}} + BoughtBy(claim),
         opened,
         {},
         anyhow},
        {"ChestForTwoVideos",
         Once,
         twoVideos,
         rooms,
         chest,
         Moments{{"tap OpenNow\nwatch", lastVideo}, {Press("OpenNow") + "watch", fetch}} + BoughtBy(claim),
         opened,
         {},
         anyhow},
        {"ChestWithoutATimer", Once, exact + "--param RVChestConfiguration={}", rooms, chest,
         Moments{TooEarly("tap OpenChest")} + BoughtBy(claim), opened},
        {"ChestDoubled",
         Once,
         exact,
         rooms,
         chest + "tap OpenNow\nwatch" + Await("ClaimMore"),
         ForVideo("ClaimMore"),
         opened,
         {},
         chest + "tap Open" + Press("ClaimMore") + "watch"},
        {"ChestWithTheDrone",
         Whole,
         exact,
         AtLevel(11) + "set section Z2-2",
         "walk Chest_C2-1" + Press("OpenNow") + "watch",
         BoughtBy(claim),
         {"DroneData/IsUnlocked", "OpenedChest/*"}},
        {"ChestWithDroneParts",
         Whole,
         exact,
         AtLevel(20) + "set section Z3-3\nset section Z3-5",
         "walk Chest_C3-2" + Press("OpenNow") + "watch" + Await("ClaimMore"),
         ForVideo("ClaimMore"),
         {"DroneModulesData/*/Quantity", "OpenedChest/*"}},
        {"OfflineChests",
         InSteps,
         kQuiet + "--param EnableInterstitialOnLevelVictory=false --param NetworkReminderPackPopupLevelRequired=1",
         kArmed,
         "set product vip_subscription off\nnetwork off\nclock +0.05\n" + kWin +
             "until views has NetworkReminder within 15\nwait 3",
         {{"tap Claim\nwait 1"}, {claim}, {"wait 1" + claim + "wait 1.5" + Await("Claim")}, {claim}},
         {"NetworkReminderClaimCount"}},
    };
}

std::vector<Way> DailyWays() {
    const std::string twoRooms = AtLevel(6) + kTwoRooms;
    const std::string menu = "tap OpenMissions\nwait 0.5\n";
    const std::string calendar = menu + "tap CalendarTab\nwait 0.5\n";
    // Brings the calendar to the given day by collecting both rewards of every day before it, a
    // day apart. The seven buttons are used over and over: for day 10 the loop collects Day1 to
    // Day7 and then Day1 and Day2 again, so that Day3 is next. For day 1 it collects nothing.
    const auto onDay = [&](int number) {
        std::string script = AtLevel(6) + calendar + "clock +2\n";
        for (int day = 0; day < number - 1; ++day)
            script += fmt::format("collect Day{0}\ncollect VipDay{0}\nclock +24\nwait 0.5\n", day % 7 + 1);
        return script + "lobby";
    };
    const std::string mission = "MissionFinishedToday";
    // A mission's id is a text, so it is part of its path in the books, and a new mission shows as
    // another path. This is the receipt of NextMissionForAVideo. CalendarDrawnAmount may be cut
    // short before its amount is saved; going for it again must still end in the same books, so
    // the same amount has to be drawn.
    return {
        {"Mission", Once, kQuiet, twoRooms, menu, PaidBy("tap rooms_2/Foot/Collect"), {mission, "gems"}},
        {"MissionForDroneParts",
         Once,
         kQuiet + kLatePrizes,
         twoRooms,
         menu,
         PaidBy("tap parts/Foot/Collect"),
         {mission, "DroneModulesData/RIFLE/Quantity"}},
        {"MissionForASkin",
         Once,
         kQuiet + kLatePrizes,
         twoRooms,
         menu,
         BoughtBy("tap skin/Foot/Collect"),
         {mission, "PlayerSkinData/GALAXY/Unlocked"}},
        {"NextMissionForAVideo",
         Whole,
         kQuiet,
         twoRooms,
         menu + "collect rooms_2/Foot/Collect" + Await("SkipWait"),
         ForVideo("SkipWait"),
         {"ActiveMissions/*/MissionId=*"}},
        {"Achievement",
         Once,
         kQuiet,
         "set coins 500\n" + AtLevel(6) + "tap OpenInventory" + Press("Slot_RIFLE") + Press("Upgrade") +
             Press("Upgrade") + Press("Upgrade") + "lobby",
         menu + "tap AchievementsTab\nwait 0.5",
         PaidBy("tap tinkerer/Foot/Collect"),
         {"AchievementsData/tinkerer/Claimed", "coins"}},
        {"CalendarDay",
         Once,
         "",
         onDay(1),
         calendar,
         PaidBy("tap Day1"),
         {"DailyRewardData/0/ClaimedStandard", "coins"}},
        {"CalendarVipDay",
         Once,
         "",
         onDay(1),
         calendar,
         PaidBy("tap VipDay1"),
         {"DailyRewardData/0/ClaimedVIP", "gems"}},
        {"CalendarSkin",
         Once,
         "",
         onDay(7),
         calendar,
         BoughtBy("tap Day7"),
         {"DailyRewardData/6/ClaimedStandard", "PlayerSkinData/LAVA/Unlocked"}},
        {"CalendarDrawnAmount",
         Once,
         "",
         onDay(8),
         calendar,
         PaidBy("tap Day1"),
         {"DailyRewardData/0/ClaimedStandard", "coins"}},
        {"CalendarDroneParts",
         Once,
         "",
         onDay(10),
         calendar,
         PaidBy("tap Day3"),
         {"DailyRewardData/2/ClaimedStandard", "DroneModulesData/RIFLE/Quantity"}},
    };
}

std::vector<Way> WheelAndStreakWays() {
    const std::string paid = "--param WofFirstSpinFree=false ";
    const std::string gambler = "set gems 100\n" + AtLevel(8);
    const std::string wheel = "tap OpenWheel\nwait 1\n";
    // Uses up the first spin, so that the ways with it are audited on the prize of the second.
    const std::string earlierSpin = "tap Spin" + Press("Continue") + "wait 1\n";
    // Follows one spin from the tap until its Continue button has come. The prize is due from the
    // first moment on, while the wheel still turns: a quit there must end in the same books as
    // waiting.
    const auto spunBy = [](std::string script) {
        return Moments{{std::move(script)}, {"wait 6.3"}, {"wait 1.2"}, {"wait 0.9"}, {Await("Continue")}};
    };
    const Patterns spin = {"WheelSpinCountTotal"};
    // Ends in an equals sign, so each way adds its own reward, such as 40 or SKIN. With the gate
    // at 1 a single win earns it.
    const std::string gate =
        kQuiet + "--param WinStreakFirstLevel=0 --param WinStreakGates=1 --param WinStreakRewards=";
    const Moments streak = {{kWin}, {Press("Claim") + "wait 0.5"}, {"until state == LOBBY within 5\nwait 4"}};
    // The last field of these rows is the prize that a save may hold as owed. A start on such a
    // save must pay it, and CheckCrash adds it to what it expects. StreakLost has none: it first
    // wins a level to have a streak, and the loss of that streak is what must survive.
    return {
        {"FreeSpin", Whole, "", gambler, wheel, spunBy("tap Spin"), spin, {{"gems", 10}}},
        {"SpinForGems", Whole, paid, gambler, wheel, spunBy("tap Spin"), spin, {{"gems", 10}}},
        {"SpinForAVideo",
         Whole,
         paid + "--param SpinsCost=0",
         gambler,
         wheel,
         DuringVideo("Spin") + spunBy("watch"),
         spin,
         {{"gems", 10}}},
        {"SpinInTheBackground",
         Whole,
         paid,
         gambler,
         wheel,
         {{"tap Spin\nwait 1\npause on\nwait 5"},
          {"pause off\nfocus off\nwait 5"},
          {"focus on\nwait 4"},
          {Await("Continue")}},
         spin,
         {{"gems", 10}}},
        {"SpinForAPass",
         Whole,
         paid + "--assets play/setups/offers",
         kArmed + "set level 2\n" + kWin + Press("GetAll") + "watch\nlobby\n" + AtLevel(8),
         wheel,
         spunBy("tap Spin"),
         {"FreeWheelOfFortuneSpins"},
         {{"gems", 10}}},
        {"WheelSkin",
         Whole,
         "",
         gambler,
         wheel + earlierSpin,
         spunBy("tap Spin"),
         spin,
         {{"PlayerSkinData/CANDY/Unlocked", 1}}},
        {"WheelWeapon",
         Whole,
         "--param BestRewardSpin=1",
         gambler,
         wheel,
         spunBy("tap Spin"),
         spin,
         {{"AllWeaponData/UZI/Unlocked", 1}}},
        {"WheelUpgrade",
         Whole,
         kLatePrizes,
         gambler,
         wheel + earlierSpin,
         spunBy("tap Spin"),
         spin,
         {{"UpgradeLevels/PLAYER_SPEED", 1}}},
        {"StreakLost",
         Whole,
         kQuiet + "--param WinStreakFirstLevel=0",
         "set level 7\n" + kArmed + kWin + "lobby\nset immortal off\nset ceasefire on",
         "",
         {{"tap Start\nuntil state == GAMEOVER"}, {Await("NoThanks")}, {"lobby"}, {"wait 4"}},
         {"StreakCount"}},
        {"StreakGems", InSteps, gate + "40", kArmed, "", streak, {"StreakCount"}, {{"gems", 40}}},
        {"StreakSkin",
         InSteps,
         gate + "SKIN",
         kArmed,
         "",
         streak,
         {"StreakCount"},
         {{"PlayerSkinData/MILITARY_CHARACTER/Unlocked", 1}}},
        {"StreakWeapon",
         InSteps,
         gate + "WEAPON",
         kArmed,
         "",
         streak,
         {"StreakCount"},
         {{"AllWeaponData/THUNDER_HAMMER/Unlocked", 1}}},
    };
}

std::vector<Way> EventWays() {
    const std::string hunt = "--assets play/setups/short_hunt";
    const std::string hunting =
        "set gems 50\n" + AtLevel(2) + kArmed + "tap OpenHunt" + Press("StartForGems") + "lobby\n";
    // The short hunt is won with two levels. This leaves it one win before its end, and kWin after
    // it brings the prize.
    const std::string oneStepLeft = hunting + kWin + "lobby\n";
    // Also serves as the resume of HuntWon, since a prize that was won but not claimed must still
    // wait after a quit.
    const std::string huntPrize = Press("Claim") + "wait 4";
    const Patterns huntRuns = {"ZombieHuntSaveData/IsZombieHuntStarted"};
    const std::string offers = "--assets play/setups/offers ";
    // Wins the level of that index and stays at its end without going to the lobby, as that is
    // where the offer comes up. With the offers set-up, levels 0 to 3 bring the gift, the choice,
    // the three prizes and the timed offer.
    const auto afterLevel = [](int index) { return fmt::format("{}set level {}\n{}", kArmed, index, kWin); };
    const std::string timed = offers + "--param UserwiseDisplayRVPopup=false";
    // The way back to a timed offer from the lobby, for when its popup has been left.
    const std::string reopen = Press("OpenOffer") + "wait 0.6";
    // A restart begins in the lobby, where the announcement of the hunt is gone, so
    // HuntFromItsAnnouncement names another road for its second try. The timed offer pays at its
    // third video: TimedOfferStep covers the first, which must be counted, and TimedOffer has two
    // behind it and covers the last. The empty first moment of HuntPrize is the state before the
    // claim, kept once more so that a quit in front of the open prize is covered too.
    return {
        {"HuntForGems", Once, hunt, "set gems 50\n" + AtLevel(2), "tap OpenHunt\nwait 0.5",
         BoughtBy("buy StartForGems"), huntRuns},
        {"HuntForAVideo", Once, "--assets play/setups/video_hunt", AtLevel(12), "tap OpenHunt\nwait 0.5",
         ForVideo("StartForVideo"), huntRuns},
        {"HuntFromItsAnnouncement",
         Once,
         hunt,
         "set gems 50\nset level 1\n" + kArmed + kWin,
         Await("StartForGems") + "wait 1",
         BoughtBy("buy StartForGems"),
         huntRuns,
         {},
         "tap OpenHunt" + Press("StartForGems")},
        {"HuntFromItsOffer", Whole, hunt, "set level 2\n" + kArmed + kWin,
         "until views has ZombieHuntStartScreen within 15\nwait 1", BoughtBy("tap Continue"), huntRuns},
        {"HuntStep",
         InSteps,
         hunt,
         hunting,
         "",
         {{kWin}, {Press("Continue") + "until state == LOBBY"}, {"wait 4"}},
         {"level", "ZombieHuntSaveData/CurrentZombieHuntLevel"}},
        {"HuntWon",
         InSteps,
         hunt,
         oneStepLeft,
         "",
         {{kWin, huntPrize}, {Press("Continue") + "until state == LOBBY", huntPrize}, {huntPrize}},
         {"level"}},
        {"HuntPrize", Once, hunt, oneStepLeft + kWin, Await("ClaimMore"), Moments{TooEarly("")} + PaidBy("tap Claim"),
         huntRuns},
        {"HuntPrizeDoubled", Once, hunt, oneStepLeft + kWin, Await("ClaimMore"), ForVideo("ClaimMore"), huntRuns},
        {"GiftForAVideo",
         Whole,
         offers,
         afterLevel(0),
         "until views has AdaptiveRvPopup within 15\nwait 3",
         ForVideo("Claim"),
         {"FreePowerups", "coins", "gems"}},
        {"GiftOfGoods",
         Whole,
         kLatePrizes,
         afterLevel(0),
         "until views has AdaptiveRvPopup within 15\nwait 3",
         ForVideo("Claim"),
         {"PlayerSkinData/NINJA/Unlocked", "AllWeaponData/UZI/Unlocked", "ArenaFreeAccessCount"}},
        {"PowerupForAPass",
         Whole,
         offers,
         afterLevel(0) + "until views has AdaptiveRvPopup within 15" + Press("Claim") + "watch\nlobby\n" + AtLevel(5),
         "tap Start\ndeal SHIELD 2",
         BoughtBy("tap Card_SHIELD"),
         {"FreePowerups"}},
        {"ChoiceOfGems", Whole, offers, afterLevel(1), Await("Pick2") + "wait 2", ForVideo("Pick2"), {"gems"}},
        {"ChoiceOfATrial",
         Whole,
         offers,
         afterLevel(1),
         Await("Pick1") + "wait 2",
         ForVideo("Pick1"),
         {"CurrentWeapon=GRENADE_LAUNCHER", "Owed/TrialGames"}},
        {"OneOfThree", Whole, offers, afterLevel(2), Await("GetOne") + "wait 2", PaidBy("tap GetOne"), {"coins"}},
        {"AllOfThree",
         Whole,
         offers,
         afterLevel(2),
         Await("GetAll") + "wait 2",
         ForVideo("GetAll"),
         {"coins", "gems", "FreeWheelOfFortuneSpins"}},
        {"TimedOfferOfAnAlly",
         Once,
         kLatePrizes + " --param UserwiseDisplayRVPopup=false",
         afterLevel(1) + Await("Watch") + "lobby",
         reopen,
         ForVideo("Watch"),
         {"IsBotFree"}},
        {"TimedOfferStep",
         Whole,
         timed,
         afterLevel(3),
         Await("Watch") + "wait 2",
         ForVideo("Watch"),
         {"IAPUserWiseData/RVSwatched"}},
        {"TimedOffer",
         Once,
         timed,
         afterLevel(3) + Press("Watch") + "watch" + Press("Watch") + "watch\nlobby",
         reopen,
         ForVideo("Watch"),
         {"IAPUserWiseData/RVSwatched", "gems"}},
    };
}

// The name of a way becomes both the name of its test and its folder, so it must be unique among
// all groups and made of letters and digits.
std::vector<Way> Ways() {
    std::vector<Way> ways;
    for (const auto& group : {BaseWays(), ArmouryWays(), ShopWays(), LevelWays(), ChestWays(), DailyWays(),
                              WheelAndStreakWays(), EventWays()})
        ways.insert(ways.end(), group.begin(), group.end());
    return ways;
}

bool Matches(const std::string& path, const Patterns& patterns) {
    return std::ranges::any_of(
        patterns, [&](const std::string& pattern) { return fnmatch(pattern.c_str(), path.c_str(), 0) == 0; });
}

Books Only(Books books, const Patterns& patterns) {
    std::erase_if(books, [&](const auto& entry) { return !Matches(entry.first, patterns); });
    return books;
}

// A path missing on one side counts as 0, and a sum of 0 is removed, in keeping with the rule that
// books hold no zeros. Without that removal equal books would leave zeros behind and not compare
// as empty.
Books Sum(Books books, const Books& other, double factor = 1) {
    for (const auto& [path, amount] : other)
        books[path] += factor * amount;
    std::erase_if(books, [](const auto& entry) { return entry.second == 0; });
    return books;
}

/// Empty when they agree, and otherwise short enough to read.
Books Surplus(const Books& books, const Books& expected) {
    // A positive amount is too much and a negative one is missing: 70 coins against an expected 70
    // coins and 5 gems leave gems at -5.
    return Sum(books, expected, -1);
}

// Walks objects and arrays alike; an array gives its indices as keys, which is where paths such as
// "DailyRewardData/0/ClaimedStandard" come from. Values that are false, null, zero or empty texts
// match no branch and are left out.
void Enter(Books& books, const std::string& path, const json& value) {
    if (value.is_structured()) {
        for (const auto& [key, member] : value.items())
            Enter(books, path.empty() ? key : fmt::format("{}/{}", path, key), member);
    } else if (value.is_string() && !value.get<std::string>().empty()) {
        // The text goes into the path, as amounts are numbers. A changed text therefore shows as
        // one entry gone and another come.
        books[path + "=" + value.get<std::string>()] = 1;
    } else if (value == true || (value.is_number() && value != 0)) {
        books[path] = value.is_number() ? value.get<double>() : 1;
    }
}

// Puts four parts of the save into one flat book: the game's own data and the wallet at the top,
// the level under "level" and the unpaid prizes under "Owed". The other parts must exist, or at()
// throws, while a save that owes nothing may lack the last. It serves both for a stored file and
// for the save that the driver prints.
Books EverythingIn(const json& save) {
    const json& modules = save.at("QuillLibSaveData").at("Preferences");
    Books books;
    Enter(books, "", save.at("GameSaveData"));
    Enter(books, "", modules.at("ItemSystemSaveData").at("Inventory").at("m_wallet"));
    Enter(books, "level", modules.at("LevelSaveData").at("Level"));
    Enter(books, "Owed", modules.value("OwedPrizes", json()));
    // The part from the equals sign on is cut off before matching, so that a clock stored as text
    // is recognised by its path as well.
    std::erase_if(books,
                  [](const auto& entry) { return Matches(entry.first.substr(0, entry.first.find('=')), kClocks); });
    return books;
}

// Turns the books of a save into those that the next start should show. With 20 coins and 30
// unpaid ones, coins becomes 50. The debt's own entry stays, but it is not among the possessions
// that are audited. Prizes of the wheel and the streak are not settled here, as what they are
// worth depends on the way.
Books Settled(Books books) {
    for (const auto& [debt, account] : kDebts) {
        if (const auto owed = books.find(debt); owed != books.end())
            books[account] += owed->second;
    }
    // The streak has been lost but the save still holds its old count, which the next start
    // clears.
    if (books.contains("Owed/IsStreakLost"))
        books.erase("StreakCount");
    return books;
}

// Marks every line as an attempt. After a restart the prize is often taken already, so a button of
// the approach can be missing without that being a mistake.
std::string Attempts(const std::string& script) {
    std::string attempts;
    std::istringstream lines(script);
    for (std::string line; std::getline(lines, line);)
        attempts += line.empty() ? "" : "attempt " + line + "\n";
    return attempts;
}

// SetUp plays the way once without a break and leaves a folder with a save for each moment and
// each manner of ending. The checks then read such a save from its file, start the game on it, and
// compare the two with each other and with the undisturbed books.
class Ledger : public testing::TestWithParam<Way> {
protected:
    /// The books as a start shows them, once the player has resumed, and once he has gone for it again.
    struct Restart {
        Books atStart, resumed, afterAgain;
    };

    // Skipping here also keeps the test's body from running, so it does not look for saves that
    // were never made.
    void SetUp() override {
        if (kIsSanitized && !Matches(m_way.name, kSanitizedWays))
            GTEST_SKIP() << "too slow under the sanitizers";
        PlayUndisturbed();
    }

    // A quit gives the game time to settle, so it must lose nothing: what has been paid is there
    // in full after the restart and the resume, whatever the kind of the way.
    void CheckQuit(std::size_t index) {
        SCOPED_TRACE("by a quit");
        const Moment& moment = m_way.moments[index];
        // Later starts add to the same map, which leaves references to its entries valid.
        const Restart& restart = StartOn(Stored(fmt::format("quit{}", index)), moment.resume);
        EXPECT_EQ(Surplus(restart.resumed, moment.isTooEarly ? m_quitBefore : m_after), Books{});
        CheckPaidOnce(restart);
    }

    // A crash may lose the last moments, so the books may still be those from before. What it must
    // not do is show something that the save does not hold, or leave a payment half made where
    // that is not allowed.
    void CheckCrash(const std::string& folder) {
        SCOPED_TRACE("by a crash: " + folder);
        // The save must be read before the start, because the restarted game plays on in this very
        // folder and overwrites it.
        const Save save = Stored(folder);
        const Restart& restart = StartOn(save, "");
        const Books& books = restart.atStart;
        // These two debts name a prize and not an amount, so the way itself says what they are
        // worth.
        const bool owes = !Only(save.entries, {"Owed/WheelRewardId=*", "Owed/StreakGate"}).empty();
        EXPECT_EQ(Surplus(books, Sum(Audited(save.entries), owes ? m_way.owed : Books{})), Books{})
            << "beyond the save";
        CheckPaidOnce(restart);
        // Asks for the last moment alone: with four moments these are crash3 and unfocused3. By
        // then a prize paid for with a video must be in the save even without a quit, as the
        // player cannot be asked to watch again.
        if (EndsWithVideo() && folder.ends_with(std::to_string(m_way.moments.size() - 1))) {
            EXPECT_EQ(Surplus(books, m_after), Books{}) << "a video was watched for this";
        }
        // Nothing was paid and nothing was taken, which a crash may do. Books of any other state
        // go on to the check for their kind; a Once way has been through its own check above.
        if (books == m_before)
            return;
        if (m_way.kind == Whole)
            EXPECT_EQ(Surplus(books, m_after), Books{}) << "neither all nor nothing";
        else if (m_way.kind == InSteps)
            CheckPartPaid(books);
    }

private:
    struct Save {
        std::string folder;
        Books entries;
    };

    // Each print gives one line of JSON, which Play turns into one set of books. So the number of
    // audits in a script is the number of books that come back.
    static constexpr const char* kAudit = "\nprint save date\n";

    // Plays the whole way in one game and gathers the three books that all checks compare with:
    // before it, after it, and after a quit just before it.
    void PlayUndisturbed() {
        // Losing focus saves, so that a crash can go back no further than the approach.
        std::string script =
            fmt::format("set tutorial done\nlobby\n{}\nwait 1\n{}\nfocus off\nfocus on{}keep \"{}\" quit\n",
                        m_way.setUp, m_way.approach, kAudit, Folder("before"));
        for (std::size_t i = 0; i < m_way.moments.size(); ++i) {
            // Keeping a save does not end the game, so one run leaves all the copies. Folder("")
            // ends in a slash, and the name of the copy can follow it directly.
            script +=
                fmt::format("{0}\nkeep \"{1}crash{2}\"\nkeep \"{1}unfocused{2}\" unfocused\nkeep \"{1}quit{2}\" quit\n",
                            m_way.moments[i].script, Folder(""), i);
        }
        // The script holds two audits: the one after the approach and the one after the last
        // moment.
        const std::vector<Books> audits = Play("undisturbed", script + kAudit);
        m_before = audits.at(0);
        m_after = audits.at(1);
        // It differs where something was won already, such as a recap's pay before its gauge.
        m_quitBefore = Audited(Stored("before").entries);
        // Without this a way whose buttons no longer pay anything would pass every check, as its
        // books would all be equal. A failure here also keeps the test's body from running.
        ASSERT_NE(m_quitBefore, m_after) << "nothing was paid";
        // Each receipt has to change by itself, so a pattern that matches nothing is found at
        // once.
        for (const std::string& receipt : m_way.receipts)
            ASSERT_NE(Only(m_before, {receipt}), Only(m_after, {receipt})) << receipt << " is no receipt";
    }

    /// Whether a video was the last that he had to do for it.
    bool EndsWithVideo() const {
        // Looks for the last "watch" in all the scripts and for a tap after it. A plain ForVideo
        // has none and counts. The gold does not, as its Claim is tapped after the video. A button
        // called Watch is not mistaken for the command, because the case differs.
        std::string script;
        for (const Moment& moment : m_way.moments)
            script += moment.script + "\n";
        const std::size_t video = script.rfind("watch");
        return video != std::string::npos && script.find("tap", video) == std::string::npos;
    }

    // Going for it again must change nothing where it was paid already, and pay in full where it
    // was not, so both end in the same books.
    void CheckPaidOnce(const Restart& restart) const {
        if (m_way.kind == Once) {
            EXPECT_EQ(Surplus(restart.afterAgain, m_after), Books{}) << "after going for it again";
        }
    }

    /// No more than the whole, and no money that could be earned again.
    void CheckPartPaid(const Books& books) const {
        // Both are changes since before the way. If the whole is 30 coins, a part of 10 passes,
        // while 40 fails as too much and -5 for its sign. A path that the whole does not change
        // reads as 0 here, so any change to it fails too.
        Books whole = Surplus(m_after, m_before);
        Books part = Surplus(books, m_before);
        part.erase(kDebts.at("Owed/HuntStep")); // The prize takes the steps away.
        for (const auto& [path, amount] : part)
            EXPECT_TRUE(amount * whole[path] > 0 && std::abs(amount) <= std::abs(whole[path]))
                << path << ": " << amount;
        // The first receipt is the mark that the prize is taken. If a save held the money without
        // that mark, the next start would offer the prize again. So once there is money in the
        // part, the receipt must already have its final value.
        if (!Only(part, {"coins", "gems"}).empty() && !m_way.receipts.empty()) {
            EXPECT_EQ(Only(Surplus(books, m_after), {m_way.receipts.front()}), Books{}) << "money without its receipt";
        }
    }

    /// Starting is what takes the time, and most moments leave a save that another has left already.
    const Restart& StartOn(const Save& save, const std::string& resume) {
        // The key is the content of the save and what the player does next, not the folder.
        // Moments with equal books and the same resume share one start, played on the folder that
        // came first.
        const auto [known, isNew] = m_restarts.try_emplace({save.entries, resume});
        if (isNew) {
            // Three audits: after the start, after the resume, and after the second try. They fill
            // the fields of Restart in that order, and the final command checks that the game can
            // still be played.
            const std::vector<Books> audits =
                Play(save.folder, fmt::format("wait 1{0}{1}\nwait 0.5{0}{2}wait 0.5{0}playable\n", kAudit, resume,
                                              Attempts(Again())));
            known->second = {audits.at(0), audits.at(1), audits.at(2)};
        }
        return known->second;
    }

    // Only a Once way is gone for again, by its own script if it has one and otherwise by the
    // approach and all its moments. For the other kinds a second try would rightly pay or buy once
    // more, an upgrade's next level for example, so this stays empty for them.
    std::string Again() const {
        if (m_way.kind != Once || !m_way.again.empty())
            return m_way.again;
        std::string script = m_way.approach;
        for (const Moment& moment : m_way.moments)
            script += "\n" + moment.script;
        return script;
    }

    /// Plays on the data folder of that name, from the date at which the last game ended.
    std::vector<Books> Play(std::string_view folder, const std::string& script) {
        // The script goes in through standard input, which the dash stands for. A driver that ends
        // with an error throws, so no check goes on with missing books.
        const ProcessResult result = RunShell(
            fmt::format("holdfast_playtest --data-dir '{}' --date {} {} -", Folder(folder), m_date, m_way.options),
            script);
        if (result.status != 0)
            throw std::runtime_error(result.errors);
        std::vector<Books> audits;
        std::istringstream lines(result.output);
        // Every line of output must be a status in JSON. Its date is kept for the next start, so
        // that the clock does not run backwards between games and timers from the undisturbed one
        // have run out.
        for (std::string line; std::getline(lines, line);) {
            const json status = json::parse(line);
            audits.push_back(Audited(EverythingIn(status.at("save"))));
            m_date = status.at("date");
        }
        return audits;
    }

    /// Read from the file, without the game.
    Save Stored(const std::string& folder) const {
        // The settings may hold comments, which the last argument lets the parser skip. The key
        // comes from there too, so the test follows the one that the settings name.
        const json settings =
            json::parse(Files::Read(Files::ProgramFolder() / "assets/settings/save.json").value(), nullptr, true, true);
        const SaveStore store({SaveStore::Encryption::AES, settings.at("m_encryptionKey")});
        const std::string bytes = Files::Read(m_folder / folder / "saves/SaveSlot_default.sav").value();
        // Debts are settled here because a start shows them as paid already, and the two are to be
        // compared.
        return {folder, Settled(EverythingIn(json::parse(store.Decode(bytes))))};
    }

    // A path that is both a possession and a receipt is counted once, as merge leaves an entry
    // that is already there alone.
    Books Audited(const Books& entries) const {
        Books books = Only(entries, kPossessions);
        books.merge(Only(entries, m_way.receipts));
        return books;
    }

    std::string Folder(std::string_view name) const { return (m_folder / name).string(); }

    const Way& m_way = GetParam();
    // Each way has a folder of its own, so the saves of one cannot turn up in another.
    const fs::path m_folder = Files::DataFolder() / m_way.name;
    // Where the first game begins. Play moves it on with each status it reads.
    std::string m_date = "2026-03-02T09:00";
    Books m_before, m_quitBefore, m_after;
    std::map<std::pair<Books, std::string>, Restart> m_restarts;
};

// The copies of each moment are checked in turn. The trace gives the moment and its script, so
// that a failure can be told apart from the others of the same way.
TEST_P(Ledger, BalancesAfterAQuitOrACrash) {
    const Moments& moments = GetParam().moments;
    for (std::size_t i = 0; i < moments.size(); ++i) {
        SCOPED_TRACE(fmt::format("cut short at moment {}, after: {}", i, moments[i].script));
        CheckQuit(i);
        if (kIsSanitized)
            continue;
        CheckCrash(fmt::format("crash{}", i));
        CheckCrash(fmt::format("unfocused{}", i));
    }
}

INSTANTIATE_TEST_SUITE_P(, Ledger, testing::ValuesIn(Ways()), [](const auto& row) { return row.param.name; });

} // namespace
