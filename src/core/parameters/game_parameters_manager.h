#pragma once

#include "core/parameters/game_parameter.h"
#include "engine/assets/described.h"

#include <map>

inline namespace QuillLib {

/// The parameter values that a tester has set, kept in the save slot.
struct GameParameterSaveData : Described {
    static std::shared_ptr<GameParameterSaveData> Load();

    std::map<std::string, GameParameterValue, std::less<>> GameParametersOverrides;

    void Describe(Fields& fields) override;
};

/// Gives every parameter its default at start-up, then applies the saved overrides.
class GameParametersManager {
public:
    /// A tester has changed a value. For what is worked out less often than it is used, such as a weapon's stats.
    static inline Event<> OnEdited;

    static void Init() { LoadOverrides(); }
    /// Drops overrides that equal their default or name no parameter.
    static void LoadOverrides();

    static void AddOverride(std::string_view name, GameParameterValue value);
    static void RemoveOverride(std::string_view name);
    static bool HasOverride(std::string_view name);
    static int GetOverrideCount();

    /// By its exact name; null when there is none.
    static IGameParameter* FindParameter(std::string_view name);
};

} // namespace QuillLib
