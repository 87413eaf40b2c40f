#include "economy/deals/daily_deal.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/preview/ui_3d_image.h"
#include "world/worlds/world_manager.h"

REGISTER_SETTINGS(DailyDealsList, "daily_deals");

namespace {

WeaponManager& Weapons() {
    return *Shortcuts::Get<WeaponManager>();
}

} // namespace

void DailyDealsList::Describe(Fields& fields) {
    fields.Optional("Deals", Deals);
    fields.Optional("WeaponDiscount", WeaponDiscount);
}

DailyDealTable DailyDealsList::AllDeals() const {
    DailyDealTable all = Deals;
    const auto isDealt = [this](WeaponType type) {
        return std::ranges::any_of(Deals, [type](const auto& entry) {
            return entry.second->DealType() == DailyDealType::WEAPON && entry.second->WeaponType() == type;
        });
    };
    for (const WeaponType type : Weapons().InventoryWeaponOrder) {
        if (WeaponDiscount > 0 && Weapons().GetWeaponTemplate(type)->GetUnlockCost() > 0 && !isDealt(type))
            all.emplace_back(Strings::ToLower(EnumName(type)), DailyDeal::ForWeapon(type, WeaponDiscount));
    }
    return all;
}

void Codec<DailyDealTable>::Read(DailyDealTable& table, const Reader& reader) {
    table.clear();
    for (const std::string_view id : reader.Keys())
        Codec<DailyDeal>::Read(*table.emplace_back(id, std::make_shared<DailyDeal>()).second, reader.Member(id));
}

std::shared_ptr<DailyDeal> DailyDeal::ForWeapon(::WeaponType type, float discount) {
    const auto deal = std::make_shared<DailyDeal>();
    deal->m_dealType = DailyDealType::WEAPON;
    deal->m_weaponType = type;
    deal->m_discount = discount;
    return deal;
}

void DailyDeal::Describe(Fields& fields) {
    fields.Required("m_dealType", m_dealType);
    fields.Optional("m_translationKey", m_translationKey);
    fields.Optional("m_customIcon", m_customIcon);
    fields.Optional("m_canBeSameAsYesterday", m_canBeSameAsYesterday);
    fields.Optional("m_quantity", m_quantity);
    fields.Optional("m_customPrice", m_customPrice);
    fields.Optional("m_discount", m_discount);
    fields.Optional("m_weaponType", m_weaponType);
}

int DailyDeal::CoinsInThisWorld() const {
    return Math::RoundToInt(static_cast<float>(m_quantity) * Shortcuts::Get<WorldManager>()->GetCoinMultiplier());
}

bool DailyDeal::CanBeDisplayed() const {
    if (m_dealType != DailyDealType::WEAPON)
        return true;
    const auto& weapon = Shortcuts::SaveData().AllWeaponData[m_weaponType];
    return weapon.Discovered && !weapon.Unlocked;
}

std::string DailyDeal::GetDisplayText() const {
    switch (m_dealType) {
    case DailyDealType::WEAPON:
        return I18n::GetString(Weapons().GetWeaponTemplate(m_weaponType)->UINameKey);
    case DailyDealType::SOFT_CURRENCY:
        return I18n::GetString(m_translationKey, CoinsInThisWorld());
    }
    throw std::out_of_range("m_dealType");
}

Sprite DailyDeal::GetIcon() const {
    if (m_dealType != DailyDealType::WEAPON)
        return m_customIcon;
    return Sprite::Of(UI3DImage::BakedTexture(Weapons().GetWeaponPlaceholderTemplate(m_weaponType), "default"));
}

int DailyDeal::GetPrice() const {
    if (m_dealType != DailyDealType::WEAPON)
        return m_customPrice;
    const int usualPrice = Weapons().GetWeaponTemplate(m_weaponType)->GetUnlockCost();
    return Math::RoundToInt((1 - m_discount) * static_cast<float>(usualPrice));
}

std::shared_ptr<DealSaveData> DailyDeal::SavedRecord() const {
    const auto& records = Shortcuts::SaveData().ActiveDailyDeals;
    const auto record =
        std::ranges::find_if(records, [&](const auto& entry) { return entry && entry->Id == m_dealId; });
    return record != records.end() ? *record : nullptr;
}

void DailyDeal::BuyDeal() {
    if (const std::shared_ptr<DealSaveData> record = SavedRecord())
        record->Taken = true;
    if (m_dealType == DailyDealType::WEAPON)
        Weapons().UnlockWeapon(m_weaponType);
    OnDealBought();
}
