/*
 * Fills the parameter list in two stages: the constructor sets the built-in defaults, then
 * `Describe` passes each field to the codec, which replaces those that the settings author. Both
 * stages expand the same include with their own meaning of `PARAMETER`.
 */
#include "core/parameters/game_parameter_list.h"

#include "engine/assets/fields.h"

#include <nlohmann/json.hpp>

REGISTER_SETTINGS(GameParameterList, "game_parameters");
REGISTER_ASSET(GameParameterSettings);

/// A parameter is authored as its default, or as `{"DefaultValue": ..., "Description": ...}`.
template <class T>
struct Codec<GameParameter<T>> {
    static void Read(GameParameter<T>& parameter, const Reader& reader) {
        // An object with only a description keeps the built-in default. An object with neither key
        // is itself the default: `{"level":1}` on a text parameter is stored as that JSON text.
        const bool hasDefault = reader.IsObject() && reader.Has("DefaultValue");
        const bool hasDescription = reader.IsObject() && reader.Has("Description");
        if (hasDescription)
            parameter.SetDescription(reader.Member("Description").String());
        if (hasDefault)
            parameter.SetDefaultValue(ReadDefault(reader.Member("DefaultValue")));
        else if (!hasDescription)
            parameter.SetDefaultValue(ReadDefault(reader));
    }

    // Hands on the default and the description; the current value of `from` is not read.
    static void Copy(GameParameter<T>& to, const GameParameter<T>& from, const Remap&) {
        to.SetDefaultValue(from.DefaultValue());
        to.SetDescription(from.GetDescription());
    }

private:
    static T ReadDefault(const Reader& reader) {
        // A text that holds a JSON document is written as that document, without quoting.
        if constexpr (std::is_same_v<T, std::string>) {
            if (reader.IsObject() || reader.IsArray())
                return reader.Json().dump();
        }
        return reader.As<T>();
    }
};

GameParameterList::GameParameterList() {
// Stays defined after the constructor, because `Describe` includes the same list and undefines it
// there.
#define CATEGORY(header)
// A parameter listed without a default gets no call at all. The braces make a list of the
// arguments, so a `std::vector<int>` with 5, 60 holds two items.
#define PARAMETER(Type, Name, ...) __VA_OPT__(Name.SetDefaultValue(Type{__VA_ARGS__});)
#include "core/parameters/game_parameters.inc"
#undef PARAMETER
}

GameParameterList::~GameParameterList() = default;

void GameParameterList::Describe(Fields& fields) {
    fields.Optional("UseBase2Alternative", EnableNewBaseContent); // Its former name.
#define PARAMETER(Type, Name, ...) fields.Optional(#Name, Name);
#include "core/parameters/game_parameters.inc"
#undef CATEGORY
#undef PARAMETER
}

void GameParameterSettings::Describe(Fields& fields) {
    fields.Optional("SheetId", SheetId);
}
