#include "remote_config/sdk_configuration/foundation/json_token.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/base/enum_names.h"
#include "engine/base/strings.h"

namespace Dasko::Sdk {
namespace {

JsonKind KindOf(const JsonTree& node) {
    if (node.is_boolean())
        return JsonKind::Boolean;
    if (node.is_number_integer())
        return JsonKind::Integer;
    if (node.is_number_float())
        return JsonKind::Float;
    if (node.is_string())
        return JsonKind::String;
    if (node.is_array())
        return JsonKind::Array;
    return node.is_object() ? JsonKind::Object : JsonKind::Null;
}

template <class T>
std::shared_ptr<const JsonTree> Share(T&& value) {
    return std::make_shared<const JsonTree>(std::forward<T>(value));
}

[[noreturn]] void ThrowNotConvertible(JsonKind kind, std::string_view wanted) {
    throw JsonException(fmt::format("Cannot convert this {} to {}.", EnumName(kind), wanted));
}

/// Walks a text without building anything, and throws at the first syntax error or broken limit.
class LimitCheck final : public nlohmann::json_sax<JsonTree> {
public:
    bool null() override { return Count(); }
    bool boolean(bool) override { return Count(); }
    bool number_integer(number_integer_t) override { return Count(); }
    bool number_unsigned(number_unsigned_t) override { return Count(); }
    bool number_float(number_float_t, const string_t&) override { return Count(); }
    bool string(string_t&) override { return Count(); }
    bool binary(binary_t&) override { return Count(); }
    bool start_object(size_t) override { return Open(); }
    bool start_array(size_t) override { return Open(); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }

    bool key(string_t&) override {
        if (++m_members.back() > JsonToken::kMaxMembers)
            throw JsonException("An object has too many members.");
        return true;
    }

    bool parse_error(size_t, const std::string&, const JsonTree::exception& error) override {
        // The message quotes the offending token, which can be most of the document.
        constexpr size_t kMaxMessage = 300;
        throw JsonException(std::string(std::string_view(error.what()).substr(0, kMaxMessage)));
    }

private:
    bool Count() {
        if (++m_values > JsonToken::kMaxValues)
            throw JsonException("The document has too many values.");
        return true;
    }

    bool Open() {
        if (m_members.size() == JsonToken::kMaxDepth)
            throw JsonException("The document is nested too deeply.");
        m_members.push_back(0);
        return Count();
    }

    bool Close() {
        m_members.pop_back();
        return true;
    }

    std::vector<size_t> m_members; ///< Members seen in each open container.
    size_t m_values = 0;
};

} // namespace

JsonToken::JsonToken(bool value) : m_node(Share(value)) {}
JsonToken::JsonToken(int64_t value) : m_node(Share(value)) {}
JsonToken::JsonToken(double value) : m_node(Share(value)) {}
JsonToken::JsonToken(std::string_view text) : m_node(Share(std::string(text))) {}

// Going through the shortest text keeps 0.1f from being written as 0.10000000149011612.
JsonToken::JsonToken(float value) : JsonToken(Strings::ParseDouble(fmt::format("{}", value)).value_or(value)) {}

JsonToken::JsonToken(const JsonMap& members) {
    JsonTree object = JsonTree::object();
    for (const auto& [name, value] : members)
        object[name] = value.Tree();
    m_node = Share(std::move(object));
}

JsonToken::JsonToken(const std::vector<JsonToken>& elements) {
    JsonTree array = JsonTree::array();
    for (const JsonToken& element : elements)
        array.push_back(element.Tree());
    m_node = Share(std::move(array));
}

JsonToken JsonToken::Parse(std::string_view text) {
    if (text.size() > kMaxBytes)
        throw JsonException("The document is too large.");
    constexpr bool kAllowComments = true;
    LimitCheck check;
    JsonTree::sax_parse(text, &check, JsonTree::input_format_t::json, true, kAllowComments);
    JsonToken token;
    token.m_node = Share(JsonTree::parse(text, nullptr, true, kAllowComments));
    return token;
}

JsonToken JsonToken::CopyOf(const JsonTree& tree) {
    JsonToken token;
    token.m_node = Share(tree);
    return token;
}

JsonToken JsonToken::Child(const JsonTree& node) const {
    JsonToken token;
    token.m_node = std::shared_ptr<const JsonTree>(m_node, &node);
    return token;
}

const JsonTree& JsonToken::Tree() const {
    static const JsonTree kNull;
    return m_node ? *m_node : kNull;
}

JsonKind JsonToken::Kind() const {
    return KindOf(Tree());
}

bool JsonToken::ToBool() const {
    if (Tree().is_boolean())
        return Tree().get<bool>();
    if (Tree().is_number())
        return ToDouble() != 0;
    if (IsString() && Strings::EqualsIgnoringCase(Strings::Trim(ToText()), "true"))
        return true;
    if (IsString() && Strings::EqualsIgnoringCase(Strings::Trim(ToText()), "false"))
        return false;
    ThrowNotConvertible(Kind(), "a boolean");
}

int64_t JsonToken::ToInt64() const {
    const JsonTree& node = Tree();
    std::optional<int64_t> result;
    if (node.is_number_unsigned()) {
        if (std::in_range<int64_t>(node.get<uint64_t>()))
            result = node.get<int64_t>();
    } else if (node.is_number_integer()) {
        result = node.get<int64_t>();
    } else if (node.is_number_float()) {
        const double number = node.get<double>();
        if (number == std::trunc(number) && std::abs(number) < 0x1p63)
            result = static_cast<int64_t>(number);
    } else if (node.is_string()) {
        result = Strings::ParseInt64(ToText());
    }
    if (!result)
        ThrowNotConvertible(Kind(), "an integer");
    return *result;
}

int JsonToken::ToInt() const {
    const int64_t value = ToInt64();
    if (!std::in_range<int>(value))
        ThrowNotConvertible(Kind(), "a 32-bit integer");
    return static_cast<int>(value);
}

double JsonToken::ToDouble() const {
    if (Tree().is_number())
        return Tree().get<double>();
    if (const auto number = IsString() ? Strings::ParseDouble(ToText()) : std::nullopt)
        return *number;
    ThrowNotConvertible(Kind(), "a number");
}

std::string JsonToken::ToText() const {
    if (IsString())
        return Tree().get<std::string>();
    if (Tree().is_number() || Tree().is_boolean())
        return Dump();
    ThrowNotConvertible(Kind(), "a text");
}

std::optional<std::string> JsonToken::ToOptionalText() const {
    return IsNull() ? std::nullopt : std::optional(ToText());
}

std::vector<JsonToken> JsonToken::Elements() const {
    if (Kind() != JsonKind::Array)
        ThrowNotConvertible(Kind(), "an array");
    std::vector<JsonToken> elements;
    for (const JsonTree& element : Tree())
        elements.push_back(Child(element));
    return elements;
}

JsonMap JsonToken::Members() const {
    if (!IsObject())
        ThrowNotConvertible(Kind(), "an object");
    JsonMap members;
    for (const auto& [name, value] : Tree().get_ref<const JsonTree::object_t&>())
        members.m_entries.emplace_back(name, Child(value));
    return members;
}

JsonToken JsonToken::operator[](std::string_view name) const {
    if (!IsObject())
        ThrowNotConvertible(Kind(), "an object");
    const auto found = Tree().find(std::string(name));
    return found == Tree().end() ? JsonToken() : Child(*found);
}

std::string JsonToken::Dump() const {
    return Tree().dump(-1, ' ', false, JsonTree::error_handler_t::replace);
}

std::string JsonToken::DumpIndented() const {
    return Tree().dump(2, ' ', false, JsonTree::error_handler_t::replace);
}

bool JsonToken::operator==(const JsonToken& other) const {
    return DeepEquals(Tree(), other.Tree());
}

JsonMap::JsonMap(std::initializer_list<Entry> entries) {
    for (const auto& [name, value] : entries)
        Set(name, value);
}

void JsonMap::Set(std::string_view name, JsonToken value) {
    const auto found = std::ranges::find(m_entries, name, &Entry::first);
    if (found == m_entries.end())
        m_entries.emplace_back(name, std::move(value));
    else
        found->second = std::move(value);
}

void JsonMap::SetAll(const JsonMap& other) {
    for (const auto& [name, value] : other)
        Set(name, value);
}

void JsonMap::Remove(std::string_view name) {
    std::erase_if(m_entries, [name](const Entry& entry) { return entry.first == name; });
}

const JsonToken* JsonMap::Find(std::string_view name) const {
    const auto found = std::ranges::find(m_entries, name, &Entry::first);
    return found == m_entries.end() ? nullptr : &found->second;
}

bool DeepEquals(const JsonTree& a, const JsonTree& b) {
    if (KindOf(a) != KindOf(b) || a.size() != b.size())
        return false;
    if (a.is_array())
        return std::equal(a.begin(), a.end(), b.begin(), DeepEquals);
    if (!a.is_object())
        return a == b;
    return std::ranges::all_of(a.get_ref<const JsonTree::object_t&>(), [&b](const auto& member) {
        const auto found = b.find(member.first);
        return found != b.end() && DeepEquals(member.second, *found);
    });
}

} // namespace Dasko::Sdk
