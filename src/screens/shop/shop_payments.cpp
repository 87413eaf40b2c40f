#include "screens/shop/shop_payments.h"

#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/widgets/input_blocker.h"

namespace {

using enum AnalyticManager::ResourceEventFlowType;

void Report(AnalyticManager::ResourceEventFlowType flow, const std::string& currency, int amount,
            const std::string& itemType, const std::string& itemId) {
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(flow, currency, static_cast<float>(amount), itemType, itemId);
}

} // namespace

void ShopPayments::SaveAhead(int coins, int gems) {
    std::vector<std::pair<Ref<GCurrency>, float>> amounts;
    if (gems > 0)
        amounts.emplace_back(Shortcuts::HardCurrency(), static_cast<float>(gems));
    if (coins > 0)
        amounts.emplace_back(Shortcuts::MainCurrency(), static_cast<float>(coins));
    // The world's earnings would otherwise count it now, and again as it lands.
    const std::vector<WorldData> statistics = Shortcuts::SaveData().WorldsData;
    for (const auto& [currency, amount] : amounts)
        Shortcuts::Inventory().AddMoney(currency, amount);
    SaveManager::Instance().SaveGame();
    Shortcuts::SaveData().WorldsData = statistics;
    for (const auto& [currency, amount] : amounts)
        Shortcuts::Inventory().RemoveMoney(currency, amount);
}

void ShopPayments::FlyIn(CurrencyFXUI& effect, int amount, std::function<void()> onEnd, int cycleCount) {
    const Ref<InputBlocker> blocker = Shortcuts::Get<InputBlocker>();
    blocker->SetInputBlocked(true);
    const auto landed = [blocker, onEnd = std::move(onEnd)] {
        // The effect also ends when its scene goes.
        if (!blocker)
            return;
        blocker->SetInputBlocked(false);
        if (onEnd)
            onEnd();
    };
    effect.Play(amount, true, landed, cycleCount);
}

bool ShopPayments::CanAffordGems(int amount) {
    return Shortcuts::Inventory().GetMoney(Shortcuts::HardCurrency()) >= static_cast<float>(amount);
}

void ShopPayments::TakeGems(int amount) {
    Shortcuts::Inventory().RemoveMoney(Shortcuts::HardCurrency(), static_cast<float>(amount));
}

void ShopPayments::ReportCoinsGained(int amount, const std::string& itemId) {
    Report(Source, "soft_currency", amount, "purchase", itemId);
}

void ShopPayments::ReportGemsGained(int amount, const std::string& itemId, const std::string& itemType) {
    Report(Source, "hard_currency", amount, itemType, itemId);
}

void ShopPayments::ReportGemsSpent(int amount, const std::string& itemId, const std::string& itemType) {
    Report(Sink, "hard_currency", amount, itemType, itemId);
}
