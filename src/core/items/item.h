#pragma once

#include "core/items/currency.h"

#include <variant>

inline namespace QuillLib {

enum class GItemRarity { COMMON, RARE, EPIC, LEGENDARY, UNIQUE };

/// Something that can be bought, held and used, as a file in `assets/items/`. Saves know it by that file's name.
class GItem : public Asset {
public:
    static constexpr std::string_view kFolder = "items";

    /// A picture, or a template or asset to be shown in 3D.
    using Preview = std::variant<Sprite, Ref<Referable>>;

    std::string Name;
    Sprite Icon;
    std::vector<GCurrencyAmount> Worth; ///< The first is the default price.
    int MaxQuantity = 1;
    bool Consumable = false;
    bool AutoUse = false; ///< Used as soon as it is bought.
    GItemRarity ItemRarity = GItemRarity::COMMON;
    Ref<Object> PreviewObject; ///< The template that shows it in the UI.

    virtual bool Use(int quantity) = 0;
    virtual Preview GetPreviewObject() const { return Icon; }

    /// Without such a price, both warn and give no currency and 0.
    GCurrencyAmount GetDefaultWorth() const;
    GCurrencyAmount GetWorthForCurrency(const Ref<GCurrency>& currency) const;

    /// Such an item is gone as soon as it is bought, and never stored.
    bool IsSpentOnPurchase() const { return AutoUse && Consumable; }

protected:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
