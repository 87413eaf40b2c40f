#pragma once

#include "engine/base/event.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk::MediationMax {

struct EventSafeInvoker {
    /// A listener that throws ends this delivery and is logged; whoever raised the event carries on.
    template <class... Args>
    static void SafeInvoke(const Event<Args...>& event, ILogger& logger, std::type_identity_t<Args>... args) {
        try {
            event(args...);
        } catch (...) {
            logger.LogError(std::current_exception());
        }
    }
};

} // namespace Dasko::Sdk::MediationMax
