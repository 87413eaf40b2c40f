#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

#include <optional>

/// A panel of heroes. It goes once the player has them all, unless they came with the pack.
class CharacterPack : public UIBehaviour {
public:
    void UnlockSkins();
    void Refresh();

private:
    void Describe(Fields& fields) override;
    void OnShow() override { Refresh(); }
    void VisibleUpdate() override { Refresh(); }

    std::vector<EPlayerSkinType> m_skinGiven;
    Ref<Object> m_characterPanel;
};

/// The same for weapons.
class WeaponPack : public UIBehaviour {
public:
    void UnlockWeapons();
    void Refresh();

private:
    void Describe(Fields& fields) override;
    void OnShow() override { Refresh(); }
    void VisibleUpdate() override { Refresh(); }

    std::vector<WeaponType> m_weaponGiven;
    Ref<Object> m_weaponPanel;
};

/// Shows some objects to a player who holds a product, and others to one who does not.
class ProductOwnership : public UIBehaviour {
public:
    bool IsHeld() const;

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    std::string m_productId; ///< Empty for any of the no-ads products.
    std::vector<Ref<Object>> m_whenHeld;
    std::vector<Ref<Object>> m_whenNotHeld;
};

/// A list of products under one line. It starts closed for a player who holds them all, and then stays as he leaves it.
class ProductFold : public UIBehaviour {
public:
    void SetOpen(bool open);

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    void Toggle();
    void Show(bool open);

    Ref<Object> m_list;
    Ref<Object> m_ownedMark;
    Ref<Object> m_chevron; ///< Points to the right, or down at the open list.
    std::optional<bool> m_choice;
};

/// Switches off the gem counter's button while its view is visible, for a view that the shop would open under.
class NoGemOfferInUI : public UIBehaviour {
private:
    void OnShow() override;
    void OnHidden() override;
};

/// Picks the look of an offer, by a game parameter or by the player's segment.
class IAP_VariantSwapper : public Component {
public:
    enum class IAP_VariantType { Ads, StarterPack, PremiumPack, Subscription, WeaponPack };

    virtual void HandleVariants();
    /// An id past the end gives the first, and a negative one none.
    void SelectVariant(int id);
    void SetAdIcon(int id);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { HandleVariants(); }

    std::vector<Ref<Object>> m_variants;
    IAP_VariantType m_type = IAP_VariantType::Ads;
    Ref<Object> m_addIcon; ///< Needed by the two packs that follow the segment.
};

/// Late in the game the no-ads offer takes its third look, or a later one.
class Ad_VariantSwapper : public IAP_VariantSwapper {
public:
    void HandleVariants() override;
};
