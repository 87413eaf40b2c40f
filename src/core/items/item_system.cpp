/*
 * Creates the item system and registers it as a singleton. The constructor loads the saved record
 * first, so the inventory is there by the time of registration.
 */
#include "core/items/item_system.h"

#include "core/save/save_slot_data.h"
#include "engine/assets/fields.h"

REGISTER_TYPE(ItemSystemSaveData);

std::shared_ptr<ItemSystemSaveData> ItemSystemSaveData::Load() {
    return LoadModuleRecord<ItemSystemSaveData>();
}

void ItemSystemSaveData::Describe(Fields& fields) {
    fields.Optional("Inventory", Inventory);
}

void ItemSystem::RunOnStart() {
    QuillLibCoreShortcuts::InitSingleton(CreateForRun<ItemSystem>().Get());
}

ItemSystem::ItemSystem() : ItemSaveData(ItemSystemSaveData::Load()) {}
