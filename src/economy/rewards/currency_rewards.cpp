/*
 * Pays out rewards in coins, gems or tokens. The base class picks names, factors and fly-in
 * effects by comparing the reward's currency with the two known ones, and its subclasses supply
 * the amount through GetAmount. A fixed reward scales its own quantity, whereas a random one
 * scales the number its owner drew and passes back in OverrideData. Claim then plays the fly-in
 * with that amount and hands over the end callback.
 */
#include "economy/rewards/currency_rewards.h"

#include "core/items/currency.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"

REGISTER_TYPE(RewardCurrency);
REGISTER_TYPE(RewardCurrencyRandom);

namespace {

constexpr int kBursts = 10;

} // namespace

CurrencyRewardBase::CurrencyRewardBase(const Ref<GCurrency>& currency)
    : RewardBase(currency == Shortcuts::HardCurrency() ? RewardType::GEM : RewardType::COIN), m_currency(currency) {}

void CurrencyRewardBase::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_currency", m_currency);
}

// Defined in this source file, so only code here can instantiate it. A subclass in another file
// that needs it would require the definition in the header.
template <class T>
T CurrencyRewardBase::ByCurrency(T coins, T gems, T tokens) const {
    if (m_currency == Shortcuts::HardCurrency())
        return gems;
    // Tokens are the fallback: a currency that is neither the hard nor the main one is treated as
    // such.
    return m_currency == Shortcuts::MainCurrency() ? coins : tokens;
}

Sprite CurrencyRewardBase::GetTexture(const OverrideData&) const {
    return m_currency->DefaultIcon();
}

std::string CurrencyRewardBase::GetName(const OverrideData&, bool) const {
    return ByCurrency<const char*>("COINS", "GEMS", "TOKENS");
}

int CurrencyRewardBase::Scaled(int quantity, const OverrideData& data) const {
    // Tokens share the factor of gems.
    const float factor = ByCurrency(data.MainCurrencyFactor, data.GemCurrencyFactor, data.GemCurrencyFactor);
    // Rounds to a whole amount: 5 at a factor of 0.25 is 1.25 and becomes 1.
    return Math::RoundToInt(factor * static_cast<float>(quantity));
}

void CurrencyRewardBase::FlyIn(const OverrideData& data, std::function<void()> onEnd, float speedFactor) const {
    // The effect for the reward's currency must be set in the data, as it is used without a check.
    // GetAmount is virtual, so the same call serves fixed and drawn amounts.
    ByCurrency(data.MainCurrencyFX, data.HcCurrencyFX, data.WtCurrencyFX)
        ->Play(GetAmount(data), data.CurrencyFXDisplayQuantityText, std::move(onEnd), kBursts, 1, speedFactor);
}

void RewardCurrency::Describe(Fields& fields) {
    CurrencyRewardBase::Describe(fields);
    fields.Required("m_quantity", m_quantity);
}

void RewardCurrency::Claim(const OverrideData& overrideData, std::function<void()> onEnd) {
    // Reports the scaled amount, the same one that flies in, and does so before the effect starts.
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(
        AnalyticManager::ResourceEventFlowType::Source,
        ByCurrency<const char*>("soft_currency", "hard_currency", "blue_tokens"),
        static_cast<float>(GetAmount(overrideData)), "reward", overrideData.Origin);
    FlyIn(overrideData, std::move(onEnd), overrideData.CurrencySpeedFactor);
}

std::string RewardCurrency::GetName(const OverrideData& overrideData, bool translation) const {
    return translation ? ByCurrency<const char*>("ui_coins", "ui_gems", "TOKENS")
                       : CurrencyRewardBase::GetName(overrideData, translation);
}

void RewardCurrencyRandom::Describe(Fields& fields) {
    CurrencyRewardBase::Describe(fields);
    fields.Required("m_minQuantity", m_minQuantity);
    fields.Required("m_maxQuantity", m_maxQuantity);
}

int RewardCurrencyRandom::GetAmount(const OverrideData& overrideData) const {
    // Gives null when the data holds no int, which is the case before a draw; the least amount
    // then stands in.
    const int* drawn = std::get_if<int>(&overrideData.RandomData);
    return Scaled(drawn ? *drawn : m_minQuantity, overrideData);
}

void RewardCurrencyRandom::Claim(const OverrideData& overrideData, std::function<void()> onEnd) {
    // Flies at a fixed speed factor of 1, whatever CurrencySpeedFactor says, and reports no
    // resource event here.
    FlyIn(overrideData, std::move(onEnd), 1);
}

bool RewardCurrencyRandom::GenerateRandomValue(RewardRandomData& output) const {
    // The draw is stored unscaled, since GetAmount applies the factor each time it is asked. With
    // bounds of 5 and 10 it yields 5 to 9.
    output = Random::Range(m_minQuantity, m_maxQuantity);
    return true;
}
