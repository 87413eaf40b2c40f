#pragma once

#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_behaviour.h"

/// What a player who cannot pay is offered: a little of the currency for a video.
class CurrencyRVPopup : public UIBehaviour {
protected:
    void Describe(Fields& fields) override;
    /// `sprite` is the currency's icon among the text sprites.
    void ShowAmount(int amount, int sprite);

private:
    Ref<TranslateTMP> m_descriptionText;
    Ref<Text> m_buttonText;
};

class GemsRVPopup : public CurrencyRVPopup {
public:
    /// Leads to the shop instead while the shop's free gems are used up.
    void Show();
    void AddGems();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
};

class CoinsRVPopup : public CurrencyRVPopup {
public:
    void Show();
    void AddCoins();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
};

/// Makes the gem counter a way to the gem offer.
class GemsWidgetButton : public Component {
public:
    void OpenGemsRVPopup();

private:
    void Describe(Fields& fields) override;
};
