/*
 * Draws one weapon's slot and decides what a tap on it does. Setup binds the slot to a weapon and
 * popup, and RefreshState then derives one of three states from the save record. That state drives
 * the colours, icons, price, feedback and click, so it has to be refreshed whenever the record
 * changes. A newly lit star also sets off the upgrade animation.
 */
#include "screens/inventory/weapon_slot.h"

#include "combat/weapons/weapon_base.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/inventory/weapon_inventory_stat_panel.h"
#include "screens/inventory/weapon_slot_popup.h"
#include "screens/inventory/weapon_unlock_info.h"
#include "screens/weapons/weapon_display.h"

REGISTER_COMPONENT(WeaponSlot);

// Lights the first `level` stars and tells whether at least one of them was dark before, animated
// or not. Going from level 2 to 3 finds one new star, at index 2, and pops it with number 0; going
// from 0 to 3 pops three, numbered 0, 1 and 2.
bool WeaponSlot::ShowStars(std::span<const Ref<Object>> stars, int level, bool animate) {
    int newStars = 0;
    for (int index = 0; const Ref<Object>& star : stars) {
        const bool lit = index++ < level;
        // Has to be read before SetActive below, which overwrites the old state.
        const bool isNew = lit && !star->IsActiveSelf();
        star->SetActive(lit);
        if (isNew && animate)
            WeaponDisplay::PopStar(*star, newStars);
        newStars += isNew;
    }
    return newStars > 0;
}

void WeaponSlot::Describe(Fields& fields) {
    fields.Required("m_ui3DImage", m_ui3DImage);
    fields.Required("m_equippedImage", m_equippedImage);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("m_notDiscoveredIcon", m_notDiscoveredIcon);
    fields.Required("m_pricePanel", m_pricePanel);
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_lockedColor", m_lockedColor);
    fields.Required("m_notDiscoveredColor", m_notDiscoveredColor);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_backgroundSprites", m_backgroundSprites);
    fields.Required("m_unlockedBackgroundColor", m_unlockedBackgroundColor);
    fields.Required("m_lockedBackgroundColor", m_lockedBackgroundColor);
    fields.Required("m_notDiscoveredBackgroundColor", m_notDiscoveredBackgroundColor);
    fields.Required("m_stars", m_stars);
    fields.Required("m_hollowStarsContainer", m_hollowStarsContainer);
    fields.Required("m_upgradeAnimation", m_upgradeAnimation);
    fields.Operation("OnClick", this, &WeaponSlot::OnClick);
}

// The enum needs its `::` here, because inside the class the plain name means the member
// WeaponSlot::WeaponType. The popup may be null: the price then stays hidden and a tap shows the
// unlock note.
void WeaponSlot::Setup(::WeaponType type, const Ref<WeaponSlotPopup>& popupToOpen) {
    m_weaponType = type;
    m_popupToOpen = popupToOpen;
    // Refreshing shows the model of an owned weapon.
    if (!Shortcuts::SaveData().AllWeaponData.at(type).Unlocked)
        ShowModel();

    const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    // The hidden slot is still set up to the end, so it keeps a valid state and can be found by
    // type.
    if (weapons.GetWeaponTemplate(type)->HideInInventory())
        Owner().SetActive(false);
    const EWeaponRarity rarity = weapons.WeaponRarity.at(type);
    // The rarity's numeric value is the index, so the sprites must be in the order of the enum.
    // Without a rarity, or with the parameter off, the template's own sprite stays.
    if (Shortcuts::GameParameters().NewWeaponUnlock.Value() && rarity != EWeaponRarity::NONE)
        m_backgroundImage->SetSprite(m_backgroundSprites.at(static_cast<std::size_t>(rarity)));
    m_upgradeAnimation->Owner().SetActive(false);
    SetIsEquipped(type == Shortcuts::SaveData().CurrentWeapon);
    RefreshState(false);
}

void WeaponSlot::RefreshState(bool animateStars) {
    const WeaponData& record = Shortcuts::SaveData().AllWeaponData.at(m_weaponType);
    Image& preview = *m_ui3DImage->RawImage();
    // Unlocked is tested first, so an owned weapon counts as unlocked whatever its Discovered flag
    // says.
    if (record.Unlocked) {
        m_state = EState::UNLOCKED;
        preview.SetColor(Color::White());
        m_backgroundImage->SetColor(m_unlockedBackgroundColor);
        ShowModel();
    } else if (record.Discovered) {
        m_state = EState::LOCKED;
        preview.SetColor(m_lockedColor);
        m_backgroundImage->SetColor(m_lockedBackgroundColor);
    } else {
        m_state = EState::NOT_DISCOVERED;
        preview.SetColor(m_notDiscoveredColor);
        m_backgroundImage->SetColor(m_notDiscoveredBackgroundColor);
    }
    m_lockIcon->SetActive(m_state == EState::LOCKED);
    m_notDiscoveredIcon->SetActive(m_state == EState::NOT_DISCOVERED);
    m_hollowStarsContainer->SetActive(record.Unlocked);
    // Needs m_state to be up to date, as the icons above do.
    ShowPrice();
    // A weapon not owned shows no stars, even if its record holds a level.
    if (ShowStars(m_stars, record.Unlocked ? record.Level : 0, animateStars))
        OnUpgraded();
}

void WeaponSlot::ShowModel() {
    m_ui3DImage->ChangePreviewObject(WeaponDisplay::Placeholder(m_weaponType), "default");
}

void WeaponSlot::ShowPrice() {
    const WeaponBase& weapon = *Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(m_weaponType);
    // A premium weapon's price is left out here, and so is that of a slot without a popup.
    const bool shown = m_state == EState::LOCKED && !weapon.IsPremium() && m_popupToOpen;
    m_pricePanel->SetActive(shown);
    m_priceText->Owner().SetActive(shown);
    if (m_state == EState::LOCKED)
        m_priceText->SetText(fmt::format("<sprite=1>{0}", weapon.GetUnlockCost()));
}

void WeaponSlot::OnUpgraded() {
    // Stopping first lets a second upgrade restart an animation that is still running. Setup
    // leaves its object inactive, so it is switched on before playing.
    m_upgradeAnimation->Stop();
    m_upgradeAnimation->Owner().SetActive(true);
    m_upgradeAnimation->Owner().SetLocalPosition(Vec3(0));
    m_upgradeAnimation->Play();
}

void WeaponSlot::OnClick() {
    if (!m_popupToOpen || m_state == EState::NOT_DISCOVERED)
        return Shortcuts::Get<WeaponUnlockInfo>()->Show(Owner().Position(), m_weaponType);
    // Set before the popup opens, because the panel redraws its remembered weapon when the popup
    // it listens to is shown. The other way round, it would draw the weapon tapped before.
    Shortcuts::Get<WeaponInventoryStatPanel>()->SetCurrentWeapon(m_weaponType);
    m_popupToOpen->Show(m_weaponType, this);
}

// A locked slot counts as a success too, since a tap on it can open the popup.
UIButton::FeedbackType WeaponSlot::GetFeedback() {
    return UIButton::FeedbackFor(m_state != EState::NOT_DISCOVERED);
}
