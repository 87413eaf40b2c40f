#pragma once

#include "engine/assets/described.h"

#include <map>
#include <memory>
#include <string>
#include <variant>

inline namespace QuillLib {

using DebugTagValue = std::variant<bool, float>;
using DebugTags = std::map<std::string, DebugTagValue>;

/// The developer's switches in a save slot. Their names begin with "dm_".
struct DebugManagerSaveData : Described {
    DebugTags DebugManagerTag;

    /// The active slot's record, which is added when it has none.
    static std::shared_ptr<DebugManagerSaveData> Load();

    void Describe(Fields& fields) override;
};

} // namespace QuillLib
