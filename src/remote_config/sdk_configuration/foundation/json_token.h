#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <nlohmann/json_fwd.hpp>

namespace Dasko::Sdk {

/// A mutable JSON document whose objects keep their members in the order they were added.
using JsonTree = nlohmann::ordered_json;

/// A text that is not acceptable JSON, or a value that does not convert to the type asked for.
class JsonException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

enum class JsonKind { Null, Boolean, Integer, Float, String, Array, Object };

class JsonMap;

/// An immutable JSON value that is cheap to copy and safe to share between threads. It is the SDK's "any value":
/// remote variables, user attributes and event data are all tokens.
class JsonToken {
public:
    /// Limits of Parse. Documents come from a server, and copying or comparing one recurses and searches linearly.
    static constexpr size_t kMaxBytes = 4 << 20;
    static constexpr size_t kMaxDepth = 64;
    static constexpr size_t kMaxValues = 100'000;
    static constexpr size_t kMaxMembers = 4096; ///< Of one object.

    JsonToken() = default; ///< Null.
    JsonToken(std::nullptr_t) {}
    JsonToken(bool value);
    JsonToken(int64_t value);
    template <std::integral T>
    JsonToken(T value) : JsonToken(static_cast<int64_t>(value)) {}
    JsonToken(float value);
    JsonToken(double value);
    JsonToken(std::string_view text);
    JsonToken(const std::string& text) : JsonToken(std::string_view(text)) {}
    JsonToken(const char* text) : JsonToken(std::string_view(text)) {}
    JsonToken(const JsonMap& members);
    JsonToken(const std::vector<JsonToken>& elements);
    template <class T>
    JsonToken(const std::vector<T>& elements) : JsonToken(std::vector<JsonToken>(elements.begin(), elements.end())) {}
    template <class T>
    JsonToken(const std::optional<T>& value) : JsonToken(value ? JsonToken(*value) : JsonToken()) {}

    /// Comments are allowed. Throws JsonException.
    static JsonToken Parse(std::string_view text);
    static JsonToken CopyOf(const JsonTree& tree);

    JsonKind Kind() const;
    bool IsNull() const { return Kind() == JsonKind::Null; }
    bool IsString() const { return Kind() == JsonKind::String; }
    bool IsObject() const { return Kind() == JsonKind::Object; }

    /// The conversions take any plain value with an evident meaning ("12" is 12) and throw JsonException otherwise.
    bool ToBool() const;
    int ToInt() const;
    int64_t ToInt64() const;
    double ToDouble() const;
    std::string ToText() const;
    std::optional<std::string> ToOptionalText() const; ///< Null is none.
    std::vector<JsonToken> Elements() const;
    JsonMap Members() const;

    /// An object's member; null when there is none.
    JsonToken operator[](std::string_view name) const;

    std::string Dump() const;
    std::string DumpIndented() const;
    const JsonTree& Tree() const;

    bool operator==(const JsonToken& other) const;

private:
    JsonToken Child(const JsonTree& node) const;

    std::shared_ptr<const JsonTree> m_node;
};

/// Named values in the order they were first set.
class JsonMap {
public:
    using Entry = std::pair<std::string, JsonToken>;

    JsonMap() = default;
    JsonMap(std::initializer_list<Entry> entries);

    void Set(std::string_view name, JsonToken value);
    void SetAll(const JsonMap& other);
    void Remove(std::string_view name);
    const JsonToken* Find(std::string_view name) const;

    bool empty() const { return m_entries.empty(); }
    size_t size() const { return m_entries.size(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    friend class JsonToken;
    std::vector<Entry> m_entries;
};

/// Same kind (1 is not 1.0) and same value; objects in any member order, arrays in order.
bool DeepEquals(const JsonTree& a, const JsonTree& b);

} // namespace Dasko::Sdk
