/*
 * Shops as a player would between fights. Each turn lists afresh what is on sale from the scene
 * and the save, chooses one offer, walks to it and pays, until no offer is chosen; then the
 * strongest weapon and the best drone module are fitted. A purchase counts only when the offer has
 * gone from a new list, and for a button also when the balance has fallen, not because a tap was
 * made. Tastes are drawn once and remembered, so that offers rank alike from one listing to the
 * next.
 */
#include "shopper.h"

#include "buttons.h"
#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "driver.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/scene/scene.h"
#include "floor_map.h"
#include "pilot.h"
#include "screens/drone/drone_module_merchant_trigger.h"
#include "screens/weapons/weapon_card.h"
#include "wallet.h"
#include "world/base/manual_section_unlocker.h"
#include "world/base/section.h"
#include "world/base/section_unlocker.h"
#include "world/defences/npc_shooter_holder.h"
#include "world/defences/turret_holder.h"
#include "world/defences/turret_stats.h"
#include "world/drones/drone_manager.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

#include <nlohmann/json.hpp>

namespace {

// A price is divided by its worth, so a higher worth makes an offer look cheaper. With neutral
// tastes a room for 300 weighs 100 and goes before a turret for 180, which weighs 120.
constexpr float kRoomWorth = 3;
constexpr float kBuildWorth = 1.5f;
constexpr float kWeaponLevelWorth = 1.6f;
constexpr float kDronePartsWorth = 1.3f;
constexpr int kGemsKeptForWeapons = 10; ///< He gives a gem for drone parts only when he has this many.
// A taste is a factor around 1: this spread allows 0.7 to 1.3, and the one for weapons 0.92 to
// 1.08.
constexpr float kTasteSpread = 0.3f;
constexpr float kWeaponTasteSpread = 0.08f;
constexpr int kWeaponBudgetPerLevel = 80;
constexpr float kGainPerWeaponLevel = 0.45f;
constexpr float kGradePerRootOfGems = 0.115f;
constexpr float kWorthTheGems = 1.05f; ///< By how much a new weapon must beat the best that he has.
/// These come with the packs, whatever price they bear.
constexpr WeaponType kGifts[] = {WeaponType::LASERGUN, WeaponType::QUAD_ROCKET_LAUNCHER, WeaponType::BANANA};
constexpr const char* kPedestalButton = "Unlock";
constexpr float kBesidePedestal = 1.5f;
// Distances from the middle of a shop's circle. Within this one he has arrived; out to kAtEdge he
// has arrived only if a screen holds him or the shop already serves him.
constexpr float kInCircle = 0.6f;
constexpr float kAtEdge = 1.9f;
constexpr float kWedged = 0.05f;
constexpr double kPanelSeconds = 3;
constexpr double kPayingSeconds = 10;
constexpr double kLongestBrowseSeconds = 20;
constexpr double kLongestWalkSeconds = 60;

struct UpgradeCard {
    EUpgradeType type;
    const char* name;
    float worth;
};

constexpr UpgradeCard kUpgradeCards[] = {{EUpgradeType::PLAYER_HEALTH, "Health", 1},
                                         {EUpgradeType::PLAYER_SPEED, "Speed", 0.5f},
                                         {EUpgradeType::BARRICADE_HEALTH, "Barricades", 0.7f},
                                         {EUpgradeType::TRAP, "Traps", 0.4f}};

template <class Key>
int LevelIn(const std::map<Key, int>& levels, const Key& key) {
    const auto level = levels.find(key);
    // A holder with no entry in the save has not been raised yet and counts as level 0.
    return level == levels.end() ? 0 : level->second;
}

const WeaponData& RecordOf(WeaponType weapon) {
    return Shortcuts::SaveData().AllWeaponData.at(weapon);
}

/// How far a weapon's level would get on these coins.
int LevelFor(WeaponType weapon, int coins) {
    const WeaponConfiguration::Weapon* configuration = Shortcuts::Get<WeaponManager>()->Configuration().Find(weapon);
    if (!configuration)
        Fail("WeaponConfiguration has no {}, so nobody can shop for weapons", EnumName(weapon));
    const std::vector<int>& costs = configuration->upgradeCosts;
    int level = RecordOf(weapon).Level;
    // The cost at an index is for leaving that level. With costs of 40, 60 and 90, level 0 and 110
    // coins, he pays 40 and 60, has 10 left and stops at level 2. The end of the list stops him
    // too.
    while (level < std::ssize(costs) && costs[level] <= coins)
        coins -= costs[level++];
    return level;
}

/// Empty while its room is shut.
std::optional<Vec3> PlaceOfMerchant(std::string_view name) {
    for (const Ref<UpgradeTrigger>& circle : Scenes::FindAll<UpgradeTrigger>()) {
        if (circle->Owner().Name() == name)
            return circle->Position();
    }
    return std::nullopt;
}

/// Empty in another world, and while its room is shut.
std::optional<Vec3> PlaceOfPedestal(WeaponType weapon) {
    const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    const Ref<Object> pedestal = world.FindDescendant(fmt::format("Pedestal_{}", EnumName(weapon)));
    // The world has to contain the pedestal and the save has to say that its weapon is discovered;
    // one without the other gives nothing.
    return pedestal && RecordOf(weapon).Discovered ? std::optional(pedestal->Position()) : std::nullopt;
}

/// What the merchant sells, and what stands on pedestals.
std::vector<Ref<WeaponBase>> WeaponsInReach() {
    const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    std::vector<Ref<WeaponBase>> stock = weapons.MerchantWeapons();
    for (const auto& [type, weapon] : weapons.Weapons) {
        // A pedestal offers nothing to one who holds its weapon on trial.
        const bool isInHand = Shortcuts::Get<PlayerController>()->CurrentWeapon()->WeaponType() == type;
        if (weapon->IsPremium() && !RecordOf(type).Unlocked && !isInHand && PlaceOfPedestal(type))
            stock.push_back(weapon);
    }
    return stock;
}

float DistanceTo(Vec3 place) {
    return glm::length(FlatOffset(Shortcuts::Get<PlayerController>()->Position(), place));
}

/// Where he paused on his way into the circle, the weapon merchant's screen holds him.
bool IsAt(Vec3 place) {
    return DistanceTo(place) < (Shortcuts::Get<PlayerController>()->PreventMove.HasToken() ? kAtEdge : kInCircle);
}

} // namespace

// The seed drives the tastes, the random choices and the sidesteps alike, so one more draw
// anywhere shifts those that follow.
Shopper::Shopper(Driver& driver, Habit habit) : m_driver(driver), m_habit(habit), m_chance(driver.Options().seed) {}

std::map<std::string, int> Shopper::GoRound(const std::function<void()>& afterPurchase) {
    // The tutorial may have left him on a station, whose room is paid for once the coins in the air have landed.
    const auto isHere = [](const auto& station) { return DistanceTo(station->Position()) < kAtEdge; };
    if (std::ranges::any_of(Scenes::FindAll<SectionUnlocker>(), isHere))
        m_driver.Wait(2);

    std::map<std::string, int> bought;
    // Buy either succeeds or fails the run, so the loop cannot circle around an offer that is not
    // to be had.
    while (const std::optional<Offer> offer = Choose()) {
        Buy(*offer);
        // Counted by name, so levels bought for several turrets add up in one entry.
        if (!IsOnSale(*offer))
            ++bought[offer->name];
        afterPurchase();
    }
    // Comes after the purchases, since the weapons are judged at the levels that they have now.
    TakeStrongestWeapon();
    MountBestModule();
    return bought;
}

bool Shopper::IsRoomTooDear(Vec3 place) {
    std::vector<Offer> rooms;
    // The room is recognised by its station lying near the place, and its price is what remains to
    // be paid. Where no room is for sale the answer is false.
    ListRooms(rooms);
    return std::ranges::any_of(rooms, [place](const Offer& room) {
        return glm::length(FlatOffset(room.place, place)) < kAtEdge && room.price > Wallet::Coins();
    });
}

void Shopper::ListRooms(std::vector<Offer>& offers) {
    constexpr std::string_view kPrefix = "Station_";
    for (const Ref<SectionUnlocker>& station : Scenes::FindAll<SectionUnlocker>()) {
        // The object's name carries the room's: "Station_Lab" leads to the section "Lab".
        const Ref<Section> room = Section::Find(station->Owner().Name().substr(kPrefix.size()));
        // Coins already put in are taken off: a cost of 200 with 150 spent is offered at 50. The
        // button stays empty, which marks a room for the rest of this class: it is paid for by
        // standing there, and its falling price does not make it another offer.
        if (room && !room->Unlocked && room->CanUnlockSection && !station->IsHidden())
            offers.push_back({"room", room->Cost() - room->CoinSpent, kRoomWorth, station->Position()});
    }
}

void Shopper::ListDefences(std::vector<Offer>& offers) const {
    for (const Ref<ManualSectionUnlocker>& spot : Scenes::FindAll<ManualSectionUnlocker>()) {
        // Each spot needs a section at or below it, which may be inactive, and a child named
        // "Sign", where he goes to build.
        const Section& site = *spot->Owner().GetComponentsInChildren<Section>(Inactive::Include).front();
        if (site.Unlocked || site.Hidden)
            continue;
        const Vec3 sign = spot->Owner().Find("Sign")->Position();
        // A site without a place for a defender is a trap, and its build button has another name.
        if (site.Owner().GetComponentsInChildren<DefenderHolder>(Inactive::Include).empty())
            offers.push_back({"trap", site.Cost(), kBuildWorth, sign, "BuildSpikes"});
        else
            offers.push_back({"turret", site.Cost(), kBuildWorth, sign, "Build"});
    }

    const GameSaveData& save = Shortcuts::SaveData();
    const auto circleOf = [](const Component& holder) { return holder.Owner().Find("Circle")->Position(); };
    for (const Ref<TurretHolder>& turret : Scenes::FindAll<TurretHolder>()) {
        const TurretStats& stats = TurretStats::Of(turret->TurretType());
        // Here the cost of a level stands at that level's own index, unlike the weapons' costs: a
        // turret at level 1 pays costs[2]. The check against the last level keeps the index in
        // range.
        if (const int level = LevelIn(save.TurretLevel, turret->UniqueId()); level < stats.LastLevel())
            offers.push_back({"turret level", stats.costs[level + 1], 1, circleOf(*turret), "Upgrade"});
    }

    const WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    Formula& price = FormulaOf(Shortcuts::GameParameters().NPCLevelUpgradePriceFormula);
    // The multiplier is the same for the whole world and is set once; the level is set anew for
    // each shooter before the price is worked out.
    price.Set("upgrade_mult", worlds.GetCoinMultiplier());
    for (const Ref<NPCShooterHolder>& shooter : Scenes::FindAll<NPCShooterHolder>()) {
        const int level = LevelIn(save.NPCShooterLevel, shooter->UniqueId());
        if (level < worlds.CurrentWorldDefinition()->MaxNPCShooterLevel)
            offers.push_back(
                {"shooter level", price.Set("level", level).EvaluateInt(), 1, circleOf(*shooter), "Upgrade"});
    }
}

void Shopper::ListUpgrades(std::vector<Offer>& offers) const {
    const std::optional<Vec3> merchant = PlaceOfMerchant("UpgradeMerchant");
    UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
    if (!merchant || upgrades.isUpgradeLocked)
        return;
    for (const UpgradeCard& card : kUpgradeCards) {
        // Only a finished upgrade is left out. One he cannot afford stays in the list, so that
        // Choose can hold his coins back for it.
        if (upgrades.CanUpgrade(card.type) != EUpgradePurchaseResponse::MAX_LEVEL)
            offers.push_back({Strings::ToLower(card.name), upgrades.GetUpgradePrice(card.type), card.worth, *merchant,
                              fmt::format("{}/Action/Upgrade", card.name)});
    }
}

void Shopper::ListDroneParts(std::vector<Offer>& offers) {
    const std::optional<Vec3> merchant = PlaceOfMerchant("DroneMerchant");
    if (!merchant)
        return;
    // Sold parts are counted as well, because the button goes by the position in the list: with
    // the first part sold, the second is still "Offer2".
    for (int number = 1; const auto& parts : Shortcuts::SaveData().LastDroneModuleSellableInfos) {
        const std::string button = fmt::format("Offer{}", number++);
        const int price = DroneModuleMerchantTrigger::PriceOf(*parts);
        const bool isForGems = parts->Currency == Shortcuts::HardCurrency();
        // The whole-number division sets the limit: a part for one gem needs 10 gems, and one for
        // two needs 20.
        if (!parts->Sold && (!isForGems || price <= Wallet::Gems() / kGemsKeptForWeapons))
            offers.push_back({"drone parts", price, kDronePartsWorth, *merchant, button, std::nullopt, isForGems});
    }
}

void Shopper::ListWeapons(std::vector<Offer>& offers) {
    const std::optional<Vec3> merchant = PlaceOfMerchant("WeaponMerchant");
    if (!merchant)
        return;
    if (m_habit == Habit::BestValue) {
        // Coins go into what will be the best a few levels on, even while another is still the stronger.
        const int outlook = kWeaponBudgetPerLevel * Shortcuts::LevelManager().CurrentLevelIndex();
        // Only one weapon is put forward, so coins are not scattered over several. At level index
        // 5 the outlook is 400 coins for each candidate, while the gems are those he really has.
        return ListWeapon(BestWeapon(outlook, Wallet::Gems()), *merchant, offers);
    }
    // With nothing to spend, this is the strongest as things stand. After it come the weapons that
    // are still locked, whether or not he can pay for them.
    ListWeapon(BestWeapon(0, 0), *merchant, offers);
    for (const Ref<WeaponBase>& weapon : WeaponsInReach()) {
        if (!RecordOf(weapon->WeaponType()).Unlocked)
            ListWeapon(weapon->WeaponType(), *merchant, offers);
    }
}

void Shopper::ListWeapon(WeaponType wanted, Vec3 merchant, std::vector<Offer>& offers) {
    const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    const std::string name = Strings::ToLower(EnumName(wanted));
    // An owned weapon is offered as its next level, for coins, and not at all once it is at the
    // top.
    if (RecordOf(wanted).Unlocked) {
        if (RecordOf(wanted).Level < WeaponManager::kMaxLevel)
            offers.push_back(
                {"weapon level", weapons.GetUpgradeCost(wanted), kWeaponLevelWorth, merchant, "Upgrade", wanted});
    } else if (const auto weapon = weapons.GetWeaponTemplate(wanted); !weapon->IsPremium()) {
        // Unlocking costs gems, which the last value records. The merchant's screen shows many
        // cards, so the offer also names the one to turn to.
        offers.push_back({name, weapon->GetUnlockCost(), 1, merchant, "Upgrade", wanted, true});
    } else if (const std::optional<Vec3> pedestal = PlaceOfPedestal(wanted)) {
        // A pedestal has a single weapon and needs no card. While it is out of reach, nothing is
        // offered.
        offers.push_back({name, weapon->GetUnlockCost(), 1, *pedestal, kPedestalButton, std::nullopt, true});
    }
}

/// Of all that he owns or can buy, after spending that much on it.
WeaponType Shopper::BestWeapon(int coins, int gems) {
    const auto promise = [&](const Ref<WeaponBase>& weapon) {
        const WeaponType type = weapon->WeaponType();
        if (RecordOf(type).Unlocked)
            return Strength(type, LevelFor(type, coins));
        // A weapon he would have to buy is marked down, so that a slight gain is not worth the
        // gems: against an owned one of strength 2, it needs more than 2.1. One beyond his gems
        // promises 0.
        return weapon->GetUnlockCost() <= gems ? Strength(type, LevelFor(type, coins)) / kWorthTheGems : 0;
    };
    // At least one weapon has to be in reach, since there is no greatest of none.
    return std::ranges::max(WeaponsInReach(), {}, promise)->WeaponType();
}

/// A card does not tell how many zombies a shot hits, so he goes by the level and trusts the price.
float Shopper::Strength(WeaponType weapon, int level) {
    const WeaponBase& card = *Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(weapon);
    const bool isGift = std::ranges::count(kGifts, weapon) > 0;
    // A weapon for 100 gems has grade 1 + 0.115 * 10 = 2.15. At level 2 that is multiplied by 1.9,
    // about 4.09 before taste. A gift keeps grade 1, so its price does not count for it.
    const float grade = 1 + (isGift ? 0 : kGradePerRootOfGems * std::sqrt(static_cast<float>(card.GetUnlockCost())));
    return grade * (1 + kGainPerWeaponLevel * static_cast<float>(level)) *
           Taste(std::string(EnumName(weapon)), kWeaponTasteSpread);
}

int Shopper::CountOffers() {
    // Includes what he cannot afford.
    return static_cast<int>(ListOffers().size());
}

std::vector<Shopper::Offer> Shopper::ListOffers() {
    std::vector<Offer> offers;
    ListRooms(offers);
    ListDefences(offers);
    ListUpgrades(offers);
    ListDroneParts(offers);
    ListWeapons(offers);
    return offers;
}

bool Shopper::IsOnSale(const Offer& offer) {
    // A room's price falls with each coin that lands. Of all else, the next level costs more.
    return std::ranges::any_of(ListOffers(), [&offer](const Offer& other) {
        // Finds the same thing at the same place and button. A turret level bought for 50 may be
        // followed by one for 80, which is a new offer, so the old one counts as sold.
        return std::tie(other.name, other.place, other.button) == std::tie(offer.name, offer.place, offer.button) &&
               (offer.button.empty() || other.price == offer.price);
    });
}

std::optional<Shopper::Offer> Shopper::Choose() {
    std::vector<Offer> offers = ListOffers();
    if (m_habit == Habit::AtRandom) {
        // Here the unaffordable is dropped first, each offer against its own currency, so he buys
        // until nothing is within his means.
        std::erase_if(offers, [](const Offer& offer) {
            return offer.price > (offer.isForGems ? Wallet::Gems() : Wallet::Coins());
        });
        if (offers.empty())
            return std::nullopt;
        return offers[m_chance.Range(0, static_cast<int>(offers.size()))];
    }
    // False sorts before true, so offers for gems come first at any price. Among the rest the
    // lowest price for its worth wins, and the nearer place settles a tie.
    const auto best = std::ranges::min_element(offers, {}, [this](const Offer& offer) {
        const float dearness = static_cast<float>(offer.price) / (offer.worth * Taste(offer.name, kTasteSpread));
        return std::tuple(!offer.isForGems, dearness, DistanceTo(offer.place));
    });
    // When the best offer costs more coins than he has, he stops and saves up, instead of settling
    // for a cheaper one.
    if (best == offers.end() || (!best->isForGems && best->price > Wallet::Coins()))
        return std::nullopt;
    return *best;
}

float Shopper::Taste(const std::string& name, float spread) {
    // Only the first request for a name draws, and its spread holds from then on. Drawing again
    // each time would let the ranking change between choosing an offer and checking that it is
    // sold.
    if (!m_tastes.contains(name))
        m_tastes[name] = m_chance.Range(1 - spread, 1 + spread);
    return m_tastes[name];
}

void Shopper::Buy(const Offer& offer) {
    if (TryToBuy(offer))
        return;
    // A popup may have come between, and a panel that was closed opens again only for a new visit.
    m_driver.Execute("lobby");
    // Walking off to the origin and back makes the new visit. Whether he gets all the way there
    // does not matter.
    GoTo(Vec3(0));
    if (TryToBuy(offer))
        return;
    const Vec3 player = Shortcuts::Get<PlayerController>()->Position();
    Fail("no {} was to be had for {} at ({:.1f}, {:.1f}); the player is at ({:.1f}, {:.1f}), and the views are {}",
         offer.name, offer.price, offer.place.x, offer.place.z, player.x, player.z,
         Registry::StatusFields().at("views")().dump());
}

bool Shopper::TryToBuy(const Offer& offer) {
    // Lists everything afresh at each call, so it follows the save and the scene while he waits.
    const auto isSold = [&] { return !IsOnSale(offer); };
    // Two shops can stand side by side, and their buttons have one name.
    if (std::exchange(m_shop, offer.place) != offer.place && FindPressable("Close"))
        Press("Close");
    // In long frames his steps are too wide for the middle of a circle, but the shop has opened, or the room has.
    const auto isServed = [&] { return offer.button.empty() ? isSold() : FindPressable(offer.button).has_value(); };
    if (!GoTo(offer.place, offer.button == kPedestalButton ? kBesidePedestal : 0, isServed))
        return false;
    // Nothing is pressed for a room: the coins flow while he stands on the station.
    if (offer.button.empty()) {
        const bool sold = m_driver.WaitUntil(isSold, kPayingSeconds);
        m_driver.Wait(2);
        return sold;
    }

    // Picks the purse once, so the check below reads the same one before and after.
    const auto balance = offer.isForGems ? Wallet::Gems : Wallet::Coins;
    const int before = balance();
    // The button acts on the card in front, so the right card has to be there before the press.
    if (offer.card && !TurnToCard(*offer.card))
        return false;
    if (!Press(offer.button)) {
        // Where the turrets' extension is on, their last level takes a video as well as the coins.
        if (!Press("UpgradeForVideo"))
            return false;
        m_driver.Execute("watch");
    }
    // Both signs are needed: from 100 coins and a price of 30, the balance must be 70 or less, and
    // the offer must be gone from a new list.
    const bool paid = m_driver.WaitUntil([&] { return balance() <= before - offer.price && isSold(); }, kPayingSeconds);
    // Walls and turrets rise.
    m_driver.Wait(0.6);
    return paid;
}

void Shopper::TakeStrongestWeapon() {
    // Nothing is to be spent here, so the weapons count at their present levels.
    const WeaponType strongest = BestWeapon(0, 0);
    const std::optional<Vec3> merchant = PlaceOfMerchant("WeaponMerchant");
    // Read from the save at each call, since turning to the card can itself change the weapon in
    // hand.
    const auto isInHand = [strongest] { return Shortcuts::SaveData().CurrentWeapon == strongest; };
    if (!merchant || isInHand())
        return;
    // Its card hands it over, unless the screen opened on it while another was on trial.
    if (!GoTo(*merchant) || !TurnToCard(strongest) || (!isInHand() && !Press("Take")) || !isInHand())
        Fail("the merchant does not hand over the {}", EnumName(strongest));
}

/// A star counts for as much as a step of rarity.
void Shopper::MountBestModule() {
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    const auto rank = [&](EDroneModuleType type) {
        const DroneModuleData& record = DroneManager::ModuleData(type);
        // Level 2 with a rarity of value 1 ranks 3. A module he has none of ranks -1, below those
        // he owns.
        return record.Quantity > 0 ? record.Level + static_cast<int>(drones.GetDroneModuleRarity(type)) : -1;
    };
    const DroneData& drone = Shortcuts::SaveData().DroneData;
    const EDroneModuleType best = std::ranges::max(drones.InventoryDroneModuleOrder, {}, rank);
    // Only a strictly better module is mounted; on a tie the present one stays.
    if (!drone.IsUnlocked || rank(best) <= rank(drone.EquippedModule))
        return;

    m_driver.Execute("lobby");
    // The order is the way through the screens, and the first button that does not come ends the
    // chain.
    const bool pressedAll = Press("OpenInventory") && Press("Tabs/Drone") &&
                            Press(fmt::format("Module_{}", EnumName(best))) && Press("EquipModule") && Press("Close");
    if (!pressedAll || drone.EquippedModule != best)
        Fail("the inventory does not mount the {} on the drone", EnumName(best));
}

bool Shopper::GoTo(Vec3 place, float slack, const std::function<bool()>& isServed) {
    const auto isThere = [&] {
        // He is there in the circle, within the slack the caller allows, or near enough once the
        // shop already serves him.
        return IsAt(place) || DistanceTo(place) <= slack || (DistanceTo(place) < kAtEdge && isServed());
    };
    // The limit is real time and is looked at between steps, so the last walk can run a little
    // past it.
    for (const double end = Time::RealNow() + kLongestWalkSeconds; !isThere();) {
        if (Time::RealNow() > end)
            return false;
        // The last shop, or one in whose circle he paused.
        if (const std::optional<VisibleButton> close = FindPressable("Close"); close && DistanceTo(place) > kAtEdge) {
            m_driver.Tap(close->point);
            m_driver.Wait(0.4);
        }
        // Kept to measure how far the next walk brings him; two seconds with hardly any progress
        // mean that he is stuck.
        const Vec3 from = Shortcuts::Get<PlayerController>()->Position();
        // He is wider than his map takes him for, and can be wedged between a wall and the corner of a prop.
        if (WalkTo(m_driver, place, 2) > kAtEdge && DistanceTo(from) < kWedged) {
            // Half a second towards a random point up to 3 units away frees him, and the loop then
            // heads for the place again.
            const Vec2 aside = m_chance.InsideUnitCircle() * 3.0f;
            WalkTo(m_driver, from + Vec3(aside.x, 0, aside.y), 0.5);
        }
    }
    return true;
}

bool Shopper::TurnToCard(WeaponType weapon) {
    for (const double end = Time::RealNow() + kLongestBrowseSeconds; Time::RealNow() < end;) {
        // Gives the cards time to slide before each look. They are searched for anew every time,
        // and until both the wanted and the focused card exist, the loop just looks again.
        m_driver.Wait(0.5);
        const std::vector<Ref<WeaponCard>> cards = Scenes::FindAll<WeaponCard>();
        const auto focused = std::ranges::find_if(cards, [](const auto& card) { return card->IsFocused(); });
        const auto wanted = std::ranges::find_if(cards, [&](const auto& card) { return card->Type() == weapon; });
        if (wanted == cards.end() || focused == cards.end())
            continue;
        if (wanted == focused)
            return true;
        // One step per look, towards the side on which the wanted card lies. A press that fails
        // costs only time.
        Press((*wanted)->Position().x > (*focused)->Position().x ? "Next" : "Previous");
    }
    return false;
}

bool Shopper::Press(std::string_view button) {
    // A panel slides in, and a finger waits for it to come to rest.
    std::optional<VisibleButton> seen;
    const auto isAtRest = [&] {
        // Compares this look with the one before, so at least two are needed. If the button
        // vanishes in between, the comparison starts over.
        const std::optional<VisibleButton> earlier = std::exchange(seen, FindPressable(button));
        return earlier && seen && glm::distance(earlier->point, seen->point) < 0.5f;
    };
    if (!m_driver.WaitUntil(isAtRest, kPanelSeconds) || !seen)
        return false;
    // Taps where the button was last seen, after it has stopped moving; a point from the middle of
    // the slide could miss it.
    m_driver.Tap(seen->point);
    return true;
}
