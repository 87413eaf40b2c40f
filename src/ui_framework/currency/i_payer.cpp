#include "ui_framework/currency/i_payer.h"

#include "core/save/save_manager.h"

#include <algorithm>
#include <vector>

namespace {

/// An entry for each payout under way.
std::vector<Ref<IPayer>> s_paying;

} // namespace

void IPayer::RunOnStart() {
    s_paying.clear();
    SaveManager::Instance().OnBeforeSave.Add(&IPayer::FinishAll);
}

bool IPayer::IsAnyPaying() {
    return !s_paying.empty();
}

void IPayer::BeginPayout(const Ref<IPayer>& payer) {
    s_paying.push_back(payer);
}

void IPayer::EndPayout(const Ref<IPayer>& payer) {
    if (const auto entry = std::ranges::find(s_paying, payer); entry != s_paying.end())
        s_paying.erase(entry);
}

void IPayer::FinishAll() {
    // An end callback may start the next payout, on a payer that has already been notified.
    while (!s_paying.empty()) {
        const Ref<IPayer> payer = s_paying.front();
        if (payer)
            payer->FinishNow();
        std::erase(s_paying, payer);
    }
}
