/*
 * Starts the Facebook SDK, tells it when the application becomes active, and passes on the
 * consents. Initialize returns before the SDK is ready; consents given until then wait in a list,
 * which OnSdkInitialized runs through in order. Returning to the foreground activates the
 * application again, or starts the SDK if it is not ready yet.
 */
#include "services/analytics/vendors/facebook_implementation.h"

#include "engine/base/event.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/analytics/vendors/vendor_sdks.h"

namespace Dasko::Sdk {
namespace {

const bool kRegistered = ReflectionUtility::Register<FacebookImplementation, IDaskoService>();

ISocialNetworkSdk& Vendor() {
    return ISocialNetworkSdk::Instance();
}

} // namespace

FacebookImplementation::FacebookImplementation() : m_logger(LoggerFactory::Create(typeid(FacebookImplementation))) {}

void FacebookImplementation::Initialize() {
    Vendor().Init(Delegate<>(this, &FacebookImplementation::OnSdkInitialized));
}

void FacebookImplementation::OnSdkInitialized() {
    Vendor().ActivateApp();
    m_logger->LogTrace("FB Initialized. Invoking delayed actions");
    // The list is emptied before the actions run. They call the consent setters again, which may
    // append to the list, and that must not disturb the loop.
    for (const DelayedAction& action : std::exchange(m_delayedActionsUntilInitialization, {})) {
        m_logger->LogTrace("Invoking delayed action " + action.name);
        action.run();
    }
}

void FacebookImplementation::OnApplicationPause(bool pause) {
    if (pause)
        return;
    // An SDK that is not ready gets another Init here; ActivateApp then follows from
    // OnSdkInitialized.
    if (Vendor().IsInitialized())
        Vendor().ActivateApp();
    else
        Initialize();
}

void FacebookImplementation::ValidateIntegration() {
    if (Vendor().HasAppIds())
        m_logger->LogTrace("[Validate Integration] Facebook successfully integrated");
    else
        m_logger->LogWarning("[Validate Integration] Wrong configuration. Facebook APP_IDs not found");
}

void FacebookImplementation::SetAnalyticsTrackingConsentGranted(bool consent) {
    if (Vendor().IsInitialized())
        return Vendor().SetAutoLogAppEventsEnabled(consent);
    m_logger->LogTrace("Delaying analytics tracking consent notification...");
    m_delayedActionsUntilInitialization.push_back(
        {__func__, [this, consent] { SetAnalyticsTrackingConsentGranted(consent); }});
}

void FacebookImplementation::SetTailoredAdsConsentGranted(bool consent) {
    // One answer sets both switches, advertiser tracking and the collection of the advertiser id.
    if (Vendor().IsInitialized()) {
        Vendor().SetAdvertiserTrackingEnabled(consent);
        Vendor().SetAdvertiserIdCollectionEnabled(consent);
        return;
    }
    m_logger->LogTrace("Delaying tailored ads consent notification...");
    m_delayedActionsUntilInitialization.push_back(
        {__func__, [this, consent] { SetTailoredAdsConsentGranted(consent); }});
}

} // namespace Dasko::Sdk
