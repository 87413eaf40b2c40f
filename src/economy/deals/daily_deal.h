#pragma once

#include "core/save/game_enums.h"
#include "core/settings_asset.h"
#include "engine/base/event.h"
#include "engine/canvas/sprite.h"

struct DealSaveData;

enum class DailyDealType { SOFT_CURRENCY, WEAPON };

/// Something that the shop may offer for gems for a day: a pack of coins, or a weapon below its usual price.
class DailyDeal {
public:
    Event<> OnDealBought;

    static std::shared_ptr<DailyDeal> ForWeapon(::WeaponType type, float discount);

    void InitDeal(std::string id) { m_dealId = std::move(id); }
    const std::string& DealId() const { return m_dealId; }
    DailyDealType DealType() const { return m_dealType; }
    bool CanBeSameAsYesterday() const { return m_canBeSameAsYesterday; }
    ::WeaponType WeaponType() const { return m_weaponType; }
    /// Coins, before the world's multiplier.
    int Quantity() const { return m_quantity; }
    int CoinsInThisWorld() const;

    /// A weapon only while it is found but not owned.
    bool CanBeDisplayed() const;
    std::string GetDisplayText() const;
    Sprite GetIcon() const;
    /// Gems.
    int GetPrice() const;
    float GetDiscount() const { return m_discount; }

    /// Empty unless the deal is one of the saved set.
    std::shared_ptr<DealSaveData> SavedRecord() const;
    /// Marks it as taken and unlocks its weapon. The tile takes the gems and pays the coins.
    void BuyDeal();

    void Describe(Fields& fields);

private:
    std::string m_dealId;
    DailyDealType m_dealType = DailyDealType::SOFT_CURRENCY;
    std::string m_translationKey;
    Sprite m_customIcon;
    bool m_canBeSameAsYesterday = false;
    int m_quantity = 0;
    int m_customPrice = 0;
    float m_discount = 0; ///< From 0 to 1. It lowers a weapon's price; on a pack of coins it is only shown.
    ::WeaponType m_weaponType = ::WeaponType::RIFLE;
};

/// Deals by their ids, in the order of the file.
struct DailyDealTable : std::vector<std::pair<std::string, std::shared_ptr<DailyDeal>>> {};

template <>
struct Codec<DailyDealTable> {
    static void Read(DailyDealTable& table, const Reader& reader);
};

class DailyDealsList : public SettingsAssetSingleton<DailyDealsList> {
public:
    /// Those of the file, and one for every other weapon that is sold for gems. It needs the weapon manager.
    DailyDealTable AllDeals() const;

    DailyDealTable Deals;
    float WeaponDiscount = 0; ///< Of the weapons that `Deals` leaves out. At 0 they are not dealt.

private:
    void Describe(Fields& fields) override;
};
