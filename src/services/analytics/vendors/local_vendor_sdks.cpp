/*
 * Answers for four outside SDKs from memory. Most operations end in Note, which appends to a
 * bounded log, while a few keep state instead, such as the configuration of the attribution start.
 * The social network starts in two steps: Init stores the callback and FinishInit runs it, either
 * at once or when someone calls it later.
 */
#include "services/analytics/vendors/local_vendor_sdks.h"

#include "remote_config/startup/manifest.h"

namespace Dasko::Sdk {

void LocalVendorSdk::Note(std::string name, JsonToken arguments) {
    // Call 257 pushes out call 1, so the log holds the latest 256.
    if (m_calls.size() == kCallsKept)
        m_calls.pop_front();
    m_calls.push_back({std::move(name), std::move(arguments)});
}

void LocalGameAnalyticsSdk::SetCustomDimension(int dimension, const std::string& value) {
    Note("SetCustomDimension", JsonMap{{"dimension", dimension}, {"value", value}});
}

void LocalGameAnalyticsSdk::NewErrorEvent(int severity, const std::string& message) {
    Note("NewErrorEvent", JsonMap{{"severity", severity}, {"message", message}});
}

void LocalGameAnalyticsSdk::NewProgressionEvent(ProgressionStatus status, const std::string& progression, int score) {
    // Noted under the progression, such as "Level_7", and not under the operation's name. The
    // status is kept as its number.
    Note(progression, JsonMap{{"status", static_cast<int>(status)}, {"score", score}});
}

void LocalGameAnalyticsSdk::NewResourceEvent(ResourceFlowType flow, const std::string& currency, float amount,
                                             const std::string& itemType, const std::string& itemId) {
    Note("NewResourceEvent", JsonMap{{"flow", static_cast<int>(flow)},
                                     {"currency", currency},
                                     {"amount", amount},
                                     {"itemType", itemType},
                                     {"itemId", itemId}});
}

Task<std::string> LocalAppAnalyticsSdk::CheckDependencies() {
    // The status is read after the wait, so a change made during the delay still counts.
    if (DependencyCheckSeconds > 0)
        co_await Delay(DependencyCheckSeconds);
    co_return DependencyStatus;
}

void LocalSocialNetworkSdk::Init(std::function<void()> onInitialized) {
    // Stored before the check, because FinishInit takes the callback from the member. A second
    // Init before the finish replaces the first callback.
    m_onInitialized = std::move(onInitialized);
    if (AnswersAtOnce)
        FinishInit();
}

void LocalSocialNetworkSdk::FinishInit() {
    // Set before the callback, which may ask IsInitialized.
    m_isInitialized = true;
    // Taking the callback out first means that another FinishInit does not run it again, and that
    // a callback which calls Init can store a new one.
    if (const auto onInitialized = std::exchange(m_onInitialized, nullptr))
        onInitialized();
}

bool LocalSocialNetworkSdk::HasAppIds() const {
    // A missing entry and an empty one both count as no id.
    return !DaskoTolvaManifestConfiguration::TryGetString({"facebook", "s_app_id"}).value_or("").empty();
}

void LocalAttributionSdk::InitSdk(Object&, Config config) {
    StartedWith = std::move(config);
    Note("InitSdk");
}

void LocalAttributionSdk::TrackThirdPartySharing(bool enabled, const std::string& partner, const JsonMap& options) {
    // The partner's name is itself a key: for "x" the arguments are "enabled" and "x", the latter
    // holding the options.
    Note("TrackThirdPartySharing", JsonMap{{"enabled", enabled}, {partner, options}});
}

Task<IAttributionSdk::Attribution> LocalAttributionSdk::GetAttribution() {
    // Only the tracker name and the network are filled. The cost stays unset and the other strings
    // empty.
    Attribution attribution;
    attribution.TrackerName = attribution.Network = "Organic";
    co_return attribution;
}

void LocalAttributionSdk::TrackEvent(const std::string& token, const JsonMap& callbackParameters,
                                     const JsonMap& partnerParameters) {
    Note(token, JsonMap{{"callback", callbackParameters}, {"partner", partnerParameters}});
}

void LocalAttributionSdk::TrackAdRevenue(const AdRevenue& revenue) {
    Note("TrackAdRevenue", JsonMap{{"source", revenue.Source},
                                   {"revenue", revenue.Revenue},
                                   {"currency", revenue.Currency},
                                   {"network", revenue.Network},
                                   {"unit", revenue.Unit},
                                   {"placement", revenue.Placement},
                                   {"partner", revenue.PartnerParameters}});
}

} // namespace Dasko::Sdk
