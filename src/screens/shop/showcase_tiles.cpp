#include "screens/shop/showcase_tiles.h"

#include "combat/weapons/weapon_base.h"
#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(SkinShowcaseTile);
REGISTER_COMPONENT(WeaponShowcaseTile);

void ShowcaseTile::Describe(Fields& fields) {
    fields.Required("m_ownedPanel", m_ownedPanel);
    fields.Required("m_pricePanel", m_pricePanel);
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_placeText", m_placeText);
    fields.Required("m_tooDearColor", m_tooDearColor);
    fields.Operation("OnClick", this, &ShowcaseTile::OnClick);
}

void ShowcaseTile::OnStart() {
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::HardCurrency(), {this, &ShowcaseTile::RefreshPriceColor});
}

void ShowcaseTile::RefreshPriceColor() {
    m_priceText->SetColor(ShopPayments::CanAffordGems(m_price) ? Color::White() : m_tooDearColor);
}

void ShowcaseTile::OnShow() {
    const Offer offer = GetOffer();
    const bool isHidden = !offer.isOwned && offer.world > 0;
    m_ownedPanel->SetActive(offer.isOwned);
    m_pricePanel->SetActive(!offer.isOwned && !isHidden);
    m_price = offer.gems;
    m_priceText->SetText(std::to_string(m_price));
    RefreshPriceColor();
    m_placeText->Owner().Parent()->SetActive(isHidden);
    if (isHidden)
        m_placeText->SetTextFast("ui_world_number", offer.world);
}

void ShowcaseTile::OnClick() {
    GetUIView()->Hide();
    OpenInInventory();
}

void SkinShowcaseTile::Describe(Fields& fields) {
    ShowcaseTile::Describe(fields);
    fields.Required("m_skin", m_skin);
}

ShowcaseTile::Offer SkinShowcaseTile::GetOffer() const {
    return {.isOwned = Shortcuts::SaveData().PlayerSkinData[m_skin].Unlocked,
            .gems = Shortcuts::GameParameters().PremiumPlayerSkinCost};
}

void SkinShowcaseTile::OpenInInventory() const {
    Shortcuts::Get<InventoryTab>()->OpenOn(m_skin);
}

void WeaponShowcaseTile::Describe(Fields& fields) {
    ShowcaseTile::Describe(fields);
    fields.Required("m_weapon", m_weapon);
}

ShowcaseTile::Offer WeaponShowcaseTile::GetOffer() const {
    const WeaponBase& weapon = *Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(m_weapon);
    const WeaponData& record = Shortcuts::SaveData().AllWeaponData[m_weapon];
    return {.isOwned = record.Unlocked,
            .gems = weapon.GetUnlockCost(),
            .world = record.Discovered ? 0 : weapon.UnlockInWorld()};
}

void WeaponShowcaseTile::OpenInInventory() const {
    Shortcuts::Get<InventoryTab>()->OpenOn(m_weapon);
}
