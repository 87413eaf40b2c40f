/*
 * Keeps one worn item per category and lets an item equip itself when it is used. Using one writes
 * it into the inventory inside the manager's save record, and the change event follows. The
 * manager loads that record as it is built and only then walks the default items, so saved choices
 * are in place before a default is considered.
 */
#include "core/skins/skin_system.h"

#include "core/items/inventory.h"
#include "core/save/save_slot_data.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/scene/object.h"

REGISTER_ASSET(SkinItem);
REGISTER_TYPE(SkinSystemSaveData);
REGISTER_SETTINGS(SkinSettings, "skins");

SkinInventory& Shortcuts::PlayerSkins() {
    return Get<SkinManager>()->SkinSystemSaveData->PlayerSkins;
}

void SkinItem::Describe(Fields& fields) {
    GItem::Describe(fields);
    fields.Required("m_category", m_category);
    fields.Optional("Material", Material);
    fields.Optional("Template", Template);
}

bool SkinItem::Use(int /*quantity*/) {
    Shortcuts::PlayerSkins().EquipSkin(m_category, this);
    return true;
}

GItem::Preview SkinItem::GetPreviewObject() const {
    // The object goes before the material, and the icon serves when neither is set.
    if (Template)
        return Ref<Referable>(Template);
    return Material ? Preview(Ref<Referable>(Material)) : Preview(Icon);
}

void SkinInventory::Describe(Fields& fields) {
    fields.Optional("m_equippedSkins", m_equippedSkins);
}

void SkinInventory::EquipSkin(SkinCategory category, const Ref<SkinItem>& item) {
    // Stored before the event is raised, so that a handler asking for the current skin gets the
    // new one.
    m_equippedSkins[category] = item;
    OnSkinChanged(category, item);
}

Ref<SkinItem> SkinInventory::GetCurrentSkin(SkinCategory category) const {
    const auto entry = m_equippedSkins.find(category);
    return entry != m_equippedSkins.end() ? entry->second : nullptr;
}

bool SkinInventory::HasSkinEquipped(const Ref<GItem>& item) const {
    // Null is ruled out first, since it would otherwise match an entry that holds no item.
    return item &&
           std::ranges::any_of(m_equippedSkins, [&](const auto& entry) { return entry.second.Get() == item.Get(); });
}

std::shared_ptr<SkinSystemSaveData> SkinSystemSaveData::Load() {
    return LoadModuleRecord<SkinSystemSaveData>();
}

void SkinSystemSaveData::Describe(Fields& fields) {
    fields.Optional("PlayerSkins", PlayerSkins);
}

void SkinSettings::Describe(Fields& fields) {
    fields.Optional("DefaultSkins", DefaultSkins);
}

void SkinManager::RunOnStart() {
    QuillLibCoreShortcuts::InitSingleton(CreateForRun<SkinManager>().Get());
}

SkinManager::SkinManager() : SkinSystemSaveData(QuillLib::SkinSystemSaveData::Load()) {
    SkinInventory& worn = SkinSystemSaveData->PlayerSkins;
    for (const Ref<SkinItem>& item : QuillLibCoreShortcuts::Get<SkinSettings>()->DefaultSkins) {
        if (!item)
            continue;
        QuillLibShortcuts::Inventory().AddItem(item);
        // With a saved hat and no saved colour, the default hat stays off and the default colour
        // goes on. Of two defaults in one category the first wins, because the second finds it
        // filled.
        if (!worn.GetCurrentSkin(item->Category()))
            worn.EquipSkin(item->Category(), item);
    }
}
