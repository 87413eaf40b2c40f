#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/views/ui_behaviour.h"

class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// A thing in the shop's window that the inventory sells. It says what it costs, or where it has to be found first, and
/// a tap leads to it.
class ShowcaseTile : public UIBehaviour {
protected:
    struct Offer {
        bool isOwned = false;
        int gems = 0;
        int world = 0; ///< Where it is still to be found; 0 once it can be bought.
    };

    void Describe(Fields& fields) override;
    virtual Offer GetOffer() const = 0;
    virtual void OpenInInventory() const = 0;

private:
    void OnStart() override;
    void OnShow() override;
    void RefreshPriceColor();
    void OnClick();

    Ref<Object> m_ownedPanel;
    Ref<Object> m_pricePanel;
    Ref<Text> m_priceText;
    Ref<TranslateTMP> m_placeText;
    Color m_tooDearColor;
    int m_price = 0;
};

class SkinShowcaseTile : public ShowcaseTile {
private:
    void Describe(Fields& fields) override;
    Offer GetOffer() const override;
    void OpenInInventory() const override;

    EPlayerSkinType m_skin = EPlayerSkinType::DEFAULT;
};

class WeaponShowcaseTile : public ShowcaseTile {
private:
    void Describe(Fields& fields) override;
    Offer GetOffer() const override;
    void OpenInInventory() const override;

    WeaponType m_weapon = WeaponType::RIFLE;
};
