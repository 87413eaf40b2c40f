/*
 * Reads and writes JSON through small handles that point into a document owned elsewhere. The
 * getters of a Reader check the kind of a value before giving it out, and a child points back to
 * its parent, so that Fail can walk up and name the place. ReadText and WriteText own their
 * document for one callback only, so the handles they pass must not be kept.
 */
#include "engine/assets/data.h"

#include "engine/assets/serial.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

bool Reader::IsNull() const {
    return m_value->is_null();
}

bool Reader::IsBool() const {
    return m_value->is_boolean();
}

bool Reader::IsNumber() const {
    return m_value->is_number();
}

bool Reader::IsString() const {
    return m_value->is_string();
}

bool Reader::IsArray() const {
    return m_value->is_array();
}

bool Reader::IsObject() const {
    return m_value->is_object();
}

bool Reader::Bool() const {
    if (!IsBool())
        Fail("expected true or false");
    return m_value->get<bool>();
}

double Reader::Number() const {
    if (!IsNumber())
        Fail("expected a number");
    return m_value->get<double>();
}

// Accepts 3 and 3.0 but refuses 3.5. Both bounds are inclusive.
std::int64_t Reader::Integer(std::int64_t min, std::int64_t max) const {
    const double number = Number();
    if (number != std::floor(number))
        Fail("expected a whole number");
    // An unsigned value may exceed INT64_MAX, and a floating one is held below 9e18, a little
    // under 2^63, so the conversion that follows cannot overflow.
    const bool fits = m_value->is_number_unsigned() ? m_value->get<std::uint64_t>() <= INT64_MAX
                                                    : m_value->is_number_integer() || std::abs(number) < 9e18;
    const std::int64_t value = fits ? m_value->get<std::int64_t>() : 0;
    if (!fits || value < min || value > max)
        Fail("the number is out of range");
    return value;
}

const std::string& Reader::String() const {
    if (!IsString())
        Fail("expected a text");
    return m_value->get_ref<const std::string&>();
}

std::size_t Reader::Size() const {
    if (!IsArray())
        Fail("expected a list");
    return m_value->size();
}

Reader Reader::At(std::size_t index) const {
    if (index >= Size())
        Fail("the list is too short");
    Reader child((*m_value)[index], *m_context);
    child.m_parent = this;
    child.m_index = index;
    return child;
}

std::vector<std::string_view> Reader::Keys() const {
    if (!IsObject())
        Fail("expected an object");
    std::vector<std::string_view> keys;
    for (const auto& [key, value] : m_value->get_ref<const ::Json::object_t&>())
        keys.emplace_back(key);
    return keys;
}

// False, not a failure, when the value is not an object.
bool Reader::Has(std::string_view key) const {
    return m_value->contains(key);
}

Reader Reader::Member(std::string_view key) const {
    const auto found = m_value->find(key);
    if (found == m_value->end())
        Fail(IsObject() ? fmt::format("\"{}\" is missing", key) : "expected an object");
    Reader child(*found, *m_context);
    child.m_parent = this;
    // This is a view of the document's own key, so it stays valid after the caller's argument is
    // gone.
    child.m_key = found.key();
    return child;
}

// The copy has no parent, so Place ends here with the label. The label is kept as a view and must
// outlive the copy.
Reader Reader::Labelled(std::string_view label) const {
    Reader labelled(*m_value, *m_context);
    labelled.m_key = label;
    return labelled;
}

// Builds the path from the root down by recursion: "speed" in entry 2 of "parts" gives
// "parts[2].speed".
std::string Reader::Place() const {
    if (!m_parent)
        return std::string(m_key);
    const std::string above = m_parent->Place();
    if (m_parent->IsArray())
        return fmt::format("{}[{}]", above, m_index);
    return fmt::format("{}{}{}", above, above.empty() ? "" : ".", m_key);
}

void Reader::Fail(std::string_view problem) const {
    std::string message(m_context->source);
    if (m_context->object)
        message += ": " + m_context->object->Path();
    if (const std::string place = Place(); !place.empty())
        message += ": " + place;
    throw AssetError(fmt::format("{}: {}", message, problem));
}

void Writer::Null() {
    *m_value = nullptr;
}

void Writer::Bool(bool value) {
    *m_value = value;
}

void Writer::Integer(std::int64_t value) {
    *m_value = value;
}

// JSON has no NaN or infinity, and one such number must not make a whole save unreadable.
void Writer::Number(double value) {
    constexpr double kMax = std::numeric_limits<double>::max();
    *m_value = std::isnan(value) ? 0.0 : std::clamp(value, -kMax, kMax);
}

// The detour through text turns 0.1f into the double 0.1; plain widening would save
// 0.10000000149011612.
void Writer::Number(float value) {
    constexpr float kMax = std::numeric_limits<float>::max();
    Number(Strings::ParseDouble(fmt::format("{}", std::clamp(value, -kMax, kMax))).value_or(0));
}

void Writer::String(std::string_view value) {
    *m_value = value;
}

void Writer::BeginArray() {
    *m_value = ::Json::array();
}

// The child points into the list's storage, which the next Append may move.
Writer Writer::Append() {
    return Writer(m_value->emplace_back());
}

// Keeps an object that is already there with its members, whereas BeginArray starts afresh.
void Writer::BeginObject() {
    if (!m_value->is_object())
        *m_value = ::Json::object();
}

Writer Writer::Member(std::string_view key) {
    return Writer((*m_value)[std::string(key)]);
}

namespace {

// Counts open brackets outside strings, before anything is parsed. Inside a string a backslash
// skips the next character, so an escaped quote does not end it.
bool IsTooDeep(std::string_view text) {
    int depth = 0;
    bool inString = false;
    for (std::size_t i = 0; i < text.size() && depth <= Serial::kMaxDepth; ++i) {
        const char c = text[i];
        if (c == '"')
            inString = !inString;
        else if (inString)
            i += c == '\\' ? 1 : 0;
        else
            depth += (c == '[' || c == '{') - (c == ']' || c == '}');
    }
    return depth > Serial::kMaxDepth;
}

} // namespace

void Serial::ReadText(std::string_view text, std::string_view source, const std::function<void(const Reader&)>& read) {
    if (IsTooDeep(text))
        throw AssetError(fmt::format("{}: nested too deeply", source));
    // With exceptions off, a syntax error gives a discarded value instead of a throw.
    const Json document = Json::parse(text, nullptr, false);
    if (document.is_discarded())
        throw AssetError(fmt::format("{}: not valid JSON", source));
    const ReadContext context{.source = source, .strict = false};
    read(Reader(document, context));
}

std::string Serial::WriteText(bool pretty, const std::function<void(Writer)>& write) {
    Json document;
    write(Writer(document));
    // Bytes that are not valid UTF-8 are replaced; the default handler would throw.
    return document.dump(pretty ? 2 : -1, ' ', false, Json::error_handler_t::replace);
}
