/*
 * Sorts the remote configuration into typed tables and answers the reads of single variables.
 * `Update` passes new or changed tokens to `SetCollectionParameter`, which records them in `Raw`
 * and picks a table by JSON kind. `Store` then writes each value twice: to the database's own
 * table and to the table shared by all users of `DynamicVariable`, which is where `Get` and
 * `TryGet` look.
 */
#include "remote_config/polytrial/dvr_database.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace DaskoGames::Vireo {

using Dasko::Sdk::JsonKind;
using Dasko::Sdk::LoggerFactory;

namespace {

template <class T>
void Store(DvrCollection<T>& table, std::string_view key, const T& value) {
    table.AddOrSet(key, value);
    DynamicVariable<T>::Set(key, value);
}

} // namespace

std::string NormalizeKey(std::string_view key) {
    std::string name = Strings::ToUpper(key);
    // Upper case comes first, so "b_Speed" and "B_SPEED" both end as "SPEED". Just one prefix
    // goes: "S_I_Ammo" gives "I_AMMO", and a second pass would give "AMMO". Hand the tables the
    // key as received, because they normalize it themselves.
    if (name.size() >= 2 && name[1] == '_' && Strings::Contains("BIFS", name.substr(0, 1)))
        name.erase(0, 2);
    return name;
}

void DvrDatabase::Update(const Dasko::Sdk::JsonMap& parameters) {
    for (const auto& [name, token] : parameters) {
        try {
            if (const auto known = Raw.TryGet(name); !known || known->Value() != token)
                SetCollectionParameter(name, token);
        } catch (const std::exception&) {
            LoggerFactory::Create(typeid(DvrDatabase))
                ->LogError("There was an error trying to update DVR database", std::current_exception());
        }
    }
}

void DvrDatabase::SetCollectionParameter(std::string_view key, const Dasko::Sdk::JsonToken& value) {
    // A null has no type to choose a table by. Leaving before any table is touched keeps the
    // variable's earlier value.
    if (value.IsNull()) {
        LoggerFactory::Create(typeid(DvrDatabase))
            ->LogWarning(fmt::format("Cannot recognize standard type {0} : please get in touch with your publishing "
                                     "manager.",
                                     EnumName(value.Kind())));
        return;
    }
    Raw.AddOrSet(key, value);
    // The received kind decides, not the type a reader expects: an Integer token goes to `Ints`
    // alone, so a read as double does not find it there.
    switch (value.Kind()) {
    case JsonKind::Boolean:
        return Store(Booleans, key, value.ToBool());
    case JsonKind::Integer:
        return Store(Ints, key, value.ToInt());
    case JsonKind::Float:
        return Store(Doubles, key, value.ToDouble());
    default:
        return Store(Strings, key, value.IsString() ? value.ToText() : value.DumpIndented());
    }
}

template <RemoteValue T>
DvrCollection<T>& DynamicVariable<T>::Values() {
    static DvrCollection<T> values;
    return values;
}

template <RemoteValue T>
std::optional<T> DynamicVariable<T>::TryGet(std::string_view key) {
    // Values set before initialization are stored but stay hidden until then, so `Get` warns and
    // falls back to its default.
    const auto found = Config::Initialized() ? Values().TryGet(key) : nullptr;
    return found ? std::optional(found->Value()) : std::nullopt;
}

template <RemoteValue T>
T DynamicVariable<T>::Get(std::string_view key, T defaultValue) {
    if (!Config::Initialized())
        LoggerFactory::Create("DaskoGames.Vireo.DynamicVariable")
            ->LogWarning(
                fmt::format("You're trying to access {} Poly-Trial value before Poly-Trial is initialised.", key));
    return TryGet(key).value_or(std::move(defaultValue));
}

template <RemoteValue T>
void DynamicVariable<T>::Set(std::string_view key, T value) {
    Values().AddOrSet(key, std::move(value));
}

template <RemoteValue T>
void DynamicVariable<T>::Clear() {
    Values().Clear();
}

// The member definitions are in this source file, so a type added to `RemoteValue` also needs a
// line here, or its users fail to link.
template class DynamicVariable<bool>;
template class DynamicVariable<int>;
template class DynamicVariable<double>;
template class DynamicVariable<std::string>;

} // namespace DaskoGames::Vireo
