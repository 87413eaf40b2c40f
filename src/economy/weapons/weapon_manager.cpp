/*
 * Keeps the weapon templates and carries out changes to the weapon records in the save. OnLoaded
 * fills the tables from the assets; OnCreate relies on them to set first stats, complete the
 * records and unlock the default weapon. Unlocking, upgrading and gilding follow one order: change
 * the record, bring the weapon in hand up to date, raise the event, report to analytics. Prices
 * come from the configuration in the game parameters, with the shipped one or a fixed cost to fall
 * back on.
 */
#include "economy/weapons/weapon_manager.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/render/material.h"
#include "services/analytics/analytic_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(WeaponManager, -100);

namespace {

/// Where the configuration has no price, nothing comes cheap.
constexpr int kFallbackCost = 500;

WeaponData& Record(WeaponType type) {
    // Creates a default record if the type has none yet.
    return Shortcuts::SaveData().AllWeaponData[type];
}

/// The player's weapon. One that he took while in the tank is set up as he climbs out.
Ref<WeaponBase> HeldWeapon() {
    const Ref<PlayerController> player = Shortcuts::Get<PlayerController>();
    const Ref<WeaponBase> weapon = player ? player->CurrentWeapon() : nullptr;
    return weapon && weapon->WeaponWielder ? weapon : nullptr;
}

// For changes that concern a single type: null if the player holds a different weapon.
Ref<WeaponBase> HeldWeapon(WeaponType type) {
    const Ref<WeaponBase> weapon = HeldWeapon();
    return weapon && weapon->WeaponType() == type ? weapon : nullptr;
}

/// After any change to the records: one on trial has the levels of another weapon.
void RefreshHeldWeapon() {
    if (const Ref<WeaponBase> weapon = HeldWeapon())
        weapon->ApplyLevelStats();
}

int CurrentWorldIndex() {
    // The rifle is unlocked before the first world has loaded.
    const Ref<WorldManager> worlds = Shortcuts::Get<WorldManager>();
    return worlds && worlds->CurrentWorldDefinition() ? worlds->GetCurrentWorldIndex() : 0;
}

void Report(const std::string& designEvent) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        designEvent, static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex()));
}

template <class T>
Ref<T> EntryOf(const std::map<WeaponType, Ref<T>>& table, WeaponType type) {
    // Uses find, so that a miss gives null and adds no empty entry to the table.
    const auto entry = table.find(type);
    return entry != table.end() ? entry->second : nullptr;
}

} // namespace

void WeaponManager::Describe(Fields& fields) {
    fields.Required("AnimatorForWeapon", AnimatorForWeapon);
    fields.Optional("m_regularWeaponMaterial", m_regularWeaponMaterial);
    fields.Optional("m_goldenWeaponMaterial", m_goldenWeaponMaterial);
    fields.Optional("m_uiStatsMultiplier", m_uiStatsMultiplier);
    // Not authored: a copy of the manager takes over what `OnLoaded` filled.
    fields.Optional("Weapons", Weapons);
    fields.Optional("WeaponPlaceholders", WeaponPlaceholders);
    fields.Optional("WeaponGoldenPlaceholders", WeaponGoldenPlaceholders);
    fields.Optional("WeaponRarity", WeaponRarity);
    fields.Optional("InventoryWeaponOrder", InventoryWeaponOrder);
}

void WeaponManager::OnLoaded() {
    // The maps below are overwritten by key, but this list is appended to, and a second load would
    // double it.
    InventoryWeaponOrder.clear();
    for (const HandWeapon& hand : HandWeapon::All()) {
        const WeaponType type = hand.type;
        const std::string name = Strings::ToLower(EnumName(type));
        const Ref<WeaponBase> weapon = Assets::Template("weapons/" + name)->GetComponent<WeaponBase>();
        // The file is found by the type's name, so its content has to agree, or the tables would
        // file a weapon under the wrong type.
        if (!weapon || weapon->WeaponType() != type)
            throw AssetError(fmt::format("templates/weapons/{}.json has no weapon of type {}", name, EnumName(type)));
        Weapons[type] = weapon;
        WeaponPlaceholders[type] = Assets::Template("weapons/display/" + name);
        WeaponGoldenPlaceholders[type] = Assets::Template(fmt::format("weapons/display/{}_gold", name));
        WeaponRarity[type] = weapon->WeaponRarity;
        if (!weapon->HideInInventory())
            InventoryWeaponOrder.push_back(type);
    }
    // By rarity first, and by enum order within the same rarity. The lookup with at() cannot fail,
    // because each listed type got its rarity in the loop above.
    std::ranges::sort(InventoryWeaponOrder, {},
                      [this](WeaponType type) { return std::pair(WeaponRarity.at(type), type); });
}

void WeaponManager::OnCreate() {
    Shortcuts::InitSingleton(this);

    GameSaveData& save = Shortcuts::SaveData();
    // As long as the save stands at the first level, each creation puts the default weapon back in
    // hand.
    if (Shortcuts::LevelManager().CurrentLevelIndex() == 0)
        save.CurrentWeapon = save.LastEquippedUnlockedWeapon = GetDefaultWeapon();

    m_shipped = WeaponConfiguration::Shipped();
    for (const auto& [type, weapon] : Weapons) {
        // Dereferenced without a check: each weapon in the table needs an entry in the shipped
        // configuration, with at least one damage and one fire rate.
        const WeaponConfiguration::Weapon& stats = *m_shipped.Find(type);
        weapon->SetFirstStats(stats.damages.front(), stats.fireRates.front());
    }

    for (const WeaponType type : EnumValues<WeaponType>()) {
        // Adds a record where one is missing and leaves an existing one, with its progress, as it
        // is.
        save.AllWeaponData.try_emplace(type);
        const bool unlocked = type == GetDefaultWeapon();
        const bool discovered = unlocked || Shortcuts::GameParameters().NewWeaponUnlock;
        // Some types may have no template; they still get their record.
        if (const Ref<WeaponBase> weapon = GetWeaponTemplate(type)) {
            weapon->SetAutoDiscovered(discovered);
            weapon->SetAutoUnlocked(unlocked);
        }
        if (discovered)
            DiscoverWeapon(type);
        if (unlocked)
            UnlockWeapon(type);
    }
}

const WeaponConfiguration& WeaponManager::Configuration() const {
    return RecordOf<WeaponConfiguration>(Shortcuts::GameParameters().WeaponConfiguration);
}

Ref<WeaponBase> WeaponManager::GetWeaponTemplate(WeaponType type) const {
    return EntryOf(Weapons, type);
}

Ref<Object> WeaponManager::GetWeaponPlaceholderTemplate(WeaponType type) const {
    return EntryOf(WeaponPlaceholders, type);
}

std::vector<Ref<WeaponBase>> WeaponManager::MerchantWeapons() const {
    std::vector<Ref<WeaponBase>> stock;
    for (const auto& [type, weapon] : Weapons) {
        // A premium weapon joins the stock once it is owned; one that is hidden in the inventory
        // does not join at all.
        if (!weapon->HideInInventory() && (!weapon->IsPremium() || Record(type).Unlocked))
            stock.push_back(weapon);
    }
    return stock;
}

Ref<WeaponBase> WeaponManager::CreateInHand(WeaponType type, const Ref<Object>& leftHand,
                                            const Ref<Object>& rightHand) const {
    const Ref<WeaponBase> weapon = GetWeaponTemplate(type);
    if (!weapon)
        return nullptr;
    // Whatever is not marked for the right hand goes to the left.
    return Instantiate(weapon, weapon->WeaponHand() == WeaponHand::RIGHT ? rightHand : leftHand);
}

void WeaponManager::DiscoverWeapon(WeaponType type) {
    // The exchange returns the former value, so the event is raised on the first discovery and
    // repeated calls stay silent.
    if (!std::exchange(Record(type).Discovered, true))
        OnDiscoverWeapon(type);
}

void WeaponManager::UnDiscoverWeapon(WeaponType type) {
    // Raises no event, but the next DiscoverWeapon will raise its own again.
    Record(type).Discovered = false;
}

void WeaponManager::UnlockWeapon(WeaponType type) {
    WeaponData& record = Record(type);
    // Makes a repeated unlock harmless: no second event, no second report, and
    // LastUpgradeWorldIndex keeps its value.
    if (std::exchange(record.Unlocked, true))
        return;
    record.LastUpgradeWorldIndex = CurrentWorldIndex();
    RefreshHeldWeapon();
    // Raised after the record and the weapon in hand are settled, so listeners such as
    // WeaponHolder read the new state.
    OnWeaponUnlocked(type);
    Report(fmt::format("Weapon:Unlock:{0}", EnumName(type)));
}

void WeaponManager::UpgradeWeapon(WeaponType type) {
    WeaponData& record = Record(type);
    // Neither takes the payment nor checks kMaxLevel; both are up to the caller.
    const int level = ++record.Level;
    record.LastUpgradeWorldIndex = CurrentWorldIndex();
    // Integer division counts full stars. With 5 levels to a star, going from 4 to 5 turns 0 into
    // 1 and raises the event, while going from 5 to 6 stays at 1.
    if ((level - 1) / kLevelsPerStar != level / kLevelsPerStar)
        OnWeaponStarChanged();
    RefreshHeldWeapon();
    OnWeaponUpgraded(type);
    Report(fmt::format("Weapon:Upgrade:{0}:{1}", EnumName(type), level));
}

void WeaponManager::DowngradeWeapon(WeaponType type) {
    --Record(type).Level;
    RefreshHeldWeapon();
    // Shares the event with UpgradeWeapon, so a listener should read the level and not assume that
    // it rose. No report is sent.
    OnWeaponUpgraded(type);
}

void WeaponManager::GoldenUpWeapon(WeaponType type) {
    Record(type).IsGolden = true;
    // The record is changed for any type, but the look only if that weapon is in the player's
    // hand.
    if (const Ref<WeaponBase> weapon = HeldWeapon(type))
        weapon->MakeGolden();
    OnWeaponGoldenUp(type);
    Report(fmt::format("Weapon:MakeGolden:{0}", EnumName(type)));
}

void WeaponManager::GoldenDownWeapon(WeaponType type) {
    Record(type).IsGolden = false;
    if (const Ref<WeaponBase> weapon = HeldWeapon(type))
        weapon->MakeNotGolden();
    OnWeaponGoldenDown(type);
}

int WeaponManager::GetUpgradeCost(WeaponType type) const {
    const int level = Record(type).Level;
    const WeaponConfiguration::Weapon* weapon = Configuration().Find(type);
    // The current level is the index: with costs {50, 80, 120}, level 0 pays 50 and level 2 pays
    // 120, while level 3 lies outside the list and gets the fallback of 500 with a warning.
    if (weapon && level >= 0 && level < std::ssize(weapon->upgradeCosts))
        return weapon->upgradeCosts[level];
    Log::Warning("No upgrade cost for {} at level {}", EnumName(type), level);
    return kFallbackCost;
}

int WeaponManager::GetGoldenCost(WeaponType type) const {
    // Throws where GetUpgradeCost would fall back. Stopping types that are not hand weapons here
    // also matters to GemPrices, which expects the shipped configuration to know the type.
    if (type == WeaponType::DYNAMITE || !HandWeapon::Find(type))
        throw std::out_of_range(fmt::format("weaponType: {} cannot be made golden", EnumName(type)));
    return GemPrices(type).goldCost;
}

const WeaponConfiguration::Weapon& WeaponManager::GemPrices(WeaponType type) const {
    const WeaponConfiguration::Weapon* weapon = Configuration().Find(type);
    // The fallback replaces the weapon as a whole, not field by field: an entry that merely omits
    // goldCost keeps its default of 0. A type absent from both configurations must not get here,
    // as the second result is dereferenced unchecked.
    return weapon ? *weapon : *m_shipped.Find(type);
}
