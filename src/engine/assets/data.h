#pragma once

#include "engine/assets/asset.h"

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Object;

/// What holds for a whole read.
struct ReadContext {
    std::string_view source; ///< The file, for messages.
    /// Assets are strict. Saves and answers from outside are not: unknown fields are ignored, missing ones keep their
    /// defaults, and names of assets and templates are not followed.
    bool strict = true;
    Object* object = nullptr; ///< Whose component is being read; paths start here.
};

/// One value of a document being read. It knows where it is, so that `Fail` can say so. A child must not outlive the
/// reader that it came from. Every accessor fails on a value of another kind.
class Reader {
public:
    Reader(const nlohmann::ordered_json& value, const ReadContext& context) : m_value(&value), m_context(&context) {}

    bool IsNull() const;
    bool IsBool() const;
    bool IsNumber() const;
    bool IsString() const;
    bool IsArray() const;
    bool IsObject() const;

    bool Bool() const;
    double Number() const;
    std::int64_t Integer(std::int64_t min, std::int64_t max) const;
    const std::string& String() const;

    /// Of an array.
    std::size_t Size() const;
    Reader At(std::size_t index) const;
    /// Of an object, in the file's order.
    std::vector<std::string_view> Keys() const;
    bool Has(std::string_view key) const;
    Reader Member(std::string_view key) const;

    /// Reads with the type's `Codec` (include `engine/assets/fields.h`).
    template <class T>
    T As() const;

    const nlohmann::ordered_json& Json() const { return *m_value; }
    const ReadContext& Context() const { return *m_context; }
    /// Throws an `AssetError` that names this place.
    [[noreturn]] void Fail(std::string_view problem) const;

    /// Makes this reader's messages start with `label`.
    Reader Labelled(std::string_view label) const;

private:
    std::string Place() const;

    const nlohmann::ordered_json* m_value;
    const ReadContext* m_context;
    const Reader* m_parent = nullptr;
    std::string_view m_key;
    std::size_t m_index = 0;
};

/// One value of a document being written. Finish with a child before asking for the next.
class Writer {
public:
    explicit Writer(nlohmann::ordered_json& value) : m_value(&value) {}

    void Null();
    void Bool(bool value);
    void Integer(std::int64_t value);
    void Number(double value);
    /// Writes the shortest text that reads back as the same float.
    void Number(float value);
    void String(std::string_view value);
    void BeginArray();
    Writer Append();
    void BeginObject();
    Writer Member(std::string_view key);

private:
    nlohmann::ordered_json* m_value;
};

/// Maps the objects and components of a subtree to those of its copy.
class Remap {
public:
    void Add(const Referable& original, Referable& copy) { m_copies.emplace(&original, &copy); }

    /// A reference that leaves the subtree stays as it is.
    template <class T>
    Ref<T> operator()(const Ref<T>& original) const {
        const auto found = m_copies.find(dynamic_cast<const Referable*>(original.Get()));
        return found == m_copies.end() ? original : Ref<T>(dynamic_cast<T*>(found->second));
    }

private:
    std::unordered_map<const Referable*, Referable*> m_copies;
};
