#pragma once

#include "core/items/inventory.h"
#include "core/shortcuts.h"

/// What the currency bar shows.
namespace Wallet {

inline int Coins() {
    return static_cast<int>(Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()));
}

inline int Gems() {
    return static_cast<int>(Shortcuts::Inventory().GetMoney(Shortcuts::HardCurrency()));
}

} // namespace Wallet
