/*
 * Defines the accessors that need the full types of managers and records. Save data comes from the
 * active slot, the rest from the singleton registry.
 */
#include "core/shortcuts.h"

#include "core/items/currency.h"
#include "core/items/item_system.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"

// Ask again after a change of slot: a reference obtained earlier still leads into the retired one.
QuillLibSaveData& QuillLibCoreShortcuts::QuillLibData() {
    return SaveManager::Instance().SaveSlotData()->QuillLibSaveData;
}

Ref<GCurrency> QuillLibShortcuts::MainCurrency() {
    return QuillLibCoreShortcuts::Get<GCurrencyList>()->MainCurrency;
}

GInventory& QuillLibShortcuts::Inventory() {
    return QuillLibCoreShortcuts::Get<ItemSystem>()->ItemSaveData->Inventory;
}

GameSaveData& Shortcuts::SaveData() {
    // The save manager accepts no slot whose game record is of another class.
    return static_cast<GameSaveData&>(*SaveManager::Instance().SaveSlotData()->GameSaveData);
}

Ref<GCurrency> Shortcuts::HardCurrency() {
    return Get<GCurrencyList>()->HardCurrency;
}

Ref<GCurrency> Shortcuts::WeaponTokenCurrency() {
    return Get<GCurrencyList>()->WeaponTokenCurrency;
}
