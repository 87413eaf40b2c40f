/*
 * Translates between the server's JSON, the record that the client keeps, and that record's own
 * JSON. A reply goes through LiveOpsConfigResponse::Parse, and then FromLiveOpsConfiguration
 * flattens its segmentation and turns event names into predicates. The cache and the shipped
 * default use PolytrialResponseData::Parse, with other key names than the server's: "ConfigHash",
 * not "config_hash".
 */
#include "remote_config/polytrial/polytrial_response_data.h"

#include "engine/base/strings.h"

namespace DaskoGames::Vireo {
namespace {

// Null gives none and an empty array gives an empty list, so callers can tell the two apart.
std::optional<std::vector<std::string>> ReadTexts(const JsonToken& json) {
    if (json.IsNull())
        return std::nullopt;
    std::vector<std::string> texts;
    for (const JsonToken& element : json.Elements())
        texts.push_back(element.ToText());
    return texts;
}

std::optional<JsonMap> ReadVariables(const JsonToken& json) {
    return json.IsNull() ? std::nullopt : std::optional(json.Members());
}

LiveOpsConfiguration ReadConfiguration(const JsonToken& json) {
    LiveOpsConfiguration configuration;
    configuration.VariantIds = ReadTexts(json["variant_ids"]);
    if (const JsonToken segmentation = json["segmentation"]; !segmentation.IsNull())
        configuration.Segmentation = {ReadTexts(segmentation["segment_names"]),
                                      segmentation["segment_bit_array"].ToOptionalText(),
                                      ReadTexts(segmentation["segmentation_event_names"])};
    configuration.Hash = json["config_hash"].ToOptionalText();
    configuration.Config = ReadVariables(json["conf"]);
    return configuration;
}

} // namespace

// Both halves must match, and "*" counts only as the whole text of a predicate's field. The
// predicate {"buy", "*"} takes "buy" from every category, while {"buy", "shop"} takes it only from
// "shop".
bool AnalyticsEventPredicate::Match(std::string_view eventName, std::string_view categoryName) const {
    return (EventName == "*" || EventName == eventName) && (CategoryName == "*" || CategoryName == categoryName);
}

LiveOpsConfigResponse LiveOpsConfigResponse::Parse(std::string_view text) {
    const JsonToken json = JsonToken::Parse(text);
    LiveOpsConfigResponse response;
    response.Warnings = ReadTexts(json["warnings"]).value_or(std::vector<std::string>());
    // A null "config" leaves Configuration empty, and PolytrialClient then stays with its last
    // answer.
    if (const JsonToken configuration = json["config"]; !configuration.IsNull())
        response.Configuration = ReadConfiguration(configuration);
    return response;
}

std::optional<PolytrialResponseData> PolytrialResponseData::Parse(std::string_view text) {
    const JsonToken json = JsonToken::Parse(text);
    if (json.IsNull())
        return std::nullopt;
    PolytrialResponseData data;
    data.VariantIds = ReadTexts(json["VariantIds"]);
    data.SegmentNames = ReadTexts(json["SegmentNames"]);
    data.SegmentBitArray = json["SegmentBitArray"].ToOptionalText();
    if (const JsonToken predicates = json["SegmentationEventPredicates"]; !predicates.IsNull()) {
        data.SegmentationEventPredicates.emplace();
        // A predicate without a category applies to all categories, but the event name has no such
        // fallback.
        for (const JsonToken& predicate : predicates.Elements())
            data.SegmentationEventPredicates->push_back(
                {predicate["eventName"].ToText(), predicate["categoryName"].ToOptionalText().value_or("*")});
    }
    data.ConfigHash = json["ConfigHash"].ToOptionalText();
    data.Config = ReadVariables(json["Config"]);
    return data;
}

std::string PolytrialResponseData::ToJson() const {
    std::optional<std::vector<JsonToken>> predicates;
    if (SegmentationEventPredicates) {
        predicates.emplace();
        for (const AnalyticsEventPredicate& predicate : *SegmentationEventPredicates)
            predicates->emplace_back(
                JsonMap{{"eventName", predicate.EventName}, {"categoryName", predicate.CategoryName}});
    }
    // These keys must stay the ones that Parse reads. A key renamed on both sides would still lose
    // its field from cache files already on devices and from the shipped default.
    const JsonMap record{{"VariantIds", VariantIds},           {"SegmentNames", SegmentNames},
                         {"SegmentBitArray", SegmentBitArray}, {"SegmentationEventPredicates", predicates},
                         {"ConfigHash", ConfigHash},           {"Config", Config}};
    return JsonToken(record).Dump();
}

PolytrialResponseData PolytrialResponseData::FromLiveOpsConfiguration(const LiveOpsConfiguration& configuration) {
    PolytrialResponseData data;
    data.VariantIds = configuration.VariantIds;
    data.ConfigHash = configuration.Hash;
    data.Config = configuration.Config;
    if (const auto& segmentation = configuration.Segmentation) {
        // A reply without segmentation is accepted and leaves the segment fields unset. An empty
        // list of event names passes too; only a missing one throws, and that happens before
        // ProcessResponse has stored anything, so the last answer stays.
        if (!segmentation->SegmentationEventNames)
            throw std::invalid_argument("The segmentation has no \"segmentation_event_names\".");
        data.SegmentNames = segmentation->SegmentNames;
        data.SegmentBitArray = segmentation->SegmentBitArray;
        data.SegmentationEventPredicates.emplace();
        // Texts that do not parse are skipped without a log line, so the result can be shorter
        // than the server's list.
        for (const std::string& text : *segmentation->SegmentationEventNames)
            if (auto predicate = ParseEventPredicate(text))
                data.SegmentationEventPredicates->push_back(std::move(*predicate));
    }
    return data;
}

std::optional<AnalyticsEventPredicate> PolytrialResponseData::ParseEventPredicate(std::string_view text) {
    const std::vector<std::string> parts = Strings::Split(text, ':');
    if (parts.size() > 2)
        return std::nullopt;
    // The event is the last part: "shop:buy" gives event "buy" in category "shop", and "buy" alone
    // gives event "buy" in category "*". "a:b:c" has three parts and was turned away above.
    return AnalyticsEventPredicate{parts.back(), parts.size() == 2 ? parts.front() : "*"};
}

} // namespace DaskoGames::Vireo
