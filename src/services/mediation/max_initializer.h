#pragma once

#include <memory>

#include "engine/async/task.h"

namespace Dasko::Sdk::Configuration {
class IConfigService;
}

namespace Dasko::Sdk::MediationMax {

class IExternalAnalytics;

class IMaxInitializer {
public:
    virtual ~IMaxInitializer() = default;
    virtual Task<> Initialize() = 0;
};

/// Starts the mediation SDK once for all three providers, and from then on tells it of the consent to tailored ads.
class MaxInitializer final : public IMaxInitializer, public Referable {
public:
    MaxInitializer(std::shared_ptr<IExternalAnalytics> externalAnalytics,
                   std::shared_ptr<Configuration::IConfigService> configService);

    /// Every caller gets the outcome of the first call; a failed start is not tried again.
    Task<> Initialize() override;

private:
    Task<> Start();
    void BindUserConsent();
    std::vector<std::string> AdUnitIds() const;

    std::shared_ptr<IExternalAnalytics> m_externalAnalytics;
    std::shared_ptr<Configuration::IConfigService> m_configService;
    Task<> m_start; ///< Not valid before the first call.
};

} // namespace Dasko::Sdk::MediationMax
