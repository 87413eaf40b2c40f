#include "screens/lobby/refill_widgets.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/energy/energy_manager.h"
#include "economy/energy/life_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(LifeWidget);
REGISTER_COMPONENT(EnergyWidget);
REGISTER_COMPONENT(LifePopup);
REGISTER_COMPONENT(EnergyPopup);
REGISTER_COMPONENT(DisableObjectEnergyLife);

namespace {

constexpr float kRefreshSeconds = 1;

struct StockState {
    int count;
    TimeSpan refillTime;
    int max;
    int perVideo;
};

StockState StateOf(Stock stock) {
    const GameSaveData& save = Shortcuts::SaveData();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (stock == Stock::Lives) {
        return {save.AvailableLife, TimeSpan::FromSeconds(save.LifeRefillCooldown), parameters.MaxLifeAmount,
                parameters.LifeEarnedWithRV};
    }
    return {save.AvailableEnergy, TimeSpan::FromSeconds(save.EnergyRefillCooldown), parameters.MaxEnergyAmount,
            parameters.EnergyEarnedWithRV};
}

/// Calls `OnNoAdsOwned` now if the player holds no-ads, and otherwise when he comes to.
template <class Listener>
void WatchForNoAds(Listener* listener) {
    ProductHoldings& holdings = *Shortcuts::Get<ProductHoldings>();
    if (holdings.HoldsNoAds())
        return listener->OnNoAdsOwned();
    for (const std::string& product : holdings.NoAdsProducts()) {
        holdings.RegisterCallback(product, {listener, [listener](bool held) {
                                                if (held)
                                                    listener->OnNoAdsOwned();
                                            }});
    }
}

} // namespace

void StockWidget::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
    fields.Required("m_infinity", m_infinity);
    fields.Optional("m_enableLifeSystem", m_enableLifeSystem);
    fields.Optional("m_payToPlay", m_payToPlay);
}

void StockWidget::OnCreate() {
    m_infinity->SetActive(false);
    WatchForNoAds(this);
    Owner().SetActive(m_payToPlay && m_enableLifeSystem == (m_stock == Stock::Lives));
}

void StockWidget::OnNoAdsOwned() {
    m_infinity->SetActive(true);
    m_text->Owner().SetActive(false);
}

void StockWidget::OnShow() {
    if (m_dirty)
        RefreshText(StateOf(m_stock).count);
}

void StockWidget::RefillTimeChanged(float /*newTime*/) {
    if (const int count = StateOf(m_stock).count; count <= 0)
        RefreshText(count);
}

void StockWidget::RefreshText(int amount) {
    m_dirty = !GetUIView()->IsVisible();
    if (m_dirty)
        return;
    const StockState state = StateOf(m_stock);
    m_text->SetText(amount > 0 ? fmt::format("{0}/{1}", amount, state.max)
                               : fmt::format("{0:02}:{1:02}", state.refillTime.Minutes(), state.refillTime.Seconds()));
}

void LifeWidget::OnStart() {
    LifeManager& lives = *Shortcuts::Get<LifeManager>();
    lives.OnLifeChanged.Add(this, &LifeWidget::LifeChanged);
    lives.OnRefillTimeChanged.Add(this, &LifeWidget::RefillTimeChanged);
}

void EnergyWidget::OnStart() {
    EnergyManager& energy = *Shortcuts::Get<EnergyManager>();
    energy.OnEnergyChanged.Add(this, &EnergyWidget::EnergyChanged);
    energy.OnRefillTimeChanged.Add(this, &EnergyWidget::RefillTimeChanged);
}

void RefillPopup::Describe(Fields& fields) {
    fields.Required("m_descriptionText", m_descriptionText);
    fields.Required("m_buttonText", m_buttonText);
}

void RefillPopup::OnCreate() {
    m_descriptionKey = m_descriptionText->GetText();
    const int amount = StateOf(m_stock).perVideo;
    m_buttonText->SetText(m_stock == Stock::Lives ? fmt::format("+{0} <sprite=2>", amount)
                                                  : fmt::format("+{0} <sprite=0>", amount));
}

void RefillPopup::VisibleUpdate() {
    if (Time::UnscaledNow() <= m_lastRefreshTime + kRefreshSeconds)
        return;
    m_lastRefreshTime = Time::UnscaledNow();
    RefreshText();
}

void RefillPopup::RefreshText() {
    const StockState state = StateOf(m_stock);
    const TimeSpan wait = state.count <= 0 ? state.refillTime : TimeSpan{};
    m_descriptionText->SetTextFast(m_descriptionKey, state.perVideo, fmt::format("{:02}", wait.Minutes()),
                                   fmt::format("{:02}", wait.Seconds()));
}

void RefillPopup::StartLevel() {
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    GetUIView()->Hide();
}

void LifePopup::Describe(Fields& fields) {
    RefillPopup::Describe(fields);
    fields.Operation("AddLife", this, &LifePopup::AddLife);
}

void LifePopup::AddLife() {
    LifeManager::AddLife(Shortcuts::GameParameters().LifeEarnedWithRV);
    StartLevel();
}

void EnergyPopup::Describe(Fields& fields) {
    RefillPopup::Describe(fields);
    fields.Operation("AddEnergy", this, &EnergyPopup::AddEnergy);
}

void EnergyPopup::AddEnergy() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    EnergyManager::AddEnergy(parameters.EnergyEarnedWithRV);
    if (!parameters.FreeStartAfterEnergyRV.Value())
        EnergyManager::ConsumeEnergy(1);
    StartLevel();
}

void DisableObjectEnergyLife::Describe(Fields& fields) {
    fields.Optional("IsLifeRelatedObject", IsLifeRelatedObject);
    fields.Optional("UseNoAds", UseNoAds);
    fields.Optional("m_enableLifeSystem", m_enableLifeSystem);
    fields.Optional("m_payToPlay", m_payToPlay);
}

void DisableObjectEnergyLife::OnStart() {
    Owner().SetActive(m_payToPlay && m_enableLifeSystem == IsLifeRelatedObject);
    if (UseNoAds)
        WatchForNoAds(this);
}
