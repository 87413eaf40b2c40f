/*
 * Ties the inventory to its save record. The system shares ownership of that record, so the
 * inventory lives as long as the system holds it.
 */
#pragma once

#include "core/items/inventory.h"

inline namespace QuillLib {

struct ItemSystemSaveData : Described {
    static std::shared_ptr<ItemSystemSaveData> Load();

    GInventory Inventory;

    void Describe(Fields& fields) override;
};

/// Holds on to the saved inventory.
class ItemSystem : public Referable {
public:
    static void RunOnStart();

    ItemSystem();

    std::shared_ptr<ItemSystemSaveData> ItemSaveData;
};

} // namespace QuillLib
