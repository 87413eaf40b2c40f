#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk::Configuration {

/// Gives one type its JSON form.
class JsonConverter {
public:
    virtual ~JsonConverter() = default;

    virtual std::type_index ConvertedType() const = 0;
    virtual JsonToken WriteJson(const void* value) const = 0;
    /// Reads over the existing value. Throws JsonException, and then changes nothing.
    virtual void ReadJson(const JsonToken& json, void* value) const = 0;
};

using JsonConverterList = std::vector<std::shared_ptr<const JsonConverter>>;

/// The base to derive a converter from.
template <class T>
class JsonConverterOf : public JsonConverter {
protected:
    virtual JsonToken Write(const T& value) const = 0;
    virtual T Read(const JsonToken& json, T existing) const = 0;

private:
    std::type_index ConvertedType() const final { return typeid(T); }
    JsonToken WriteJson(const void* value) const final { return Write(*static_cast<const T*>(value)); }
    void ReadJson(const JsonToken& json, void* value) const final {
        *static_cast<T*>(value) = Read(json, *static_cast<T*>(value));
    }
};

/// The declared type of a record's member, as far as the rules care.
struct MemberType {
    std::type_index Type;
    bool IsEngineObject = false;
    bool HasNonTextKeys = false;
};

/// Says which member types are data and supplies their converters. Implementations are found in the type registry.
class IConfigSerializationExtension {
public:
    virtual ~IConfigSerializationExtension() = default;

    virtual bool CanSerialize(const MemberType& memberType) const = 0;
    virtual JsonConverterList CreateConverters() const = 0;
};

/// Everything is data but references into the engine, gradients, curves, layer masks and maps with keys other than
/// text.
class BuiltInSerializationRules final : public IConfigSerializationExtension {
public:
    bool CanSerialize(const MemberType& memberType) const override;
    JsonConverterList CreateConverters() const override;
};

/// The sum of all registered extensions.
class SerializationExtensions {
public:
    static const std::vector<std::shared_ptr<IConfigSerializationExtension>>& Extensions();
    static const JsonConverterList& JsonConverters();

    static bool IsTypeSupported(const MemberType& memberType);
    static const JsonConverter* FindConverter(std::type_index type);
};

} // namespace Dasko::Sdk::Configuration
