#pragma once

// The screens and tiles of the packs. A grant takes no payment, so nothing that a player can tap is bound to one.

#include "core/save/game_enums.h"
#include "screens/popups/full_screen_popup.h"

inline namespace QuillLib {
class CurrencyFXUI;
class TranslateTMP;
} // namespace QuillLib

/// A pack that is offered for some hours from the first start of the game, and counts them down until it is held.
class TimedPack : public UIBehaviour {
public:
    void RefreshTimer();

protected:
    explicit TimedPack(const char* productId) : m_productId(productId) {}

    void Describe(Fields& fields) override;
    void OnShow() override { RefreshTimer(); }
    void VisibleUpdate() override;

    virtual float DurationHours() const = 0;
    /// At every refresh after the end, with the countdown hidden.
    virtual void OnExpired() {}

private:
    const char* m_productId;
    Ref<TranslateTMP> m_timerText;
    float m_lastRefreshTime = 0; ///< Unscaled.
};

/// What the starter pack's popup and tile share.
class StarterPack : public TimedPack {
protected:
    StarterPack();

    void Describe(Fields& fields) override;
    void OnStart() override;
    float DurationHours() const override;

private:
    Ref<TranslateTMP> m_coinText;
    Ref<TranslateTMP> m_gemText;
};

/// It needs a `FullScreenPopup` beside it.
class StarterPackPopup : public StarterPack {
public:
    static constexpr std::string_view kViewName = "IAPStarterPackFullscreen";
    static inline EFullscreenOrigin FullscreenOrigin = EFullscreenOrigin::UNKNOWN;

    /// The coins and gems are paid once in a save.
    void ClaimRewards();
    void AfterClaimClose();

private:
    void Describe(Fields& fields) override;
    void OnExpired() override;
    void FlyIn(CurrencyFXUI& effect, int amount, bool StarterPackPopup::* finished);

    Ref<CurrencyFXUI> m_coinFX;
    Ref<CurrencyFXUI> m_gemFX;
    bool m_finishedCoins = true;
    bool m_finishedGems = true;
};

class StarterPackShop : public StarterPack {
public:
    void ShowPopup();

private:
    void Describe(Fields& fields) override;
    void OnExpired() override { Owner().SetActive(false); }
};

/// The screen of a pack of gems, a weapon and a skin.
class HeroPackScreen : public TimedPack {
protected:
    using TimedPack::TimedPack;

    void Describe(Fields& fields) override;
    void OnStart() override;

    virtual int GemAmount() const = 0;
    void Grant(WeaponType weapon, EPlayerSkinType skin);

private:
    Ref<TranslateTMP> m_coinText; ///< Shows the gems.
    Ref<CurrencyFXUI> m_gemFX;
};

class PremiumPackScreen : public HeroPackScreen {
public:
    static inline EFullscreenOrigin FullscreenOrigin = EFullscreenOrigin::UNKNOWN;

    PremiumPackScreen();
    void ClaimRewards();

private:
    float DurationHours() const override;
    int GemAmount() const override;
};

class ProPackScreen : public HeroPackScreen {
public:
    static inline EFullscreenOrigin FullscreenOrigin = EFullscreenOrigin::UNKNOWN;

    ProPackScreen();
    void ClaimRewards();

private:
    float DurationHours() const override;
    int GemAmount() const override;
};

/// The tile of such a pack.
class HeroPackShop : public Component {
protected:
    void Describe(Fields& fields) override;

    Ref<TranslateTMP> m_coinText; ///< Shows the gems.
};

class PremiumPackShop : public HeroPackShop {
    void OnStart() override;
};

class ProPackShop : public HeroPackShop {
    void OnStart() override;
};

class BananaPack : public Component {
public:
    void OnOwned();
};

/// The grant of the VIP offer.
class UnlockVipButton : public Component {
public:
    static constexpr std::string_view kViewName = "IAPSubsFullscreen";
    static inline EFullscreenOrigin FullscreenOrigin = EFullscreenOrigin::UNKNOWN;

    void UnlockVip();
};
