#pragma once

#include <memory>

#include "engine/async/task.h"

namespace Dasko::Sdk {

/// The SDK's ad facade, reached as `DaskoTolva::Ads()`.
class IAdverts {
public:
    virtual ~IAdverts() = default;

    /// Called once, when the remote variables are in and the network is reachable.
    virtual Task<> InitializeAsync() = 0;
};

std::shared_ptr<IAdverts> CreateAdverts();

} // namespace Dasko::Sdk
