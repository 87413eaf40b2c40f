#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

class IAnalyticsHandler;

/// What the analytics remember of the player. Dates are local time.
struct AnalyticsSaveData : Described {
    static std::shared_ptr<AnalyticsSaveData> Load();

    float TotalGameTime = 0; ///< Unscaled seconds.
    int SessionAmount = 0;
    DateTime LastSessionDate = DateTime::Now(); ///< Keeps the moment the record was made.
    DateTime FirstSessionDate = DateTime::Now();
    int MaxSessionTimeReached = 0; ///< The longest session milestone reported, in minutes.

    void Describe(Fields& fields) override;
};

/// Hands a report to each registered handler. Some reports go straight to the publisher SDK instead, through
/// `DaskoTolva::Bridge()`, and no handler hears them: docs/remote-config.md tells which. The manager also reports
/// sessions and retention by itself, and counts the player's total time.
///
///     Shortcuts::Get<AnalyticManager>()->TrackDesignEvent("Levels:Started:3");
class AnalyticManager : public Component {
public:
    enum class ProgressionStatus { Undefined, Start, Complete, Fail };
    enum class ResourceEventFlowType { Undefined, Source, Sink };

    static void RunOnStart();

    QuillLib::AnalyticsSaveData& AnalyticsSaveData() const { return *m_saveData; }

    /// Not from inside a handler's call. A handler that is registered twice hears everything twice.
    void RegisterAnalyticsHandler(const Ref<IAnalyticsHandler>& handler);
    void UnregisterAnalyticsHandler(const Ref<IAnalyticsHandler>& handler);

    void TrackDesignEvent(const std::string& eventName);
    void TrackDesignEvent(const std::string& eventName, float data);
    void TrackAttributionEvent(const std::string& eventName);
    void TrackProgressionEvent(ProgressionStatus status, const std::string& eventName);
    void TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice);
    void TrackResourceEvent(ResourceEventFlowType flowType, const std::string& currency, float amount,
                            const std::string& itemType, const std::string& itemId);

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { OnSessionEnd(); }

    void OnSessionStart();
    void OnSessionEnd();
    template <class Call>
    void ForEachHandler(Call call);

    std::shared_ptr<QuillLib::AnalyticsSaveData> m_saveData;
    std::vector<Ref<IAnalyticsHandler>> m_analyticsHandlers;
    int m_handlerListVersion = 0;
    DateTime m_sessionStartTime;
    int m_lastSessionEndNumber = -1;
};

/// A destination of the game's analytics.
class IAnalyticsHandler {
public:
    virtual ~IAnalyticsHandler() = default;

    virtual void TrackDesignEvent(const std::string& eventName) = 0;
    virtual void TrackDesignEvent(const std::string& eventName, float data) = 0;
    virtual void TrackAttributionEvent(const std::string& eventName) = 0;
    virtual void TrackProgressionEvent(AnalyticManager::ProgressionStatus status, const std::string& eventName) = 0;
    virtual void TrackIAPEvent(const std::string& productId, const std::string& currencyCode, double unitPrice) = 0;
    virtual void TrackResourceEvent(AnalyticManager::ResourceEventFlowType flowType, const std::string& currency,
                                    float amount, const std::string& itemType, const std::string& itemId) = 0;
};

} // namespace QuillLib
