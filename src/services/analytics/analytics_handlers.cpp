/*
 * Two receivers of the game's analytics calls: one passes them to the publisher SDK's bridge, the
 * other writes them to the log. Their common base registers with the manager when enabled and
 * unregisters when disabled, so both can listen at the same time.
 */
#include "services/analytics/analytics_handlers.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/enum_names.h"
#include "engine/base/log.h"
#include "services/analytics/dasko_tolva.h"

REGISTER_COMPONENT(GAHandler, -5000);
REGISTER_COMPONENT(AnalyticsDebugHandler);

void AnalyticsHandlerComponent::OnEnable() {
    // The manager is used unchecked here, so it has to exist before a handler is enabled. The bare
    // pointer passed is taken back in OnDisable.
    Shortcuts::Get<AnalyticManager>()->RegisterAnalyticsHandler(this);
}

void AnalyticsHandlerComponent::OnDisable() {
    // At the end of the run the manager may go first.
    if (const Ref<AnalyticManager> manager = Shortcuts::Get<AnalyticManager>())
        manager->UnregisterAnalyticsHandler(this);
}

void GAHandler::TrackDesignEvent(const std::string& eventName) {
    // The bridge gets 0 for an event without a value, the same as for one reported with 0.
    TrackDesignEvent(eventName, 0);
}

void GAHandler::TrackDesignEvent(const std::string& eventName, float data) {
    DaskoTolva::Bridge().TrackDesignEvent(eventName, data);
}

void GAHandler::TrackAttributionEvent(const std::string& eventName) {
    DaskoTolva::Bridge().TrackAttributionEvent(eventName);
}

// The SDK's statuses and flows have the same values as ours.
void GAHandler::TrackProgressionEvent(ProgressionStatus status, const std::string& eventName) {
    // The cast goes by number, so inserting or reordering values in either enum would report a
    // wrong status with no compile error.
    DaskoTolva::Bridge().TrackProgressionEvent(static_cast<Dasko::Sdk::ProgressionStatus>(status), eventName, 0);
}

void GAHandler::TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency, float amount,
                                   const std::string& itemType, const std::string& itemId) {
    // Also a cast by number: in the SDK's enum Source is 1 and Sink is 2.
    DaskoTolva::Bridge().TrackResourceEvent(static_cast<ResourceFlowType>(flowType), currency, amount, itemType,
                                            itemId);
}

void GAHandler::TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice) {
    // A purchase is reported twice: as a design event whose value is the level, and as the
    // purchase itself. Product "gems" at level index 4 gives "IAP:gems:Success" with 5.
    TrackDesignEvent("IAP:" + productId + ":Success",
                     static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex() + 1));
    DaskoTolva::Bridge().TrackInAppPurchaseEvent({productId, currencyCode, unitPrice});
}

void AnalyticsDebugHandler::TrackDesignEvent(const std::string& eventName) {
    Log::Info("Design Event {}", eventName);
}

void AnalyticsDebugHandler::TrackDesignEvent(const std::string& eventName, float data) {
    Log::Info("Design Event {0} with data {1}", eventName, data);
}

void AnalyticsDebugHandler::TrackAttributionEvent(const std::string& eventName) {
    // Shares the design event's log line, so the log does not tell the two kinds apart.
    TrackDesignEvent(eventName);
}

void AnalyticsDebugHandler::TrackProgressionEvent(ProgressionStatus status, const std::string& eventName) {
    Log::Info("Progression Event {0} with status {1}", eventName, EnumName(status));
}

void AnalyticsDebugHandler::TrackIAPEvent(const std::string& productId, const std::string& currencyCode,
                                          double unitPrice) {
    Log::Info("IAP Event {0} with status {1} {2}", productId, currencyCode, unitPrice);
}

void AnalyticsDebugHandler::TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency,
                                               float amount, const std::string& itemType, const std::string& itemId) {
    // The placeholders follow the order of the arguments, item id first, which is not the order of
    // the parameters.
    Log::Info("Resource Event {0} of type {1} currency {2} amount {3} flowtype {4}", itemId, itemType, currency, amount,
              EnumName(flowType));
}
