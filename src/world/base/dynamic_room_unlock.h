#pragma once

#include "engine/scene/component.h"

struct RoomConfiguration {
    std::string roomID;
    int roomCost = 0;

    void Describe(Fields& fields);
};

/// A table of prices that replaces those of the rooms.
struct RoomUnlockSystem {
    bool dynamicRoomCostEnable = false;
    std::vector<RoomConfiguration> rooms;

    /// -1 for a room that is not in the table.
    int GetRoomUnlockCost(std::string_view id) const;
    void Describe(Fields& fields);
};

/// Reads the remotely tuned prices of rooms.
class DynamicRoomUnlock : public Component {
public:
    const RoomUnlockSystem& Table() const;

private:
    void OnCreate() override;
};
