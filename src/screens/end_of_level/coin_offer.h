#pragma once

#include "engine/math/curve.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class Text;
inline namespace QuillLib {
class CurrencyFXUI;
}

/// What every offer to multiply a level's earnings for a video shares.
class CoinOffer : public UIBehaviour {
public:
    /// The first levels are kept free of video offers.
    static bool IsPastFirstLevels();

protected:
    void Describe(Fields& fields) override;

    int CoinReward() const { return m_coinReward; }
    void SetCoinReward(int reward);
    /// Reports the reward and flies it into the wallet.
    void PayGaugeReward(CurrencyFXUI& flyIn, std::function<void()> onEnd) const;

private:
    Ref<Text> m_coinText;
    int m_coinReward = 0;
};

/// An offer in the lobby, with a ring that shows how long it will stay.
class TimedCoinOffer : public CoinOffer {
protected:
    void Describe(Fields& fields) override;

    /// What multiplying the coins picked up in the last level adds to them.
    static int ExtraCoins(float multiplier);

    /// Activates it and shows its view with a full timer, unless it is too early in the game.
    void Offer();
    void ShowTimeLeft() const;
    void ShowFullTimer() const { ShowTimer(1); }
    /// Hides the view when the time is up, which stands still while something covers the lobby.
    void CountDown();

private:
    void ShowTimer(float fill) const;

    Ref<Image> m_timerImage;
    Gradient m_timerColorGradient;
    float m_disappearTimer = 0; ///< Scaled seconds.
};
