#pragma once

#include "core/settings_asset.h"
#include "engine/canvas/sprite.h"

#include <functional>
#include <map>

inline namespace QuillLib {

/// A kind of money, as a file in `assets/currencies/`. Saves know it by that file's name.
class GCurrency : public Asset {
public:
    static constexpr std::string_view kFolder = "currencies";

    using StringSpriteDictionary = std::map<std::string, Sprite>;

    std::string CurrencyName;
    StringSpriteDictionary Icons;

    /// The icon that screens show.
    const Sprite& DefaultIcon() const { return Icons.at("default"); }

    virtual void HandleTransaction(const std::function<void(bool)>& resultCallback, float price) = 0;
    /// An independent currency keeps no balance in the wallet, and is always affordable.
    virtual bool IsIndependent() const = 0;

protected:
    void Describe(Fields& fields) override;
};

/// Money that is kept in the player's wallet.
class GSoftCurrency : public GCurrency {
public:
    /// Reports success first, and takes the money afterwards.
    void HandleTransaction(const std::function<void(bool)>& resultCallback, float price) override;
    bool IsIndependent() const override { return false; }
};

struct GCurrencyAmount {
    Ref<GCurrency> Currency;
    float Amount = 0;

    void Describe(Fields& fields);
};

/// The game's currencies, and which of them are its coins, gems and weapon tokens.
class GCurrencyList : public SettingsAssetSingleton<GCurrencyList> {
public:
    std::vector<Ref<GCurrency>> Currencies;
    Ref<GCurrency> MainCurrency;
    Ref<GCurrency> HardCurrency;
    Ref<GCurrency> WeaponTokenCurrency;

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
