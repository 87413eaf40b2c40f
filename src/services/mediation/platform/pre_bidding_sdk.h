#pragma once

#include <any>
#include <memory>
#include <string>

#include "engine/base/event.h"

namespace Dasko::Sdk::MediationMax {

/// Where the winning bid is to be used.
enum class BidNetwork { Mediation };

struct BidSlot {
    int Width = 0;
    int Height = 0;
    std::string SlotId;
    BidNetwork Network = BidNetwork::Mediation;
};

struct BidResponse {
    std::any PlatformObject; ///< Only the mediation's networks can read it.
};

struct BidError {
    std::string Message;
    std::any PlatformObject;
};

/// One bid. Exactly one of its events follows `Start`, on the main thread.
class IBidRequest {
public:
    virtual ~IBidRequest() = default;

    Event<const BidResponse&> Succeeded;
    Event<const BidError&> Failed;

    virtual void Start() = 0;
};

/// All that the monitor needs of an SDK that bids on an ad unit before the mediation loads it.
class IPreBiddingSdk {
public:
    virtual ~IPreBiddingSdk() = default;
    /// This platform's; it goes with the engine.
    static IPreBiddingSdk& Instance();

    virtual void Initialize(const std::string& appId) = 0;
    virtual void EnableLogging() = 0;
    virtual void EnableTesting() = 0;
    virtual std::shared_ptr<IBidRequest> MakeBannerRequest(const BidSlot& slot) = 0;
    virtual std::shared_ptr<IBidRequest> MakeVideoRequest(const BidSlot& slot) = 0;
};

} // namespace Dasko::Sdk::MediationMax
