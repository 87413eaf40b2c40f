#include "core/save/save_slot_data.h"

#include "engine/assets/serial.h"
#include "engine/base/log.h"

namespace {

constexpr std::string_view kGameRecordType = "GameSaveData";

std::shared_ptr<Described> CreateGameRecord() {
    if (const TypeInfo* type = TypeRegistry::Find(kGameRecordType))
        return type->create();
    Log::Error("The game's save record type {} is missing", kGameRecordType);
    return nullptr;
}

} // namespace

void QuillLibSaveData::Describe(Fields& fields) {
    fields.Optional("Preferences", Preferences);
}

std::shared_ptr<SaveSlotData> SaveSlotData::CreateFresh() {
    auto slot = std::make_shared<SaveSlotData>();
    slot->GameSaveData = CreateGameRecord();
    return slot;
}

std::shared_ptr<SaveSlotData> SaveSlotData::FromJson(std::string_view json) {
    std::shared_ptr<SaveSlotData> slot;
    Serial::ReadText(json, "The save", [&slot](const Reader& reader) {
        slot = reader.As<std::shared_ptr<SaveSlotData>>();
        if (!slot)
            return;
        if (!reader.Has("GameSaveData") || reader.Member("GameSaveData").IsNull())
            slot->GameSaveData = CreateGameRecord();
        else if (reader.Member("GameSaveData").Member(kTypeKey).String() != kGameRecordType)
            reader.Fail("its game record is of another kind");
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
