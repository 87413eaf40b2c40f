#include "services/analytics/pipeline/event_record.h"

#include <fmt/format.h>

#include "engine/base/date_time.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/platform/time_zone.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/manifest.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_types.h"
#include "services/analytics/stored_numbers.h"

namespace Dasko::Sdk {
namespace {

using Manifest = DaskoTolvaManifestConfiguration;

constexpr int kHandheld = 1;

std::string TimeStamp(DateTime time) {
    const auto milliseconds = time.Ticks % TimeSpan::kTicksPerSecond * 1000 / TimeSpan::kTicksPerSecond;
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}.{:03}", time.Year(), time.Month(), time.Day(), time.Hour(),
                       time.Minute(), time.Second(), milliseconds);
}

std::string EmptyIfBlank(const std::string& text) {
    return Strings::Trim(text).empty() ? "" : text;
}

/// The members of the storage form.
template <class Record, class Visit>
void ForEachStoredMember(Record& record, Visit visit) {
    visit("InstallId", record.InstallId);
    visit("SessionId", record.SessionId);
    visit("PolytrialId", record.PolytrialId);
    visit("EventId", record.EventId);
    visit("EventCategory", record.EventCategory);
    visit("EventName", record.EventName);
    visit("CreatedTimeStamp", record.CreatedTimeStamp);
    visit("EventValues", record.EventValues);
    visit("uid", record.UserId);
    visit("SegmentationBitArray", record.SegmentationBitArray);
    visit("SegmentationConfigHash", record.SegmentationConfigHash);
    visit("tpt", record.TotalPlayTime);
    visit("user_props", record.UserProperties);
    visit("from_disk", record.FromDisk);
}

struct MemberReader {
    const JsonToken& json;

    /// A record without its identity, name or time is of no use.
    void operator()(std::string_view name, std::string& member) const { member = json[name].ToText(); }
    void operator()(std::string_view name, std::optional<std::string>& member) const {
        member = json[name].ToOptionalText();
    }
    void operator()(std::string_view name, JsonMap& member) const { Read(name, member, &JsonToken::Members); }
    void operator()(std::string_view name, double& member) const { Read(name, member, &JsonToken::ToDouble); }
    void operator()(std::string_view name, bool& member) const { Read(name, member, &JsonToken::ToBool); }

    template <class T>
    void Read(std::string_view name, T& member, T (JsonToken::*convert)() const) const {
        if (const JsonToken value = json[name]; !value.IsNull())
            member = (value.*convert)();
    }
};

template <class Work>
auto OrNone(Work work) -> std::optional<decltype(work())> {
    try {
        return work();
    } catch (const std::exception&) {
        LoggerFactory::Create(typeid(DaskoAnalyticsJsonSerializer))->LogError(std::current_exception());
        return std::nullopt;
    }
}

} // namespace

bool Segmentation::IsEnabled() {
    return ForcedValue.value_or(Manifest::IsOn({"daskotolva_core", "b_enable_segmentation"}));
}

JsonMap ApiQueryModel::ToDictionary() const {
    return {{"cv", Segmentation::IsEnabled() ? "V5" : "V2"},
            {"sv", SdkInfo::GetModuleVersionString(SdkInfo::kCoreModuleId)},
            {"av", Device::AppVersion()},
            {"ai", Device::AppId()},
            {"dos", Device::OperatingSystem()},
            {"dtp", kHandheld},
            {"dv", Device::Model()},
            {"ti", Manifest::TryGetString({"manifest", "token"})},
            {"ua", SdkInfo::UserAgent()},
            {"mvi", Manifest::TryGetString({"manifest", "version_id"})}};
}

EventApiQueryModel::EventApiQueryModel()
    : EventId(Guid::New().ToString()), CreatedTimeStamp(TimeStamp(DateTime::UtcNow())) {}

JsonMap EventApiQueryModel::ToDictionary() const {
    JsonMap members = ApiQueryModel::ToDictionary();
    members.SetAll({{"iid", InstallId},
                    {"sid", SessionId},
                    {"eid", EventId},
                    {"polytrial_id", PolytrialId},
                    {"ect", CreatedTimeStamp},
                    {"ectz", LocalTimeZoneName()},
                    {"evn", EmptyIfBlank(EventName)},
                    {"evc", EmptyIfBlank(EventCategory)},
                    {"evv", EventValues}});
    return members;
}

RuntimeAnalyticsEvent::RuntimeAnalyticsEvent(std::string name, std::string category, JsonMap values) {
    EventName = std::move(name);
    EventCategory = std::move(category);
    EventValues = std::move(values);
    EventValues.Set("debug", "False");
}

JsonMap RuntimeAnalyticsEvent::ToDictionary() const {
    JsonMap members = EventApiQueryModel::ToDictionary();
    members.SetAll({{"idfa", ""},
                    {"idfv", ""},
                    {"gaid", Identifiers::Gaid()},
                    {"asid", Identifiers::Asid()},
                    {"user_id", UserId},
                    {"tpt", fmt::format("{:.2f}", TotalPlayTime)},
                    {"sba", SegmentationBitArray},
                    {"sch", SegmentationConfigHash},
                    {"from_disk", FromDisk},
                    {"user_props", UserProperties}});
    return members;
}

RuntimeAnalyticsEvent SystemAnalyticsEvent(std::string name, JsonMap values) {
    return {std::move(name), "system_event", std::move(values)};
}

RuntimeAnalyticsEvent ErrorAnalyticsEvent(ErrorSeverity severity, const std::string& message) {
    RuntimeAnalyticsEvent record = SystemAnalyticsEvent("error_event", {});
    record.EventValues = {{"severity", static_cast<int>(severity)}, {"message", message}};
    return record;
}

RuntimeAnalyticsEvent AdRevenueAnalyticsEvent(const AdRevenueData& data) {
    RuntimeAnalyticsEvent record("ad_revenue", "revenue_event");
    record.EventValues.SetAll({{"ad_platform", data.AdPlatform},
                               {"currency", data.Currency},
                               {"revenue", DecimalText(data.Revenue)},
                               {"network_name", data.NetworkName},
                               {"ad_type", data.AdType},
                               {"ad_group_type", data.AdGroupType},
                               {"impression_id", data.ImpressionId},
                               {"ad_placement_name", data.AdPlacamentName},
                               {"ad_unit_id", data.AdUnitId},
                               {"ad_unit_name", data.AdUnitName},
                               {"ad_group_id", data.AdGroupId},
                               {"ad_group_name", data.AdGroupName},
                               {"ad_group_priority", data.AdGroupPriority},
                               {"precision", data.Precision},
                               {"placement_id", data.PlacementId}});
    return record;
}

std::optional<RuntimeAnalyticsEvent>
DaskoTolvaRuntimeAnalyticsEvent::FromAnalyticsEvent(const AnalyticsEvent* analyticsEvent) {
    if (!analyticsEvent) {
        LoggerFactory::Create(typeid(DaskoTolvaRuntimeAnalyticsEvent))
            ->LogWarning("Tried to create DaskoTolvaRuntimeAnalyticsEvent from null AnalyticsEvent");
        return std::nullopt;
    }
    RuntimeAnalyticsEvent record;
    record.EventName = analyticsEvent->EventName();
    record.EventCategory = analyticsEvent->EventCategory();
    record.EventValues = analyticsEvent->GetData();
    record.EventId = analyticsEvent->EventId().ToString();
    return record;
}

std::optional<std::string> DaskoAnalyticsJsonSerializer::SerializeForSend(const JsonMap& value) {
    return OrNone([&] { return JsonToken(value).Dump(); });
}

std::optional<std::string> DaskoAnalyticsJsonSerializer::SerializeForStorage(const RuntimeAnalyticsEvent& value) {
    return OrNone([&] {
        // The values are plain JSON, which needs no type name to be read back.
        JsonMap members{{"$type", "RuntimeAnalyticsEvent"}};
        ForEachStoredMember(value, [&members](std::string_view name, const JsonToken& member) {
            if (!member.IsNull())
                members.Set(name, member);
        });
        return JsonToken(members).Dump();
    });
}

std::optional<RuntimeAnalyticsEvent> DaskoAnalyticsJsonSerializer::Deserialize(std::string_view text) {
    return OrNone([&] {
        const JsonToken json = JsonToken::Parse(text);
        RuntimeAnalyticsEvent record;
        ForEachStoredMember(record, MemberReader{json});
        return record;
    });
}

} // namespace Dasko::Sdk
