/*
 * Declares in-memory versions of the four SDK interfaces. Each class joins one interface to
 * LocalVendorSdk, and so has a call log of its own. Simple operations are noted inline, the others
 * in the source file. Public fields either set the answers beforehand, such as DependencyStatus
 * and AnswersAtOnce, or show what was received, such as CrashKeys and StartedWith.
 */
#pragma once

#include <deque>

#include "engine/scene/engine.h"
#include "services/analytics/vendors/vendor_sdks.h"

namespace Dasko::Sdk {

/// What the four stand-ins share: they answer at once, send nothing, and remember their latest calls.
class LocalVendorSdk : public EngineSystem {
public:
    // Bounds the memory that a long run can take. Note compares for equality, which is enough
    // because it is the one place that adds a call.
    static constexpr size_t kCallsKept = 256;

    struct Call {
        std::string Name; ///< An event's own name, or else the operation's.
        // A bare value where one is enough, such as the flag of SetVerboseLogging, a map where
        // there are several, and a default token where there are none.
        JsonToken Arguments;
    };

    /// Oldest first.
    const std::deque<Call>& Calls() const { return m_calls; }

protected:
    void Note(std::string name, JsonToken arguments = {});

private:
    // A deque, since calls leave at the front and join at the back.
    std::deque<Call> m_calls;
};

class LocalGameAnalyticsSdk final : public IGameAnalyticsSdk, public LocalVendorSdk {
public:
    // Gives the concrete type, and with it Calls(). IGameAnalyticsSdk::Instance() gives the same
    // object as its interface.
    static LocalGameAnalyticsSdk& Get() { return Engine::System<LocalGameAnalyticsSdk>(); }

    void Initialize(Object&) override { Note("Initialize"); }
    void SetEnabledEventSubmission(bool enabled) override { Note("SetEnabledEventSubmission", enabled); }
    void SetCustomDimension(int dimension, const std::string& value) override;
    // Noted under the event's name, so a search of the log for "NewDesignEvent" does not find it.
    void NewDesignEvent(const std::string& name, float value) override { Note(name, value); }
    void NewErrorEvent(int severity, const std::string& message) override;
    void NewProgressionEvent(ProgressionStatus status, const std::string& progression, int score) override;
    void NewResourceEvent(ResourceFlowType flow, const std::string& currency, float amount, const std::string& itemType,
                          const std::string& itemId) override;
};

class LocalAppAnalyticsSdk final : public IAppAnalyticsSdk, public LocalVendorSdk {
public:
    // Returned by CheckDependencies as it stands. Set it to something other than kAvailable to
    // play a failed check.
    std::string DependencyStatus = kAvailable;
    // At zero or below the check does not wait.
    double DependencyCheckSeconds = 0;
    // Kept apart from the log, so the limit on calls does not push keys out.
    JsonMap CrashKeys;

    static LocalAppAnalyticsSdk& Get() { return Engine::System<LocalAppAnalyticsSdk>(); }

    Task<std::string> CheckDependencies() override;
    void SetVerboseLogging(bool verbose) override { Note("SetVerboseLogging", verbose); }
    void SetAnalyticsCollectionEnabled(bool enabled) override { Note("SetAnalyticsCollectionEnabled", enabled); }
    void SetCrashKey(const std::string& key, const std::string& value) override { CrashKeys.Set(key, value); }
    void LogEvent(const std::string& name, const JsonMap& parameters) override { Note(name, parameters); }
};

class LocalSocialNetworkSdk final : public ISocialNetworkSdk, public LocalVendorSdk {
public:
    /// When false, a start waits for FinishInit.
    bool AnswersAtOnce = true;

    static LocalSocialNetworkSdk& Get() { return Engine::System<LocalSocialNetworkSdk>(); }
    // Completes a start that Init left waiting. Without a waiting callback it just marks the SDK
    // as initialised.
    void FinishInit();

    void Init(std::function<void()> onInitialized) override;
    bool IsInitialized() const override { return m_isInitialized; }
    bool HasAppIds() const override;
    void ActivateApp() override { Note("ActivateApp"); }
    void SetAutoLogAppEventsEnabled(bool enabled) override { Note("SetAutoLogAppEventsEnabled", enabled); }
    void SetAdvertiserTrackingEnabled(bool enabled) override { Note("SetAdvertiserTrackingEnabled", enabled); }
    void SetAdvertiserIdCollectionEnabled(bool enabled) override { Note("SetAdvertiserIdCollectionEnabled", enabled); }

private:
    // Held from Init to FinishInit, and empty otherwise.
    std::function<void()> m_onInitialized;
    // Nothing sets this back to false, so it stays true after the first finish.
    bool m_isInitialized = false;
};

/// Every installation is organic to it.
class LocalAttributionSdk final : public IAttributionSdk, public LocalVendorSdk {
public:
    // Empty until InitSdk. IsStarted has no flag of its own and reads this instead.
    std::optional<Config> StartedWith;
    JsonMap GlobalCallbackParameters;

    static LocalAttributionSdk& Get() { return Engine::System<LocalAttributionSdk>(); }

    void InitSdk(Object& host, Config config) override;
    bool IsStarted() const override { return StartedWith.has_value(); }
    // Does not look at IsStarted, so parameters can be added before or after InitSdk. They are not
    // in the call log.
    void AddGlobalCallbackParameter(const std::string& key, const std::string& value) override {
        GlobalCallbackParameters.Set(key, value);
    }
    void TrackThirdPartySharing(bool enabled, const std::string& partner, const JsonMap& options) override;
    // A fixed id, given whether or not InitSdk has run.
    Task<std::string> GetAdid() override { co_return "local"; }
    Task<Attribution> GetAttribution() override;
    void TrackEvent(const std::string& token, const JsonMap& callbackParameters,
                    const JsonMap& partnerParameters) override;
    void TrackAdRevenue(const AdRevenue& revenue) override;
};

} // namespace Dasko::Sdk
