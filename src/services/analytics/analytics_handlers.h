#pragma once

#include "services/analytics/analytic_manager.h"

inline namespace QuillLib {

/// A handler that listens for as long as its component is enabled.
class AnalyticsHandlerComponent : public Component, public IAnalyticsHandler {
protected:
    using ProgressionStatus = AnalyticManager::ProgressionStatus;
    using ResourceEventFlowType = AnalyticManager::ResourceEventFlowType;

private:
    void OnEnable() override;
    void OnDisable() override;
};

/// Forwards everything to the publisher SDK's bridge. It starts in the first scene, to hear the session begin, and
/// stays for the whole run.
class GAHandler final : public AnalyticsHandlerComponent {
    void OnCreate() override { Owner().KeepAcrossScenes(); }

    void TrackDesignEvent(const std::string& eventName) override;
    void TrackDesignEvent(const std::string& eventName, float data) override;
    void TrackAttributionEvent(const std::string& eventName) override;
    void TrackProgressionEvent(ProgressionStatus status, const std::string& eventName) override;
    void TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice) override;
    void TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency, float amount,
                            const std::string& itemType, const std::string& itemId) override;
};

/// Writes each event to the log.
class AnalyticsDebugHandler final : public AnalyticsHandlerComponent {
    void TrackDesignEvent(const std::string& eventName) override;
    void TrackDesignEvent(const std::string& eventName, float data) override;
    void TrackAttributionEvent(const std::string& eventName) override;
    void TrackProgressionEvent(ProgressionStatus status, const std::string& eventName) override;
    void TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice) override;
    void TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency, float amount,
                            const std::string& itemType, const std::string& itemId) override;
};

} // namespace QuillLib
