#include "engine/assets/serial.h"

#include <fmt/format.h>

namespace {

template <class V>
void ReadVector(V& vector, const Reader& reader) {
    if (reader.IsNumber()) {
        vector = V(reader.As<float>());
        return;
    }
    if (reader.Size() != V::length())
        reader.Fail(fmt::format("expected {} numbers", V::length()));
    for (int axis = 0; axis < V::length(); ++axis)
        vector[axis] = reader.At(axis).As<float>();
}

template <class V>
void WriteVector(const V& vector, Writer writer) {
    writer.BeginArray();
    for (int axis = 0; axis < V::length(); ++axis)
        writer.Append().Number(vector[axis]);
}

} // namespace

void Codec<bool>::Read(bool& value, const Reader& reader) {
    value = reader.Bool();
}
void Codec<bool>::Write(const bool& value, Writer writer) {
    writer.Bool(value);
}

void Codec<float>::Read(float& value, const Reader& reader) {
    constexpr double kMax = std::numeric_limits<float>::max();
    value = static_cast<float>(std::clamp(reader.Number(), -kMax, kMax));
}
void Codec<float>::Write(const float& value, Writer writer) {
    writer.Number(value);
}

void Codec<std::string>::Read(std::string& value, const Reader& reader) {
    // Whoever writes a formula by hand leaves the quotes off "1".
    if (reader.IsNumber() && !reader.Context().strict)
        value = fmt::to_string(reader.Number());
    else
        value = reader.IsNull() ? "" : reader.String();
}
void Codec<std::string>::Write(const std::string& value, Writer writer) {
    writer.String(value);
}

void Codec<Vec2>::Read(Vec2& value, const Reader& reader) {
    ReadVector(value, reader);
}
void Codec<Vec2>::Write(const Vec2& value, Writer writer) {
    WriteVector(value, writer);
}

void Codec<Vec3>::Read(Vec3& value, const Reader& reader) {
    ReadVector(value, reader);
}
void Codec<Vec3>::Write(const Vec3& value, Writer writer) {
    WriteVector(value, writer);
}

void Codec<Vec4>::Read(Vec4& value, const Reader& reader) {
    ReadVector(value, reader);
}
void Codec<Vec4>::Write(const Vec4& value, Writer writer) {
    WriteVector(value, writer);
}

void Codec<Quat>::Read(Quat& value, const Reader& reader) {
    value = Math::Euler(reader.IsNumber() ? Vec3(0, reader.As<float>(), 0) : reader.As<Vec3>());
}
void Codec<Quat>::Write(const Quat& value, Writer writer) {
    WriteVector(Math::EulerAngles(value), writer);
}

void Codec<Color>::Read(Color& value, const Reader& reader) {
    if (reader.IsArray()) {
        const Vec4 channels = reader.Size() == 3 ? Vec4(reader.As<Vec3>(), 1) : reader.As<Vec4>();
        value = {channels.r, channels.g, channels.b, channels.a};
    } else if (const auto color = Color::Parse(reader.String())) {
        value = *color;
    } else {
        reader.Fail(fmt::format("there is no colour \"{}\"", reader.String()));
    }
}
void Codec<Color>::Write(const Color& value, Writer writer) {
    WriteVector(value.ToVec4(), writer);
}

void Codec<Curve>::Read(Curve& value, const Reader& reader) {
    if (reader.IsNumber())
        value = Curve::Constant(reader.As<float>());
    else if (reader.IsObject())
        value = {reader.Member("smooth").As<std::vector<Vec2>>(), true};
    else
        value = {reader.As<std::vector<Vec2>>()};
    if (!std::ranges::is_sorted(value.keys, {}, [](Vec2 key) { return key.x; }))
        reader.Fail("the keys are not in order of time");
}
void Codec<Curve>::Write(const Curve& value, Writer writer) {
    WriteValue(value.keys, value.smooth ? writer.Member("smooth") : writer);
}

void Codec<Gradient>::Read(Gradient& value, const Reader& reader) {
    value.keys.clear();
    if (reader.IsString())
        return value.keys.push_back({0, reader.As<Color>()});
    const auto last = static_cast<float>(std::max<std::size_t>(reader.Size(), 2) - 1);
    for (std::size_t i = 0; i < reader.Size(); ++i) {
        const Reader key = reader.At(i);
        if (key.IsArray() && key.Size() == 2)
            value.keys.push_back({key.At(0).As<float>(), key.At(1).As<Color>()});
        else
            value.keys.push_back({static_cast<float>(i) / last, key.As<Color>()});
    }
}
void Codec<Gradient>::Write(const Gradient& value, Writer writer) {
    writer.BeginArray();
    for (const auto& [time, color] : value.keys) {
        Writer key = writer.Append();
        key.Append().Number(time);
        WriteValue(color, key.Append());
    }
}

void Codec<DateTime>::Read(DateTime& value, const Reader& reader) {
    const auto parsed = DateTime::Parse(reader.String());
    if (!parsed)
        reader.Fail("not a date");
    value = *parsed;
}
void Codec<DateTime>::Write(const DateTime& value, Writer writer) {
    writer.String(value.ToString());
}

namespace detail {

Object* ReadObjectReference(const Reader& reader) {
    if (!reader.Context().strict || reader.IsNull() || reader.String().empty())
        return nullptr;
    const std::string& path = reader.String();
    Ref<Object> found;
    if (path.starts_with('@')) {
        // What follows a colon is a path inside the template.
        const auto colon = path.find(':');
        try {
            found = Assets::Template(path.substr(1, colon == path.npos ? colon : colon - 1));
        } catch (const AssetError& error) {
            reader.Fail(error.what());
        }
        if (colon != path.npos)
            found = found->Find(path.substr(colon + 1));
    } else if (const Object* from = reader.Context().object) {
        found = from->Find(path);
    }
    if (!found)
        reader.Fail(fmt::format("there is no object at \"{}\"", path));
    return found.Get();
}

Asset* ReadAssetReference(const Reader& reader, std::string_view folder, const std::type_info& type) {
    if (reader.IsNull() || reader.String().empty())
        return nullptr;
    try {
        return &Assets::LoadAsset(folder, reader.String(), type);
    } catch (const AssetError& error) {
        if (reader.Context().strict)
            reader.Fail(error.what());
        return nullptr;
    }
}

static void ReadField(const Fields::Field& field, const Reader& reader) {
    try {
        field.handling->read(field.value, reader);
    } catch (const AssetError& error) {
        if (reader.Context().source != Serial::kSave || !reader.IsString())
            throw;
        Log::Warning("{}", error.what());
    }
}

void ReadFields(const Fields& fields, const Reader& reader) {
    const bool strict = reader.Context().strict;
    for (const std::string_view key : reader.Keys()) {
        const auto field = std::ranges::find(fields.List(), key, &Fields::Field::name);
        if (field == fields.List().end() && strict && key != kTypeKey)
            reader.Fail(fmt::format("unknown field \"{}\"", key));
    }
    for (const Fields::Field& field : fields.List()) {
        const bool given = reader.Has(field.name);
        if (strict && field.required && (!given || reader.Member(field.name).IsNull()))
            reader.Fail(fmt::format("\"{}\" is required", field.name));
        if (given && (strict || !reader.Member(field.name).IsNull()))
            ReadField(field, reader.Member(field.name));
    }
    for (const auto& [field, attribute] : fields.Annotations()) {
        if (strict && reader.Has(field))
            attribute->Check(reader.Member(field));
    }
}

void WriteFields(const Fields& fields, Writer writer) {
    writer.BeginObject();
    for (const Fields::Field& field : fields.List())
        field.handling->write(field.value, writer.Member(field.name));
}

void CopyFields(const Fields& to, const Fields& from, const Remap& remap) {
    if (to.List().size() != from.List().size())
        throw std::logic_error("A class describes different fields from one instance to the next");
    for (std::size_t i = 0; i < from.List().size(); ++i)
        from.List()[i].handling->copy(to.List()[i].value, from.List()[i].value, remap);
}

} // namespace detail
