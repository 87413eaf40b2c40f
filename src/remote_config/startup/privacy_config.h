#pragma once

#include <string>

#include "remote_config/sdk_configuration/config_record.h"

namespace Dasko::Sdk {

struct PrivacyConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "dasko-privacy-config",
                                                            .ProjectSettingsTabPath = "DASKO/Privacy"};

    /// Whether the player must be asked about tracking and tailored ads. Read once, at the start.
    bool RegionRequiresConsent = false;
    /// A scene that only holds the start back until the consents are in; empty when there is none.
    std::string PrivacySceneName;

    void Describe(Configuration::ConfigFields& fields) override;
};

} // namespace Dasko::Sdk
