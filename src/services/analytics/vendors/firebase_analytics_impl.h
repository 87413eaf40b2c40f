#pragma once

#include "core/settings_asset.h"
#include "engine/async/task.h"
#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {

class FirebaseBridgeSettings : public SettingsAssetSingleton<FirebaseBridgeSettings> {
public:
    /// Whether a crash report says which scene and which ad were up.
    bool EnableDefaultCrashlyticsUserProperties = false;

private:
    void Describe(Fields& fields) override;
};

class FirebaseBridge {
public:
    /// Checks the SDK's dependencies once in a run, and logs what is wrong with them.
    static Task<bool> Initialize();
};

/// The service over the app-analytics SDK and its crash reports. What comes before its start is dropped.
class FirebaseAnalyticsImpl final : public IAnalyticsWithInitializationCallback,
                                    public IAnalyticsAdRevenue,
                                    public Referable {
public:
    /// It does not call back when the SDK is unusable.
    void InitializeWithCallback(std::function<void()> onInitialized) override { Start(std::move(onInitialized)); }
    void SetAnalyticsTrackingConsentGranted(bool consent) override;
    void TrackErrorEvent(ErrorSeverity severity, const std::string& message) override;
    void TrackDesignEvent(const std::string& eventName, std::optional<float> eventValue) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override;

private:
    Task<> Start(std::function<void()> onInitialized);
    void SetUpCrashKeys();

    bool m_isInitialized = false;
};

} // namespace Dasko::Sdk
