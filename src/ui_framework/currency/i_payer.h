#pragma once

#include "engine/base/ref.h"

inline namespace QuillLib {

/// Something that hands a reward over bit by bit. Before every save it settles what it owes, so that no save holds a
/// part of a reward. An implementer also derives from `Referable`, as every component does.
class IPayer {
public:
    virtual ~IPayer() = default;

    static void RunOnStart();
    static bool IsAnyPaying();

protected:
    /// A payer makes one call of each for every payout.
    static void BeginPayout(const Ref<IPayer>& payer);
    static void EndPayout(const Ref<IPayer>& payer);
    /// Settles the payouts of every payer, also those that their end callbacks start.
    static void FinishAll();

private:
    /// Credits the rest of its payouts and runs their end callbacks.
    virtual void FinishNow() = 0;
};

} // namespace QuillLib
