#include "debug/menu/debug_manager_save_data.h"

#include "core/save/save_slot_data.h"
#include "engine/assets/fields.h"

/// JSON tells a switch from a number by itself, so a tag needs no mark of its type.
template <>
struct Codec<DebugTagValue> {
    static void Read(DebugTagValue& value, const Reader& reader) {
        value = reader.IsBool() ? DebugTagValue(reader.Bool()) : DebugTagValue(reader.As<float>());
    }
    static void Write(const DebugTagValue& value, Writer writer) {
        std::visit([&writer](auto held) { WriteValue(held, writer); }, value);
    }
};

REGISTER_TYPE(DebugManagerSaveData);

std::shared_ptr<DebugManagerSaveData> DebugManagerSaveData::Load() {
    return LoadModuleRecord<DebugManagerSaveData>();
}

void DebugManagerSaveData::Describe(Fields& fields) {
    fields.Optional("DebugManagerTag", DebugManagerTag);
}
