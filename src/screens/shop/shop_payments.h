#pragma once

#include <functional>
#include <string>

inline namespace QuillLib {
class CurrencyFXUI;
}

/// How screens take gems, pay in what was bought, and report both.
namespace ShopPayments {

/// Writes a save that already holds what is about to fly in, in case the run ends before it lands. Whatever marks the
/// reward as taken must be set before this.
void SaveAhead(int coins, int gems);
/// Input is blocked until the money has landed, and free again when `onEnd` runs.
void FlyIn(CurrencyFXUI& effect, int amount, std::function<void()> onEnd = {}, int cycleCount = 10);

bool CanAffordGems(int amount);
void TakeGems(int amount);

void ReportCoinsGained(int amount, const std::string& itemId);
void ReportGemsGained(int amount, const std::string& itemId, const std::string& itemType = "purchase");
void ReportGemsSpent(int amount, const std::string& itemId, const std::string& itemType = "purchase");

} // namespace ShopPayments
