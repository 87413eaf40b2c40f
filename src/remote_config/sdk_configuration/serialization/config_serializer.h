/*
 * Converts records, and the values their members hold, to JSON and back, choosing the handling by
 * type. A record lists its members in a ConfigFields, which stores a reader and a writer for each;
 * these call ConfigSerializer again, so the two classes recurse through nested data. A converter
 * registered for a type takes precedence over the built-in handling. A JsonException is caught
 * around each member of a record and each element of a map or sequence, so one misfit does not
 * stop its neighbours.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/ref.h"
#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/serialization/serialization_extensions.h"

namespace Dasko::Sdk::Configuration {

/// The data members of one record, which the record lists in `void Describe(ConfigFields&)`. What is not listed is
/// neither read nor written. A record may also have the hooks `OnBeforeSerialize()` and `OnAfterDeserialize()`.
class ConfigFields {
public:
    // Keeps a view of the name and a reference to the member, so both must outlive this object.
    template <class T>
    void Add(std::string_view name, T& member);

    /// Names match exactly or, failing that, ignoring case. A value that does not fit leaves its member as it was.
    void Read(const JsonMap& document) const;
    JsonMap Write() const;

private:
    // The two functions hide the member's type, which lets fields of different types share one
    // vector.
    struct Field {
        std::string_view Name;
        std::function<void(const JsonToken&)> Read;
        std::function<JsonToken()> Write;
    };

    const Field* Find(std::string_view name) const;

    std::vector<Field> m_fields;
};

/// A fixed-size array: a document replaces its elements, whereas it appends to those of a std::vector.
template <class T>
struct ConfigArray : std::vector<T> {
    using std::vector<T>::vector;
};

/// Turns records, and whatever their members hold, into JSON and back.
class ConfigSerializer {
    // True when T itself is an instance of the template. A derived class does not count:
    // ConfigArray is not taken for a std::vector, and ReadSequence depends on that.
    template <class T, template <class...> class Template>
    static constexpr bool kIs = false;
    template <template <class...> class Template, class... A>
    static constexpr bool kIs<Template<A...>, Template> = true;

public:
    /// Reads over `value`, keeping what the JSON does not mention. Throws JsonException when the JSON does not fit.
    template <class T>
    static void Read(const JsonToken& json, T& value) {
        // The converter is looked up at run time, so the branches below must compile even for a
        // type they cannot handle; such a type throws only when it is read. A std::string for
        // which the JSON has no text becomes empty instead of keeping its value.
        if (const JsonConverter* converter = SerializationExtensions::FindConverter(typeid(T)))
            converter->ReadJson(json, static_cast<void*>(&value));
        else if constexpr (std::is_same_v<T, JsonToken>)
            value = json;
        else if constexpr (std::is_same_v<T, std::string>)
            value = json.ToOptionalText().value_or("");
        else if constexpr (std::is_arithmetic_v<T>)
            value = ReadNumber<T>(json);
        else if constexpr (std::is_enum_v<T>)
            value = ReadEnum<T>(json);
        else if constexpr (kIs<T, std::optional>)
            ReadOptional(json, value);
        else if constexpr (kIs<T, std::shared_ptr>)
            ReadPolymorphic(json, value);
        else if constexpr (requires(ConfigFields fields) { value.Describe(fields); })
            ReadRecord(json, value);
        else if constexpr (kIs<T, std::map>)
            ReadMap(json, value);
        else if constexpr (kIs<T, std::vector> || kIs<T, ConfigArray> || kIs<T, std::set>)
            ReadSequence(json, value);
        else
            throw JsonException("No converter reads " + FullNameOf(typeid(T)) + ".");
    }

    /// Not const, because describing a record and its hook before writing are not.
    template <class T>
    static JsonToken Write(T& value) {
        if (const JsonConverter* converter = SerializationExtensions::FindConverter(typeid(T)))
            return converter->WriteJson(static_cast<const void*>(&value));
        if constexpr (std::is_same_v<T, JsonToken> || std::is_same_v<T, std::string> || std::is_arithmetic_v<T>) {
            return value;
        } else if constexpr (std::is_enum_v<T>) {
            return WriteEnum(value);
        } else if constexpr (kIs<T, std::optional> || kIs<T, std::shared_ptr>) {
            return value ? Write(*value) : JsonToken();
        } else if constexpr (requires(ConfigFields fields) { value.Describe(fields); }) {
            return WriteRecord(value);
        } else if constexpr (kIs<T, std::map>) {
            JsonMap members;
            // A map with other keys is written as an empty object, and the loop is not even
            // compiled for it, since a member's name has to be text.
            if constexpr (!HasNonTextKeys<T>())
                for (auto& [key, entry] : value)
                    members.Set(key, Write(entry));
            return members;
        } else if constexpr (kIs<T, std::vector> || kIs<T, ConfigArray> || kIs<T, std::set>) {
            std::vector<JsonToken> elements;
            elements.reserve(value.size());
            // Each element is copied, because Write needs a changeable object and a std::set gives
            // out only const ones. A hook that runs before writing thus changes the copy of a
            // record, not the element itself.
            for (typename T::value_type element : value)
                elements.push_back(Write(element));
            return elements;
        } else {
            throw JsonException("No converter writes " + FullNameOf(typeid(T)) + ".");
        }
    }

    template <class T>
    static MemberType TypeOfMember() {
        return {typeid(T), kIs<T, Ref>, HasNonTextKeys<T>()};
    }

private:
    static constexpr std::string_view kTypeMember = "$type";

    // The nested test keeps `key_type` from being named for types that have none.
    template <class T>
    static constexpr bool HasNonTextKeys() {
        if constexpr (kIs<T, std::map>)
            return !std::is_same_v<typename T::key_type, std::string>;
        return false;
    }

    template <class T>
    static T ReadNumber(const JsonToken& json) {
        if constexpr (std::is_same_v<T, bool>) {
            return json.ToBool();
        } else if constexpr (std::is_integral_v<T>) {
            // A value that does not fit T falls through to the throw below: 300 is refused for a
            // uint8_t instead of wrapping to 44.
            if (const int64_t number = json.ToInt64(); std::in_range<T>(number))
                return static_cast<T>(number);
        } else if (const double number = json.ToDouble(); std::abs(number) <= std::numeric_limits<T>::max()) {
            return static_cast<T>(number);
        }
        throw JsonException("The number is out of range.");
    }

    /// By name, in any letter case, or by number.
    template <class E>
    static E ReadEnum(const JsonToken& json) {
        for (const E value : EnumValues<E>())
            if (json.IsString() && Strings::EqualsIgnoringCase(EnumName(value), json.ToText()))
                return value;
        // Only the range of the underlying type is checked here, so a number that belongs to no
        // enumerator is accepted.
        return static_cast<E>(ReadNumber<std::underlying_type_t<E>>(json));
    }

    /// By name, except for sets of flags.
    template <class E>
    static JsonToken WriteEnum(E value) {
        // Any enum that supports `|` counts as flags. That includes every unscoped enum, which
        // converts to an integer by itself, so its values are written as numbers. Names are left
        // to scoped enums without that operator.
        constexpr bool kIsFlags = requires { value | value; };
        return kIsFlags || EnumName(value).empty() ? JsonToken(static_cast<int64_t>(value)) : EnumName(value);
    }

    template <class T>
    static void ReadOptional(const JsonToken& json, std::optional<T>& value) {
        if (json.IsNull()) {
            value.reset();
            return;
        }
        // Works on a copy: members that the JSON omits keep their present values, and if reading
        // throws, `value` is unchanged.
        T read = value.value_or(T{});
        Read(json, read);
        value = std::move(read);
    }

    /// Documents are patched from a server, so "$type" can name only a registered subclass of the declared type.
    template <class T>
    static void ReadPolymorphic(const JsonToken& json, std::shared_ptr<T>& value) {
        if (json.IsNull()) {
            value.reset();
            return;
        }
        // Copies the pointer, not the object. Without "$type" an existing object is updated in
        // place, and all who share it see the change. With "$type" a new instance is made even if
        // the class is the same, so nothing carries over from the old one.
        std::shared_ptr<T> read = value;
        const JsonToken typeName = json[kTypeMember];
        if (!read || !typeName.IsNull()) {
            const ClassInfo* type =
                typeName.IsNull() ? &ReflectionUtility::TypeOf<T>() : ReflectionUtility::GetType(typeName.ToText());
            // A class without a `Create` cannot be instantiated and ends in the exception below,
            // before `value` is touched.
            read = type && type->Create ? ReflectionUtility::CreateInstance<T>(type) : nullptr;
        }
        if (!read)
            throw JsonException("The value names no class that is a " + FullNameOf(typeid(T)) + ".");
        Read(json, *read);
        value = std::move(read);
    }

    template <class T>
    static void ReadRecord(const JsonToken& json, T& record) {
        // Built anew for every read, as its functions refer to this very record. Where Describe is
        // virtual, a subclass read through its base lists its own members too.
        ConfigFields fields;
        record.Describe(fields);
        fields.Read(json.Members());
        // Looked up on the declared type T, so a subclass's own hook runs only if T declares it
        // virtual. It runs even when some members did not fit.
        if constexpr (requires { record.OnAfterDeserialize(); })
            record.OnAfterDeserialize();
    }

    template <class T>
    static JsonToken WriteRecord(T& record) {
        // Goes before the members are written, so that the hook can still fill them.
        if constexpr (requires { record.OnBeforeSerialize(); })
            record.OnBeforeSerialize();
        JsonMap members;
        // Differs only when a polymorphic record is written through its base, as from a
        // std::shared_ptr. The name then lets ReadPolymorphic create the same class again.
        if (typeid(record) != typeid(T))
            members.Set(kTypeMember, FullNameOf(typeid(record)));
        ConfigFields fields;
        record.Describe(fields);
        members.SetAll(fields.Write());
        return members;
    }

    /// None for an element that does not fit: it is left out, and the others are still read.
    template <class T>
    static std::optional<T> ReadElement(const JsonToken& json) {
        try {
            T element{};
            Read(json, element);
            return element;
        } catch (const JsonException&) {
            return std::nullopt;
        }
    }

    template <class T>
    static void ReadMap(const JsonToken& json, T& map) {
        // Fetched before the map is cleared, so that JSON of the wrong shape throws while the old
        // entries are still there. Entries are replaced, not merged, and null empties the map.
        const JsonMap members = json.IsNull() ? JsonMap() : json.Members();
        map.clear();
        if constexpr (!HasNonTextKeys<T>())
            for (const auto& [key, value] : members)
                if (auto entry = ReadElement<typename T::mapped_type>(value))
                    map.emplace(key, std::move(*entry));
    }

    template <class T>
    static void ReadSequence(const JsonToken& json, T& sequence) {
        const std::vector<JsonToken> elements = json.IsNull() ? std::vector<JsonToken>() : json.Elements();
        // Reading [1, 2] over a std::vector that holds 5 gives 5, 1, 2, whereas a ConfigArray or
        // std::set ends up with just 1 and 2. Null empties all three.
        if (json.IsNull() || !kIs<T, std::vector>)
            sequence.clear();
        for (const JsonToken& value : elements)
            if (auto element = ReadElement<typename T::value_type>(value))
                sequence.insert(sequence.end(), std::move(*element));
    }
};

// Defined down here because it needs the complete ConfigSerializer. A member whose type no
// extension supports is skipped silently, and so is neither read nor written.
template <class T>
void ConfigFields::Add(std::string_view name, T& member) {
    if (SerializationExtensions::IsTypeSupported(ConfigSerializer::TypeOfMember<T>()))
        m_fields.push_back({name, [&member](const JsonToken& json) { ConfigSerializer::Read(json, member); },
                            [&member] { return ConfigSerializer::Write(member); }});
}

} // namespace Dasko::Sdk::Configuration
