#pragma once

// The framework's own small skin module: items that are equipped by category. The game's heroes and colours are
// `PlayerSkin`, which does not use it.

#include "core/items/item.h"
#include "core/settings_asset.h"
#include "engine/base/event.h"

#include <map>

class Material;

inline namespace QuillLib {

enum class SkinCategory { BODY_COLOR, HAT };

class SkinItem : public GItem {
public:
    Ref<::Material> Material;
    Ref<Object> Template;

    SkinCategory Category() const { return m_category; }
    /// Puts it on the player, whatever the quantity.
    bool Use(int quantity) override;
    Preview GetPreviewObject() const override;

protected:
    void Describe(Fields& fields) override;

private:
    SkinCategory m_category = SkinCategory::BODY_COLOR;
};

/// What one figure wears: at most one item of each category.
class SkinInventory {
public:
    /// Also raised for the item that was already worn.
    Event<SkinCategory, const Ref<SkinItem>&> OnSkinChanged;

    void EquipSkin(SkinCategory category, const Ref<SkinItem>& item);
    Ref<SkinItem> GetCurrentSkin(SkinCategory category) const;
    bool HasSkinEquipped(const Ref<GItem>& item) const;

    void Describe(Fields& fields);

private:
    std::map<SkinCategory, Ref<SkinItem>> m_equippedSkins;
};

struct SkinSystemSaveData : Described {
    static std::shared_ptr<SkinSystemSaveData> Load();

    SkinInventory PlayerSkins;

    void Describe(Fields& fields) override;
};

class SkinSettings : public SettingsAssetSingleton<SkinSettings> {
public:
    std::vector<Ref<SkinItem>> DefaultSkins;

private:
    void Describe(Fields& fields) override;
};

/// Holds on to what the player wears. The default skins fill the empty categories, and never replace a choice.
class SkinManager : public Referable {
public:
    static void RunOnStart();

    SkinManager();

    std::shared_ptr<QuillLib::SkinSystemSaveData> SkinSystemSaveData;
};

} // namespace QuillLib
