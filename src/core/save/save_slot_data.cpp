/*
 * Turns a save slot into JSON text and back, and makes fresh slots. On loading, a copy of the
 * parsed document is first adjusted by MakeFit, then read into a slot, and the slot's game record
 * is filled in or checked. Last, module records of unregistered classes are taken from the
 * unadjusted document and kept as UnknownRecord, so that ToJson writes them out again.
 */
#include "core/save/save_slot_data.h"

#include "engine/assets/serial.h"
#include "engine/base/log.h"

#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

namespace {

constexpr std::string_view kGameRecordType = "GameSaveData";

/// A module's record of a class that this build lacks. It is written back as it came.
struct UnknownRecord final : Described {
    struct Member {
        Json value;
    };

    void Describe(Fields& fields) override;

    // A vector keeps the members in the order in which they were stored; a map would sort them.
    std::vector<std::pair<std::string, Member>> members; ///< "$type" among them.
};

void WriteJson(const Json& value, Writer writer) {
    if (value.is_object()) {
        writer.BeginObject();
        for (const auto& [key, member] : value.items())
            WriteJson(member, writer.Member(key));
    } else if (value.is_array()) {
        writer.BeginArray();
        for (const Json& entry : value)
            WriteJson(entry, writer.Append());
    } else if (value.is_string()) {
        writer.String(value.get_ref<const std::string&>());
    } else if (value.is_boolean()) {
        writer.Bool(value.get<bool>());
    } else if (value.is_number_integer()) {
        // Must come before the is_number test, which holds for integers too and would send a 7 out
        // as a double.
        writer.Integer(value.get<std::int64_t>());
    } else if (value.is_number()) {
        writer.Number(value.get<double>());
    } else {
        writer.Null();
    }
}

} // namespace

// Codec is a global template, so the unnamed namespace is closed around this specialisation. It
// has to be declared before UnknownRecord::Describe, which puts it to use.
template <>
struct Codec<UnknownRecord::Member> {
    static void Read(UnknownRecord::Member& member, const Reader& reader) { member.value = reader.Json(); }
    static void Write(const UnknownRecord::Member& member, Writer writer) { WriteJson(member.value, writer); }
};

namespace {

void UnknownRecord::Describe(Fields& fields) {
    for (auto& [name, member] : members)
        fields.Optional(name, member);
}

// A value without a textual type name does not count as unknown. That includes numbers and
// strings, for which find gives end, so lists of plain values pass through MakeFit whole.
bool IsOfUnknownClass(const Json& value) {
    const auto type = value.find(kTypeKey);
    return type != value.end() && type->is_string() && !TypeRegistry::Find(type->get_ref<const std::string&>());
}

/// Brings whole numbers to where `++` is safe for good, and leaves out the entries of a list that this build lacks the
/// class of.
void MakeFit(Json& value) {
    // Leaves an int over 1.1 billion further steps before its limit of 2147483647. Going through
    // double is exact for whole numbers within these bounds, and larger ones are cut to the bound
    // anyway.
    constexpr double kMostCounted = 1e9;
    if (value.is_number_integer())
        value = static_cast<std::int64_t>(std::clamp(value.get<double>(), -kMostCounted, kMostCounted));
    // Runs before the descent, so entries that are dropped are not walked.
    if (value.is_array())
        value.erase(std::remove_if(value.begin(), value.end(), IsOfUnknownClass), value.end());
    if (value.is_structured())
        std::ranges::for_each(value, MakeFit);
}

std::shared_ptr<Described> CreateGameRecord() {
    if (const TypeInfo* type = TypeRegistry::Find(kGameRecordType))
        return type->create();
    Log::Error("The game's save record type {} is missing", kGameRecordType);
    return nullptr;
}

// Expects the document as it was before MakeFit, since that would cut large numbers and thin out
// lists inside records that are to be returned unchanged.
void KeepUnknownRecords(const Json& document, QuillLibSaveData& data) {
    static const Json::json_pointer kRecords("/QuillLibSaveData/Preferences");
    if (!document.contains(kRecords))
        return;
    for (const auto& [name, record] : document.at(kRecords).items()) {
        if (!IsOfUnknownClass(record))
            continue;
        const auto unknown = std::make_shared<UnknownRecord>();
        for (const auto& [key, value] : record.items())
            unknown->members.emplace_back(key, UnknownRecord::Member{value});
        // Replaces whatever reading the slot may have left under this name.
        data.Preferences[name] = unknown;
    }
}

} // namespace

void QuillLibSaveData::Describe(Fields& fields) {
    fields.Optional("Preferences", Preferences);
}

// Preferences starts empty; LoadModuleRecord adds each module's record when it is first asked for.
std::shared_ptr<SaveSlotData> SaveSlotData::CreateFresh() {
    auto slot = std::make_shared<SaveSlotData>();
    slot->GameSaveData = CreateGameRecord();
    return slot;
}

std::shared_ptr<SaveSlotData> SaveSlotData::FromJson(std::string_view json) {
    std::shared_ptr<SaveSlotData> slot;
    Serial::ReadText(json, Serial::kSave, [&slot](const Reader& text) {
        Json document = text.Json();
        MakeFit(document);
        const Reader reader(document, text.Context());
        slot = reader.As<std::shared_ptr<SaveSlotData>>();
        if (!slot)
            return;
        // An absent or null game record is replaced with a fresh one, while one of another class
        // makes the whole slot fail. Has is asked first, so Member is not used on a missing key.
        if (!reader.Has("GameSaveData") || reader.Member("GameSaveData").IsNull())
            slot->GameSaveData = CreateGameRecord();
        else if (reader.Member("GameSaveData").Member(kTypeKey).String() != kGameRecordType)
            reader.Fail("its game record is of another kind");
        KeepUnknownRecords(text.Json(), slot->QuillLibSaveData);
    });
    return slot;
}

std::string SaveSlotData::ToJson() const {
    return Serial::ToJson(*this);
}

void SaveSlotData::Describe(Fields& fields) {
    fields.Optional("QuillLibSaveData", QuillLibSaveData);
    fields.Optional("GameSaveData", GameSaveData);
}
