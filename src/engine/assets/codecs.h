#pragma once

#include "engine/assets/data.h"
#include "engine/base/date_time.h"
#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

#include <array>
#include <map>
#include <optional>
#include <set>

/// How a type is read from data. To add a type, specialise this with `static void Read(T&, const Reader&)`; add
/// `Write(const T&, Writer)` if it is ever saved, and `Copy(T&, const T&, const Remap&)` if it holds `Ref`s to objects.
template <class T>
struct Codec;

template <class T>
T Reader::As() const {
    T value{};
    Codec<T>::Read(value, *this);
    return value;
}

/// What has no `Write` is written as null.
template <class T>
void WriteValue(const T& value, Writer writer) {
    if constexpr (requires { Codec<T>::Write(value, writer); })
        Codec<T>::Write(value, writer);
    else
        writer.Null();
}

template <class T>
void CopyValue(T& to, const T& from, const Remap& remap) {
    if constexpr (requires { Codec<T>::Copy(to, from, remap); })
        Codec<T>::Copy(to, from, remap);
    else
        to = from;
}

/// Declares a codec whose `Read` and `Write` are in a `.cpp`.
#define DECLARE_CODEC(Type)                                                                                            \
    template <>                                                                                                        \
    struct Codec<Type> {                                                                                               \
        static void Read(Type& value, const Reader& reader);                                                           \
        static void Write(const Type& value, Writer writer);                                                           \
    }

DECLARE_CODEC(bool);
DECLARE_CODEC(float);
DECLARE_CODEC(std::string);
DECLARE_CODEC(Vec2); // Vectors are arrays, or one number for every axis.
DECLARE_CODEC(Vec3);
DECLARE_CODEC(Vec4);
DECLARE_CODEC(Quat);  // Euler angles, or one number: the turn about Y.
DECLARE_CODEC(Color); // What `Color::Parse` reads, or [r, g, b, a].
DECLARE_CODEC(Curve);
DECLARE_CODEC(Gradient);
DECLARE_CODEC(DateTime);

template <std::integral T>
struct Codec<T> {
    static void Read(T& value, const Reader& reader) {
        constexpr auto kMax = std::min<std::uint64_t>(std::numeric_limits<T>::max(), INT64_MAX);
        value = static_cast<T>(reader.Integer(std::numeric_limits<T>::min(), static_cast<std::int64_t>(kMax)));
    }
    static void Write(T value, Writer writer) { writer.Integer(static_cast<std::int64_t>(value)); }
};

/// An enumerator is its name; the number of a named value is read too.
template <class T>
    requires std::is_enum_v<T>
struct Codec<T> {
    static void Read(T& value, const Reader& reader) {
        const std::optional<T> read =
            reader.IsNumber() ? static_cast<T>(reader.Integer(-128, 127)) : ParseEnum<T>(reader.String());
        if (!read || EnumName(*read).empty())
            reader.Fail("not a value of " + Strings::TypeName(typeid(T)));
        value = *read;
    }
    static void Write(T value, Writer writer) { writer.String(EnumName(value)); }
};

template <class T>
struct Codec<std::optional<T>> {
    static void Read(std::optional<T>& value, const Reader& reader) {
        value.reset();
        if (!reader.IsNull())
            Codec<T>::Read(value.emplace(), reader);
    }
    static void Write(const std::optional<T>& value, Writer writer) {
        value ? WriteValue(*value, writer) : writer.Null();
    }
    static void Copy(std::optional<T>& to, const std::optional<T>& from, const Remap& remap) {
        to.reset();
        if (from)
            CopyValue(to.emplace(), *from, remap);
    }
};

namespace detail {

template <class List>
void WriteList(const List& list, Writer writer) {
    writer.BeginArray();
    for (const typename List::value_type& element : list)
        WriteValue(element, writer.Append());
}

/// Reads "@ui/button", or a path from the object being read. Null for null or "".
Object* ReadObjectReference(const Reader& reader);
/// Null for null or "", and for a name in data that is not strict and names nothing.
Asset* ReadAssetReference(const Reader& reader, std::string_view folder, const std::type_info& type);

} // namespace detail

template <class T>
struct Codec<std::vector<T>> {
    static void Read(std::vector<T>& list, const Reader& reader) {
        list.clear();
        list.resize(reader.IsNull() ? 0 : reader.Size());
        for (std::size_t i = 0; i < list.size(); ++i) {
            if constexpr (std::is_same_v<T, bool>)
                list[i] = reader.At(i).Bool();
            else
                Codec<T>::Read(list[i], reader.At(i));
        }
    }
    static void Write(const std::vector<T>& list, Writer writer) { detail::WriteList(list, writer); }
    static void Copy(std::vector<T>& to, const std::vector<T>& from, const Remap& remap) {
        if constexpr (std::is_arithmetic_v<T>) {
            to = from;
        } else {
            to.clear();
            to.resize(from.size());
            for (std::size_t i = 0; i < from.size(); ++i)
                CopyValue(to[i], from[i], remap);
        }
    }
};

template <class T, std::size_t N>
struct Codec<std::array<T, N>> {
    static void Read(std::array<T, N>& list, const Reader& reader) {
        if (reader.Context().strict && reader.Size() != N)
            reader.Fail("expected " + std::to_string(N) + " entries");
        for (std::size_t i = 0; i < std::min(N, reader.Size()); ++i)
            Codec<T>::Read(list[i], reader.At(i));
    }
    static void Write(const std::array<T, N>& list, Writer writer) { detail::WriteList(list, writer); }
    static void Copy(std::array<T, N>& to, const std::array<T, N>& from, const Remap& remap) {
        for (std::size_t i = 0; i < N; ++i)
            CopyValue(to[i], from[i], remap);
    }
};

template <class T, class Less>
struct Codec<std::set<T, Less>> {
    static void Read(std::set<T, Less>& set, const Reader& reader) {
        const auto list = reader.As<std::vector<T>>();
        set = {list.begin(), list.end()};
    }
    static void Write(const std::set<T, Less>& set, Writer writer) { detail::WriteList(set, writer); }
};

/// A map keyed by text, by an enumeration or by an integer is a JSON object.
template <class Key, class T, class Less>
struct Codec<std::map<Key, T, Less>> {
    using Map = std::map<Key, T, Less>;

    static void Read(Map& map, const Reader& reader) {
        map.clear();
        if (reader.IsNull())
            return;
        for (const std::string_view name : reader.Keys()) {
            if (const std::optional<Key> key = ParseKey(name))
                Codec<T>::Read(map[*key], reader.Member(name));
            else if (reader.Context().strict)
                reader.Member(name).Fail("not a valid key");
        }
    }
    static void Write(const Map& map, Writer writer) {
        writer.BeginObject();
        for (const auto& [key, value] : map) {
            if constexpr (std::is_enum_v<Key>)
                WriteValue(value, writer.Member(EnumName(key)));
            else if constexpr (std::is_integral_v<Key>)
                WriteValue(value, writer.Member(std::to_string(key)));
            else
                WriteValue(value, writer.Member(key));
        }
    }
    static void Copy(Map& to, const Map& from, const Remap& remap) {
        to.clear();
        for (const auto& [key, value] : from)
            CopyValue(to[key], value, remap);
    }

private:
    static std::optional<Key> ParseKey(std::string_view name) {
        if constexpr (std::is_enum_v<Key>)
            return ParseEnum<Key>(name);
        else if constexpr (std::is_integral_v<Key>)
            return Strings::ParseInt(name);
        else
            return Key(name);
    }
};

/// An asset is its name below its folder. An object is a path (see `Object::Find`) or "@" and a template's name; a
/// component, or an interface of one, is the path of its object.
template <class T>
struct Codec<Ref<T>> {
    static void Read(Ref<T>& value, const Reader& reader) {
        if constexpr (std::is_base_of_v<Asset, T>) {
            Asset* asset = detail::ReadAssetReference(reader, T::kFolder, typeid(T));
            value = dynamic_cast<T*>(asset);
            if (asset && !value)
                reader.Fail("not a " + Strings::TypeName(typeid(T)));
        } else if constexpr (std::is_same_v<T, Object>) {
            value = detail::ReadObjectReference(reader);
        } else {
            const Object* object = detail::ReadObjectReference(reader);
            value = object ? object->GetComponent<T>() : nullptr;
            if (object && !value)
                reader.Fail(object->Path() + " has no " + Strings::TypeName(typeid(T)));
        }
    }
    static void Write([[maybe_unused]] const Ref<T>& value, Writer writer) {
        if constexpr (std::is_base_of_v<Asset, T>)
            value ? writer.String(value->AssetName()) : writer.Null();
        else
            writer.Null();
    }
    static void Copy(Ref<T>& to, const Ref<T>& from, const Remap& remap) {
        to = std::is_base_of_v<Asset, T> ? from : remap(from);
    }
};
