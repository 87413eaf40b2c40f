/*
 * Keeps a tester's parameter overrides and finds parameters by name. `LoadOverrides` sets up the
 * two pieces of shared state: the parameters that `FindParameter` searches, and the save record
 * that the override functions edit. Those functions change the record alone, not the parameter's
 * own value. In the save, each value carries a type tag, by which the codec picks the type to read
 * it back as.
 */
#include "core/parameters/game_parameters_manager.h"

#include "core/parameters/game_parameter_helper.h"
#include "core/parameters/parameter_types.h"
#include "core/parameters/weapon_configuration.h"
#include "core/save/save_slot_data.h"
#include "engine/assets/fields.h"

REGISTER_TYPE(GameParameterSaveData);

namespace {

// Starts as an empty record, so the override functions have something to work on before loading.
// `LoadOverrides` puts another in its place, and entries added earlier do not carry over.
std::shared_ptr<GameParameterSaveData> s_record = std::make_shared<GameParameterSaveData>();
// Empty until `LoadOverrides` has run; until then `FindParameter` returns null for every name.
std::vector<NamedGameParameter> s_cachedParameters;

/// Colours and vectors are saved by named components, so that they read back exactly.
namespace SerializationSurrogates {

// Reading and writing both go through this, so their keys cannot drift apart. `T` is const when
// writing, hence the `std::remove_const_t`.
template <class T, class Visitor>
void ForEachComponent(T& value, Visitor visit) {
    if constexpr (std::is_same_v<std::remove_const_t<T>, Color>) {
        visit("r", value.r);
        visit("g", value.g);
        visit("b", value.b);
        visit("a", value.a);
    } else {
        constexpr std::array kAxes = {"x", "y", "z"};
        // The length comes from the type: a `Vec2` visits x and y, a `Vec3` also z.
        for (int axis = 0; axis < T::length(); ++axis)
            visit(kAxes[axis], value[axis]);
    }
}

template <class T>
constexpr bool kIsPlain = std::is_arithmetic_v<T> || std::is_same_v<T, std::string>;

template <class T>
T Read(const Reader& reader) {
    T value{};
    if constexpr (kIsPlain<T>) {
        value = reader.As<T>();
    } else if constexpr (detail::kIsParameterArray<T>) {
        for (std::size_t i = 0; i < reader.Size(); ++i)
            value.push_back(Read<typename T::value_type>(reader.At(i)));
    } else {
        // `Part` is deduced from the component, so a `glm::ivec3` reads its parts as `int`.
        ForEachComponent(value, [&]<class Part>(const char* key, Part& part) { part = reader.Member(key).As<Part>(); });
    }
    return value;
}

template <class T>
void Write(const T& value, Writer writer) {
    if constexpr (kIsPlain<T>) {
        WriteValue(value, writer);
    } else if constexpr (detail::kIsParameterArray<T>) {
        writer.BeginArray();
        for (const typename T::value_type& item : value)
            Write(item, writer.Append());
    } else {
        ForEachComponent(value, [&](const char* key, auto part) { WriteValue(part, writer.Member(key)); });
    }
}

} // namespace SerializationSurrogates

} // namespace

/// `{"$type": "int[]", "value": [5, 60]}`. An unknown tag reads as no value.
template <>
struct Codec<GameParameterValue> {
    static void Read(GameParameterValue& value, const Reader& reader) {
        value = {};
        if (reader.IsNull())
            return;
        // Every type is visited, but only the one whose tag matches reads the value: for `int[]`
        // that is `std::vector<int>`.
        ForEachParameterType([&]<class T>(std::type_identity<T>, const std::string& tag) {
            if (reader.Member(kTypeKey).String() == tag)
                value = SerializationSurrogates::Read<T>(reader.Member("value"));
        });
    }

    static void Write(const GameParameterValue& value, Writer writer) {
        // Stays null when the value is empty or its type is not among the visited ones, such as an
        // enum. `Read` turns that back into no value.
        writer.Null();
        ForEachParameterType([&]<class T>(std::type_identity<T>, const std::string& tag) {
            if (const T* typed = value.As<T>()) {
                writer.Member(kTypeKey).String(tag);
                SerializationSurrogates::Write(*typed, writer.Member("value"));
            }
        });
    }
};

std::shared_ptr<GameParameterSaveData> GameParameterSaveData::Load() {
    return LoadModuleRecord<GameParameterSaveData>();
}

void GameParameterSaveData::Describe(Fields& fields) {
    fields.Optional("GameParametersOverrides", GameParametersOverrides);
}

void GameParametersManager::LoadOverrides() {
    // Has to come first: it can change the defaults of the upgrade percentages, which the resets
    // below then put into effect.
    WeaponConfiguration::FillUpgradePercentages();
    s_cachedParameters = GameParameterHelper::GetAllGameParameter(QuillLibShortcuts::GameParameters());
    for (const auto& [name, parameter] : s_cachedParameters)
        parameter->ResetToDefault(name, false);

    s_record = GameParameterSaveData::Load();
    auto& overrides = s_record->GameParametersOverrides;
    // Runs after the resets, which would otherwise undo the saved values.
    for (const auto& [name, parameter] : s_cachedParameters) {
        if (const auto saved = overrides.find(name); saved != overrides.end())
            parameter->SetValue(name, saved->second, false);
    }
    // Uses `FindParameter`, so the cached list must be filled by now. Arrays are compared by
    // content, because a loaded array is never the same object as the default. A saved 1.5 over a
    // default of 1.5 is dropped, while an `int` 1 over a `float` 1 stays, as the types differ.
    std::erase_if(overrides, [](const auto& saved) {
        const IGameParameter* parameter = FindParameter(saved.first);
        return !parameter ||
               GameParameterHelper::AreParameterValuesEquals(parameter->GetDefaultValue(), saved.second, true);
    });
}

void GameParametersManager::AddOverride(std::string_view name, GameParameterValue value) {
    // Replaces an earlier override of that name. The name is not checked here; one that matches no
    // parameter is dropped at the next `LoadOverrides`.
    s_record->GameParametersOverrides.insert_or_assign(std::string(name), std::move(value));
}

void GameParametersManager::RemoveOverride(std::string_view name) {
    // Needs a real string, since `std::map::erase` takes no other kind of key before C++23. A name
    // without an override changes nothing.
    s_record->GameParametersOverrides.erase(std::string(name));
}

bool GameParametersManager::HasOverride(std::string_view name) {
    return s_record->GameParametersOverrides.contains(name);
}

int GameParametersManager::GetOverrideCount() {
    return static_cast<int>(s_record->GameParametersOverrides.size());
}

IGameParameter* GameParametersManager::FindParameter(std::string_view name) {
    // Searches the list from the start on each call, so code that asks often should keep the
    // pointer, as `GameParameterReference` does.
    const auto found = std::ranges::find(s_cachedParameters, name, &NamedGameParameter::Name);
    return found == s_cachedParameters.end() ? nullptr : found->Parameter;
}
