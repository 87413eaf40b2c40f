// Nothing is lost and nothing is paid twice. Each way of paying or being paid is played once undisturbed, and then cut
// short at several moments, by a quit and by a crash. The books after the next start are held against the first run's.

#include "support/process.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <unistd.h>

namespace fs = std::filesystem;
using nlohmann::json;

namespace {

constexpr bool kIsSanitized = __has_feature(address_sanitizer) || __has_feature(thread_sanitizer);

struct Moment {
    std::string script;      ///< Leads here from the moment before.
    std::string resume = {}; ///< What a player who has quit here does to fetch what still waits for him.
};

struct Way {
    std::string name;
    std::string options = {};
    std::string save;                  ///< Makes the save from which every run starts.
    std::string approach;              ///< Leads to just before the payment.
    std::vector<Moment> moments;       ///< All is settled by the last.
    std::vector<std::string> receipts; ///< What in GameSaveData holds the goods, or says that the prize is taken.
};

void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

std::vector<Way> Ways() {
    const std::string quiet =
        "--param RatingPopupEnabled=false --param WofEnabled=false --param EnableBonusLevel=false "
        "--param PowerupsEnabled=false --param ZombieHuntConfiguration={} ";
    const std::string offers = "--assets play/setups/offers ";
    const std::string hunt = "--assets play/setups/short_hunt";
    const std::string chests = "--param TreasureChestCoinRandomPercentage=0 --param TreasureChestGemRandomPercentage=0";
    const std::string armed = "set weapon minigun 15\n";
    const std::string win = "set immortal on\ntap Start\nfight\n";
    const std::string shop = "tap OpenShop\nwait 0.5";
    const std::string merchant = "walk WeaponMerchant\nuntil buttons has Upgrade within 3\nwait 1";
    const std::string chestRooms = "set level 4\nset section Z1-2\nset section Z1-3";
    const std::string claim = "until buttons has Claim within 10\nwait 1\ntap Claim\n";
    const std::string huntRunning = armed + "set level 2\nrestart\n" + win +
                                    "until views has ZombieHuntStartScreen within 10\nwait 0.5\ntap Continue\nlobby\n";
    const std::string arena = "tap Start\nuntil buttons has EnterArena within 2\ntap EnterArena\n"
                              "until state == INGAME within 3\nuntil arena.coins > 0\nset ceasefire on";
    const std::string run = "tap OpenInfiniteMode\nuntil buttons has Normal within 2\ntap Normal\n"
                            "until buttons has EnterFree within 2\nwait 0.5\ntap EnterFree\n"
                            "until run.inside == true within 3\nuntil buttons has Choice1\nwait 1\ntap Choice1\n"
                            "set ceasefire on";
    const std::string runRecap = "until views has InfiniteModeRecap within 90\nwait 1.5";
    const std::string again = "restart";
    // A reward is cut short as it is granted, with its coins in the air, and once they have landed.
    const auto paidBy = [](std::string script) {
        return std::vector<Moment>{{std::move(script)}, {"wait 0.9"}, {"wait 4"}};
    };
    const auto boughtBy = [](std::string script) { return std::vector<Moment>{{std::move(script)}, {"wait 1.5"}}; };

    return {
        {"Room",
         "",
         "set coins 100",
         "",
         {{"walk Station_Z1-3\nuntil coins < 100 within 2", "walk Station_Z1-3\nwait 3"},
          {"until coins == 70 within 3"},
          {"wait 2"}},
         {"SectionData/Z1-3/Unlocked"}},
        {"RoomForAVideo",
         "--param EnableSectionRV=true --param SectionRVMinLevel=0 --param SectionRVProbability=1",
         "set coins 3",
         "walk Station_Z1-2\nuntil views has SectionRV within 2\nwait 1",
         boughtBy("tap Claim\nwatch"),
         {"SectionData/Z1-2/Unlocked"}},
        {"PlayerUpgrade",
         "",
         "set section Z1-2\nset section Z1-3\nset section Z1-4\nset section Z1-5",
         "walk UpgradeMerchant\nuntil buttons has Health/Action/Upgrade within 2\nwait 0.5",
         boughtBy("tap Health/Action/Upgrade"),
         {"UpgradeLevels/PLAYER_HEALTH"}},
        {"WeaponUpgrade",
         "",
         "set level 1\nset section Z1-2",
         merchant,
         boughtBy("tap Upgrade"),
         {"AllWeaponData/RIFLE/Level"}},
        {"GoldenWeapon",
         "",
         "set level 1\nset section Z1-2\nset weapon rifle 15\nset gems 500",
         merchant,
         boughtBy("tap Upgrade"),
         {"AllWeaponData/RIFLE/IsGolden"}},
        {"Weapon",
         "",
         "set level 1\nset section Z1-3\nset gems 50",
         "walk Pedestal_SHOTGUN\nwait 1",
         boughtBy("tap Unlock"),
         {"AllWeaponData/SHOTGUN/Unlocked"}},
        {"Skin",
         "--param PremiumPlayerSkinCost=500",
         "set level 1\nset section Z1-3\nset gems 510",
         "walk SkinCircle\nuntil buttons has Skin_KNIGHT within 2\nwait 0.5\ntap Skin_KNIGHT\nwait 0.5",
         boughtBy("tap UnlockSkin"),
         {"PlayerSkinData/KNIGHT/Unlocked"}},
        {"Trap",
         "",
         "set level 11",
         "walk Spot_P2-1/Sign\nuntil buttons has BuildSpikes within 2\nwait 0.5",
         boughtBy("tap BuildSpikes"),
         {"TrapSectionData/P2-1"}},
        {"DroneParts",
         "",
         "set level 20\nrestart\nset section Z3-3",
         "walk DroneMerchant\nuntil buttons has Offer2 within 1\nwait 0.5",
         boughtBy("tap Offer2"),
         {"DroneModulesData", "LastDroneModuleSellableInfos/1/Sold"}},
        {"DealForAWeapon",
         "--assets play/setups/deals",
         "set level 4\nset section Z1-3\nset gems 100",
         shop,
         boughtBy("tap Deal_uzi"),
         {"AllWeaponData/UZI/Unlocked"}},
        {"DealForCoins",
         "--assets play/setups/deals",
         "set level 4\nset section Z1-3\nset gems 100",
         shop,
         paidBy("tap Deal_coins_pouch"),
         {"ActiveDailyDeals"}},
        {"LevelPay", "", armed, "", {{win}, {"until state == LOBBY"}, {"wait 0.7"}, {"wait 4"}}, {}},
        {"LevelGauge",
         quiet + "--param FirstRVMinimumLevel=0",
         armed,
         win + "until buttons has Continue\nwait 1\ntap Continue\nuntil views has RVCoins within 10\nwait 3",
         paidBy("tap Multiply\nwatch"),
         {}},
        {"GemsForAVideo", "", "set level 4", shop, paidBy("tap FreeGems\nwatch"), {"TotalFreeGemsRV"}},
        {"Bubble",
         "",
         "set level 6\nset coins 0\nset section Z1-2",
         "wait 60\nwalk WeaponMerchant within 4\nuntil views has BubbleScreen within 1\nwait 1",
         paidBy("tap Bubble\nwatch"),
         {}},
        {"Chest",
         chests,
         chestRooms,
         "walk Chest_C1-1\nwait 1",
         {{"tap OpenNow\nwatch", "walk Chest_C1-1\nwait 1\ntap Open\n" + claim}, {claim}, {"wait 2"}},
         {"OpenedChest"}},
        {"ChestDoubled",
         chests,
         chestRooms,
         "walk Chest_C1-1\nwait 1\ntap OpenNow\nwatch\nuntil buttons has ClaimMore within 5\nwait 1",
         boughtBy("tap ClaimMore\nwatch"),
         {"OpenedChest"}},
        {"OfflineChests",
         quiet + "--param EnableInterstitialOnLevelVictory=false --param NetworkReminderPackPopupLevelRequired=1",
         armed,
         "set product vip_subscription off\nnetwork off\nclock +0.05\n" + win +
             "until views has NetworkReminder within 15\nwait 3",
         {{"tap Claim\nwait 1"}, {claim}, {"wait 1\n" + claim + "wait 1.5\nuntil buttons has Claim"}, {claim}},
         {"NetworkReminderClaimCount", "PlayerSkinData"}},
        {"Mission",
         quiet,
         "set level 6\nrestart\nwalk Station_Z1-3\nwait 3\nwalk Station_Z1-2\nwait 3",
         "tap OpenMissions\nwait 0.5",
         paidBy("tap rooms_2/Foot/Collect"),
         {"MissionFinishedToday"}},
        {"Calendar",
         "",
         "set level 6",
         "tap OpenMissions\nwait 0.5\ntap CalendarTab\nwait 0.5",
         paidBy("tap Day1"),
         {"DailyRewardData/0/ClaimedStandard"}},
        {"Wheel",
         "--param WofFirstSpinFree=false",
         "set level 8\nset gems 100",
         "tap OpenWheel\nwait 1",
         {{"tap Spin", again}, {"wait 6.3"}, {"until gems > 80 within 5"}, {"wait 3"}},
         {"WheelSpinCountTotal"}},
        {"Streak",
         quiet + "--param WinStreakGates=1 --param WinStreakRewards=40",
         armed + "set level 10",
         "",
         {{win, again}, {claim + "wait 0.5"}, {"until state == LOBBY within 5\nwait 4"}},
         {"StreakCount"}},
        {"HuntStart",
         hunt,
         "set level 2\nset gems 50",
         "tap OpenHunt\nwait 0.5",
         boughtBy("tap StartForGems"),
         {"ZombieHuntSaveData/IsZombieHuntStarted"}},
        {"HuntStep",
         hunt,
         huntRunning,
         "",
         {{win}, {"until buttons has Continue\nwait 1\ntap Continue\nuntil state == LOBBY"}, {"wait 4"}},
         {"ZombieHuntSaveData/CurrentZombieHuntLevel"}},
        {"HuntPrize",
         hunt,
         huntRunning + win + "lobby\n" + win,
         "until buttons has ClaimMore within 12\nwait 1",
         {{"", claim + "wait 4"}, {"tap Claim"}, {"wait 0.9"}, {"wait 4"}},
         {"ZombieHuntSaveData/IsZombieHuntStarted"}},
        {"VideoEvent",
         offers,
         armed,
         win + "until views has AdaptiveRvPopup within 15\nwait 3",
         paidBy("tap Claim\nwatch"),
         {"FreePowerups"}},
        {"TimedOffer",
         offers + "--param UserwiseDisplayRVPopup=false",
         armed + "set level 3\n" + win +
             "until views has AdaptiveIAPVSRVPopup within 15\nwait 0.6\ntap Watch\nwatch\nwait 1\ntap Watch\nwatch",
         "until buttons has OpenOffer within 3\nwait 0.5\ntap OpenOffer\nwait 0.6",
         paidBy("tap Watch\nwatch"),
         {"IAPUserWiseData/rewards"}},
        {"PiggyBank",
         quiet,
         "set level 6",
         "tap OpenPiggyBank\nwait 0.5",
         paidBy("tap EmptyPiggyBank"),
         {"PiggyBankStageIndex"}},
        {"ArenaRecap",
         "",
         armed + "set level 7",
         arena,
         {{"until state == VICTORY within 90\nuntil buttons has Claim within 10\nwait 1"},
          {"tap Claim\nwait 0.7"},
          {"until state == LOBBY within 10\nwait 2"}},
         {}},
        {"ArenaGauge",
         "",
         armed + "set level 7",
         arena + "\nuntil state == VICTORY within 90\nuntil buttons has Multiply within 10\nwait 1",
         {{"tap Multiply\nwatch"}, {"until state == LOBBY within 10\nwait 2"}},
         {}},
        {"RunRecap",
         "",
         "set level 20",
         run,
         {{runRecap}, {"tap Claim"}, {"until state == LOBBY within 10\nwait 2"}},
         {}},
        {"RunGauge",
         "",
         "set level 20",
         run + "\n" + runRecap,
         {{"tap Multiply\nwatch"}, {"until state == LOBBY within 10\nwait 2"}},
         {}},
    };
}

/// What the player owns, as far as one way of paying touches it.
struct Books {
    json wallet;
    json receipts;

    bool operator==(const Books&) const = default;
};

void PrintTo(const Books& books, std::ostream* out) {
    *out << books.wallet << books.receipts;
}

class Ledger : public testing::TestWithParam<Way> {
protected:
    static constexpr std::string_view kAudit = "\nprint coins gems tokens level save\n";

    void SetUp() override {
        if (kIsSanitized)
            GTEST_SKIP() << "too slow under the sanitizers";
        fs::create_directories(m_folder);
    }

    void TearDown() override { fs::remove_all(m_folder); }

    std::string Folder(std::string_view name) const { return (m_folder / name).string(); }

    std::string SaveIn(std::string_view folder) const {
        std::ifstream file(m_folder / folder / "saves/SaveSlot_default.sav", std::ios::binary);
        EXPECT_TRUE(file.is_open());
        return {std::istreambuf_iterator<char>(file), {}};
    }

    /// Plays on the data folder of that name, so many minutes into the hour, and returns the books of each audit.
    std::vector<Books> Play(std::string_view folder, int minute, const std::string& script) const {
        const ProcessResult result =
            RunShell(fmt::format("holdfast_playtest --data-dir '{}' --date 2026-03-02T09:{:02} {} -", Folder(folder),
                                 minute, GetParam().options),
                     script);
        if (result.status != 0)
            throw std::runtime_error(result.errors + script);
        std::vector<Books> audits;
        std::istringstream lines(result.output);
        for (std::string line; std::getline(lines, line);) {
            json status = json::parse(line);
            Books& books = audits.emplace_back();
            for (const char* currency : {"coins", "gems", "tokens"})
                books.wallet[currency] = status.at(currency);
            books.receipts["level"] = status.at("level");
            for (const std::string& path : GetParam().receipts)
                books.receipts[path] = status[json::json_pointer("/save/GameSaveData/" + path)];
        }
        return audits;
    }

    std::vector<Books> PlayOnCopy(std::string_view folder, const std::string& script) const {
        fs::copy(Folder("start"), Folder(folder), fs::copy_options::recursive);
        return Play(folder, 10, script);
    }

    Books BooksAfterStart(std::string_view folder, const std::string& resume = {}) const {
        return Play(folder, 20, fmt::format("wait 0.5\n{}\nwait 0.5{}", resume, kAudit)).at(0);
    }

private:
    fs::path m_folder = fs::temp_directory_path() / fmt::format("holdfast_ledger_{}_{}", getpid(), GetParam().name);
};

TEST_P(Ledger, BalancesAfterAQuitOrACrash) {
    const Way& way = GetParam();
    Play("start", 0, fmt::format("set tutorial done\n{}\n", way.save));

    // Losing focus saves, so that a crash can go back no further than the approach.
    std::string script = fmt::format("wait 1\n{}\nfocus off\nfocus on{}", way.approach, kAudit);
    std::string undisturbed = script;
    for (std::size_t i = 0; i < way.moments.size(); ++i)
        undisturbed += fmt::format("{}\nkeep \"{}\"\n", way.moments[i].script, Folder(fmt::format("crash{}", i)));
    const std::vector<Books> audits = PlayOnCopy("undisturbed", undisturbed.append(kAudit));
    const Books& before = audits.at(0);
    const Books& after = audits.at(1);
    ASSERT_NE(before, after) << "nothing was paid";
    for (const std::string& path : way.receipts)
        ASSERT_NE(before.receipts.at(path), after.receipts.at(path)) << path << " is no receipt";

    std::set<std::string> savesSeen;
    for (std::size_t i = 0; i < way.moments.size(); ++i) {
        const Moment& moment = way.moments[i];
        SCOPED_TRACE(fmt::format("moment {}, after: {}", i, moment.script));
        script += moment.script + "\n";
        const bool isLast = i + 1 == way.moments.size();
        const std::string quit = isLast ? "undisturbed" : fmt::format("quit{}", i);
        if (!isLast)
            PlayOnCopy(quit, script);
        EXPECT_EQ(BooksAfterStart(quit, moment.resume), after) << "after a quit";

        // A crash may take back what no save held. But money that has moved has its receipt, and cannot move again.
        const std::string crash = fmt::format("crash{}", i);
        if (!savesSeen.insert(SaveIn(crash)).second)
            continue;
        const Books crashed = BooksAfterStart(crash);
        for (const auto& [currency, balance] : crashed.wallet.items()) {
            const auto [least, most] = std::minmax(before.wallet.at(currency), after.wallet.at(currency));
            EXPECT_TRUE(least <= balance && balance <= most) << balance << ' ' << currency << " after a crash";
        }
        if (crashed.wallet != before.wallet) {
            EXPECT_EQ(crashed.receipts, after.receipts) << "after a crash";
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, Ledger, testing::ValuesIn(Ways()), [](const auto& row) { return row.param.name; });

} // namespace
