/*
 * Binds the privacy settings to their keys for the serializer, so a changed key no longer matches
 * existing documents.
 */
#include "remote_config/startup/privacy_config.h"

#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk {

void PrivacyConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("RegionRequiresConsent", RegionRequiresConsent);
    fields.Add("PrivacySceneName", PrivacySceneName);
}

} // namespace Dasko::Sdk
