/*
 * Serves a table of room prices out of the game parameters and looks up a room in it by id. The
 * component registers as a singleton, through which sections reach the table.
 */
#include "world/base/dynamic_room_unlock.h"

#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

// Section, at -10, asks for this singleton in its own OnCreate, so this one must exist earlier.
REGISTER_COMPONENT(DynamicRoomUnlock, -900);

void RoomConfiguration::Describe(Fields& fields) {
    fields.Optional("roomID", roomID);
    fields.Optional("roomCost", roomCost);
}

void RoomUnlockSystem::Describe(Fields& fields) {
    fields.Optional("dynamicRoomCostEnable", dynamicRoomCostEnable);
    fields.Optional("rooms", rooms);
}

// Among duplicate ids the first entry wins.
int RoomUnlockSystem::GetRoomUnlockCost(std::string_view id) const {
    const auto room = std::ranges::find(rooms, id, &RoomConfiguration::roomID);
    return room == rooms.end() ? -1 : room->roomCost;
}

void DynamicRoomUnlock::OnCreate() {
    Shortcuts::InitSingleton(this);
}

const RoomUnlockSystem& DynamicRoomUnlock::Table() const {
    return RecordOf<RoomUnlockSystem>(Shortcuts::GameParameters().DynamicRoomUnlockConfiguration);
}
