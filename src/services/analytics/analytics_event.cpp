/*
 * Turns an event into the name and the JSON data that are sent. The name comes from the object's
 * actual class; the data is gathered from Properties, then the extra parameters, then the live-ops
 * environment. Class and property names pass through the same underscore conversion, so renaming
 * either changes what is reported.
 */
#include "services/analytics/analytics_event.h"

#include "engine/base/strings.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {
namespace {

bool IsUpper(char c) {
    return c >= 'A' && c <= 'Z';
}

bool IsLower(char c) {
    return c >= 'a' && c <= 'z';
}

/// A capital starts a word after a small letter, or where it ends a run of capitals: the T of "ABTest".
bool StartsWord(std::string_view text, size_t i) {
    if (i == 0 || !IsUpper(text[i]))
        return false;
    // Digits are neither case, so "Level2Win" becomes "level2win". A run of capitals at the end
    // stays together: "UserID" becomes "user_id".
    return IsLower(text[i - 1]) || (IsUpper(text[i - 1]) && i + 1 < text.size() && IsLower(text[i + 1]));
}

} // namespace

AnalyticsEvent::AnalyticsEvent(std::string eventCategory) : m_eventCategory(std::move(eventCategory)) {}

std::string AnalyticsEvent::EventName() const {
    // The class is polymorphic, so typeid of the dereferenced pointer names the subclass.
    return ToUnderscoreCase(NameOf(typeid(*this)));
}

JsonMap AnalyticsEvent::GetData() const {
    JsonMap data = ObjectPropertiesToDictionary();
    data.SetAll(ExtraParameters);
    // No environment, one without a name and one with an empty name are treated alike: the key is
    // left out.
    if (const std::string environment = ActiveEnvironment().value_or(""); !environment.empty())
        data.Set("liveops_env", environment);
    return data;
}

void AnalyticsEvent::TrackThroughIAnalytics(IAnalytics& implementer, bool) const {
    // GetData plays no part here, so a service with this interface gets no properties.
    const auto [name, value] = ToGameAnalyticsFormat();
    implementer.TrackDesignEvent(name, value);
}

std::pair<std::string, std::optional<float>> AnalyticsEvent::ToGameAnalyticsFormat() const {
    // No value is not the same as a value of 0; a subclass with a number to report overrides this.
    return {EventName(), std::nullopt};
}

std::string AnalyticsEvent::ToJson() const {
    return JsonToken(GetData()).Dump();
}

JsonMap AnalyticsEvent::ObjectPropertiesToDictionary() const {
    JsonMap data;
    for (const auto& [name, value] : Properties())
        data.Set(ToUnderscoreCase(name), value);
    return data;
}

std::string AnalyticsEvent::ToUnderscoreCase(std::string_view text) {
    std::string words;
    for (size_t i = 0; i < text.size(); ++i) {
        if (StartsWord(text, i))
            words += '_';
        words += text[i];
    }
    return Strings::ToLower(words);
}

std::optional<std::string> AnalyticsEvent::ActiveEnvironment() {
    const auto& environment = DaskoGames::Vireo::PolytrialService::Instance().Environment();
    return environment ? environment->Name : std::nullopt;
}

} // namespace Dasko::Sdk
