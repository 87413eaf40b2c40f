/*
 * Answers bid requests within the game, without asking an outside bidder. Banner and video
 * requests share one class: starting one raises `BidRequested` on the shared system, then posts
 * the answer to the main thread. The outcome is worked out from the system's settings and slot
 * list at delivery, not at the start.
 */
#include "services/mediation/platform/local_pre_bidding_sdk.h"

#include "engine/async/task.h"

namespace Dasko::Sdk::MediationMax {
namespace {

class LocalBidRequest final : public IBidRequest, public Referable {
public:
    explicit LocalBidRequest(BidSlot slot) : m_slot(std::move(slot)) {}

    void Start() override {
        LocalPreBiddingSdk::Get().BidRequested(m_slot);
        MainThread::Post(Delegate<>(this, &LocalBidRequest::Answer));
    }

private:
    void Answer() {
        // A `BidRequested` handler can still add the slot to `SlotsWithoutBid` and so make this
        // same request fail.
        const LocalPreBiddingSdk& sdk = LocalPreBiddingSdk::Get();
        if (!sdk.GetSettings().AppId)
            Failed({"Not started", m_slot});
        else if (sdk.SlotsWithoutBid.contains(m_slot.SlotId))
            Failed({"No bid", m_slot});
        else
            Succeeded({m_slot});
    }

    BidSlot m_slot;
};

} // namespace

IPreBiddingSdk& IPreBiddingSdk::Instance() {
    return LocalPreBiddingSdk::Get();
}

std::shared_ptr<IBidRequest> LocalPreBiddingSdk::MakeBannerRequest(const BidSlot& slot) {
    return std::make_shared<LocalBidRequest>(slot);
}

std::shared_ptr<IBidRequest> LocalPreBiddingSdk::MakeVideoRequest(const BidSlot& slot) {
    return std::make_shared<LocalBidRequest>(slot);
}

} // namespace Dasko::Sdk::MediationMax
