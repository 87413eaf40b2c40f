#include "screens/modes/mode_recaps.h"

#include "core/items/inventory.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_COMPONENT(BonusLevelRecap);
REGISTER_COMPONENT(InfiniteModeRecap);
REGISTER_COMPONENT(BonusLevelCoinMultiplierGauge);
REGISTER_COMPONENT(InfiniteModeWeaponTokenMultiplierGauge);

namespace {

BonusLevelManager& Arena() {
    return *Shortcuts::Get<BonusLevelManager>();
}

InfiniteModeWaveLogic& Waves() {
    return *Shortcuts::Get<InfiniteModeWaveLogic>();
}

void BlockTouches(bool blocked) {
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(blocked);
}

void ReportIncome(const std::string& currency, int amount, const std::string& itemType, const std::string& itemId) {
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Source, currency,
                                                          static_cast<float>(amount), itemType, itemId);
}

int Extra(float multiplier, int coins) {
    return Math::RoundToInt((multiplier - 1) * static_cast<float>(coins));
}

} // namespace

bool ModeRecap::TrySettle() {
    return !std::exchange(m_isSettled, true);
}

void ModeRecap::Describe(Fields& fields) {
    fields.Required("m_zombieKilledCounter", m_zombieKilledCounter);
    fields.Required("m_gemEarnedCounter", m_gemEarnedCounter);
    fields.Required("m_waveCounter", m_waveCounter);
}

void ModeRecap::ShowTotals(int kills, int waves) const {
    m_zombieKilledCounter->SetText(std::to_string(kills));
    m_waveCounter->SetTextFast("ui_x_wave_survived", waves);
}

void ModeRecap::ShowGems(int gems) const {
    m_gemEarnedCounter->SetText(std::to_string(gems));
}

RecapGauge& ModeRecap::Gauge() const {
    return *GetComponentInChildren<RecapGauge>(Inactive::Include);
}

void ModeRecap::RefreshGauge() const {
    Gauge().Owner().SetActive(Gauge().IsWorthAVideo());
}

void BonusLevelRecap::Describe(Fields& fields) {
    ModeRecap::Describe(fields);
    fields.Required("m_goldEarnedCounter", m_goldEarnedCounter);
    fields.Required("m_goldCurrencyFXUI", m_goldCurrencyFXUI);
    fields.Required("m_gemCurrencyFXUI", m_gemCurrencyFXUI);
    fields.Required("m_gaugeTransform", m_gaugeTransform);
    fields.Required("m_gaugeCurrencyFxUI", m_gaugeCurrencyFxUI);
    fields.Required("m_bonusLevelCoinMultiplierGauge", m_bonusLevelCoinMultiplierGauge);
    fields.Operation("ClaimReward", this, &BonusLevelRecap::ClaimReward);
}

void BonusLevelRecap::OnShow() {
    ModeRecap::OnShow();
    ShowTotals(Arena().KillCount(), Arena().WaveCount());
    ShowCoins(Arena().EarnedCoins());
    ShowGems(Arena().EarnedGems());
    Arena().OnEarnedCoinsChanged.Add(this, &BonusLevelRecap::ShowCoins);
    Arena().OnEarnedGemsChanged.Add(this, &BonusLevelRecap::ShowGems);
}

void BonusLevelRecap::StopListening() {
    Arena().OnEarnedCoinsChanged.RemoveAll(this);
    Arena().OnEarnedGemsChanged.RemoveAll(this);
}

void BonusLevelRecap::ShowCoins(int coins) const {
    m_goldEarnedCounter->SetText(std::to_string(coins));
    RefreshGauge();
}

void BonusLevelRecap::ClaimReward() {
    if (!TrySettle())
        return;
    BlockTouches(true);
    m_bonusLevelCoinMultiplierGauge->Stop();
    // What is shown is what is paid, whatever still flies to the player.
    StopListening();

    m_gaugeCurrencyFxUI->Owner().SetPosition(m_gaugeTransform->Position());
    m_goldCurrencyFXUI->Owner().SetPosition(m_goldEarnedCounter->Position());
    m_gemCurrencyFXUI->Owner().SetPosition(m_gemEarnedCounter->Position());

    const int coins = Arena().EarnedCoins();
    const int gems = Arena().EarnedGems();
    const Delegate<> leave(this, &BonusLevelRecap::OnCurrencyFXEnd);
    if (coins > 0)
        m_goldCurrencyFXUI->Play(coins, true, leave);
    if (gems > 0)
        m_gemCurrencyFXUI->Play(gems, true, coins > 0 ? Delegate<>() : leave);
    if (coins <= 0 && gems <= 0)
        leave();
    ReportIncome("soft_currency", coins, "continuity", "bonusLevelEnd");
    ReportIncome("hard_currency", gems, "continuity", "bonusLevelEnd");
}

void BonusLevelRecap::OnCurrencyFXEnd() {
    BlockTouches(false);
    GetUIView()->Hide();
    Arena().ReturnToWorld();
}

void InfiniteModeRecap::Describe(Fields& fields) {
    ModeRecap::Describe(fields);
    fields.Required("m_coinEarnedCounter", m_coinEarnedCounter);
    fields.Required("m_title", m_title);
    fields.Operation("ClaimRewardAndReturn", this, &InfiniteModeRecap::ClaimRewardAndReturn);
    fields.Operation("ReturnToWorld", this, &InfiniteModeRecap::ReturnToWorld);
}

void InfiniteModeRecap::OnShow() {
    ModeRecap::OnShow();
    m_title->SetKey(Waves().WaveIndex() > 0 ? "ui_run_over" : "ui_run_cut_short");
    ShowTotals(Waves().KillCount, Waves().WaveIndex());
    ShowCoins(Waves().EarnedCoins);
    ShowGems(Waves().EarnedGems);
    Waves().OnEarnedCoinsChanged.Add(this, &InfiniteModeRecap::ShowCoins);
    Waves().OnEarnedGemsChanged.Add(this, &InfiniteModeRecap::ShowGems);
}

void InfiniteModeRecap::OnHiding() {
    Waves().OnEarnedCoinsChanged.RemoveAll(this);
    Waves().OnEarnedGemsChanged.RemoveAll(this);
}

void InfiniteModeRecap::ShowCoins(int coins) const {
    m_coinEarnedCounter->SetText(std::to_string(coins));
    RefreshGauge();
}

void InfiniteModeRecap::ClaimRewardAndReturn() {
    if (!TrySettle())
        return;
    Waves().CollectRewards();
    ReturnToWorld();
}

void InfiniteModeRecap::ReturnToWorld() {
    GetUIView()->Hide();
    Shortcuts::Get<InfiniteMode>()->ExitInfiniteMode();
}

void RecapGauge::ReportReward(const std::string& itemId) const {
    ReportIncome("soft_currency", CoinReward(), "reward", itemId);
}

int BonusLevelCoinMultiplierGauge::GetCoinReward(float sectorMultiplier) const {
    return Extra(sectorMultiplier, Arena().EarnedCoins());
}

void BonusLevelCoinMultiplierGauge::ClaimReward() {
    if (CoinReward() <= 0 || Owner().GetComponentInParent<BonusLevelRecap>()->IsSettled())
        return;
    ReportReward("bonusLevelCoinMultiplierGauge");
    m_currencyFXUI->Play(CoinReward());
}

void InfiniteModeWeaponTokenMultiplierGauge::Describe(Fields& fields) {
    RecapGauge::Describe(fields);
    fields.Required("m_infiniteModeRecap", m_infiniteModeRecap);
}

int InfiniteModeWeaponTokenMultiplierGauge::GetCoinReward(float sectorMultiplier) const {
    return Extra(sectorMultiplier, Waves().EarnedCoins);
}

void InfiniteModeWeaponTokenMultiplierGauge::ClaimReward() {
    if (CoinReward() <= 0 || !m_infiniteModeRecap->TrySettle())
        return;
    ReportReward("infiniteModeBlueTokenMultiplierGauge");
    m_currencyFXUI->Owner().SetPosition(Position());
    BlockTouches(true);
    m_currencyFXUI->Play(CoinReward(), true, Delegate<>(this, &InfiniteModeWeaponTokenMultiplierGauge::OnPaid));
}

void InfiniteModeWeaponTokenMultiplierGauge::OnPaid() {
    BlockTouches(false);
    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), static_cast<float>(Waves().EarnedGems));
    m_infiniteModeRecap->ReturnToWorld();
}
