#pragma once

#include "core/shortcuts.h"
#include "engine/assets/described.h"
#include "engine/base/strings.h"

#include <map>
#include <memory>
#include <string>

inline namespace QuillLib {

/// The framework's part of a save: each module's record under the name of its class.
struct QuillLibSaveData {
    std::map<std::string, std::shared_ptr<Described>> Preferences;

    void Describe(Fields& fields);
};

/// Everything in one save slot.
struct SaveSlotData {
    /// A slot for a new player.
    static std::shared_ptr<SaveSlotData> CreateFresh();
    /// Throws `AssetError` for text that is not a slot. Null for the text "null".
    static std::shared_ptr<SaveSlotData> FromJson(std::string_view json);

    QuillLib::QuillLibSaveData QuillLibSaveData;
    /// The framework knows the game's record only by the name of its class, "GameSaveData".
    std::shared_ptr<Described> GameSaveData;

    std::string ToJson() const;
    void Describe(Fields& fields);
};

/// The body of a module record's static `Load()`: the active slot's `T`, never null. One is added when the slot has
/// none, and in place of anything else that is stored under its name. `T` derives from `Described` and is registered
/// with `REGISTER_TYPE`.
template <class T>
std::shared_ptr<T> LoadModuleRecord() {
    std::shared_ptr<Described>& entry = QuillLibCoreShortcuts::QuillLibData().Preferences[Strings::TypeName(typeid(T))];
    auto record = std::dynamic_pointer_cast<T>(entry);
    if (!record)
        entry = record = std::make_shared<T>();
    return record;
}

} // namespace QuillLib
