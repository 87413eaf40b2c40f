/*
 * Parses a path text into parts and writes parts back as text. Parse handles blanks and dots
 * between parts, while TakePart cuts one part off the front of the same view until nothing is
 * left. `Ads["a.b"][2]` gives the name `Ads`, the key `a.b` and the index 2. One bad part makes
 * the whole text no path.
 */
#include "remote_config/sdk_configuration/patching/property_path.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/base/strings.h"

namespace Dasko::Sdk::Configuration {
namespace {

using Part = PropertyPath::Part;

/// Takes one part off the front of `rest`.
std::optional<Part> TakePart(std::string_view& rest) {
    const auto takeUpTo = [&rest](size_t opening, std::string_view closing) -> std::optional<std::string> {
        // The first closing mark ends the part, as there is no escaping: a key cannot contain
        // `"]`.
        const size_t end = rest.find(closing, opening);
        if (end == std::string_view::npos)
            return std::nullopt;
        std::string inside(rest.substr(opening, end - opening));
        rest.remove_prefix(end + closing.size());
        return inside;
    };

    // Tested before the plain bracket, which would also match `["` and take the key for a number.
    if (rest.starts_with("[\"")) {
        const auto key = takeUpTo(2, "\"]");
        return key ? std::optional(Part{Part::Kind::Key, *key}) : std::nullopt;
    }
    if (rest.starts_with('[')) {
        // A negative number is refused before the cast to size_t, which would turn it into a huge
        // index.
        const auto index = Strings::ParseInt(takeUpTo(1, "]").value_or(""));
        if (!index || *index < 0)
            return std::nullopt;
        return Part{Part::Kind::Index, {}, static_cast<size_t>(*index)};
    }
    // Without a delimiter the name is all that remains. A delimiter right at the front leaves an
    // empty name, which is refused, as in `.Ads` or `Ads..Max`.
    const std::string_view name = rest.substr(0, rest.find_first_of(".[]\""));
    rest.remove_prefix(name.size());
    return name.empty() ? std::nullopt : std::optional(Part{Part::Kind::Name, std::string(name)});
}

} // namespace

std::optional<PropertyPath> PropertyPath::Parse(std::string_view text) {
    PropertyPath path;
    for (std::string_view rest = Strings::Trim(text); !rest.empty(); rest = Strings::Trim(rest)) {
        // A dot is required before a name that follows another part, and is optional before a
        // bracket. A dot at the very end leaves nothing for TakePart, so `Ads.` fails.
        if (!path.IsEmpty() && !rest.starts_with('[')) {
            if (!rest.starts_with('.'))
                return std::nullopt;
            rest = Strings::Trim(rest.substr(1));
        }
        const std::optional<Part> part = TakePart(rest);
        if (!part)
            return std::nullopt;
        path.m_parts.push_back(*part);
    }
    return path;
}

std::string PropertyPath::ToString() const {
    std::string text;
    for (const Part& part : m_parts) {
        if (part.Is == Part::Kind::Index)
            text += fmt::format("[{}]", part.Index);
        else if (part.Is == Part::Kind::Key)
            text += fmt::format("[\"{}\"]", part.Text);
        else
            text += (text.empty() ? "" : ".") + part.Text;
    }
    return text;
}

} // namespace Dasko::Sdk::Configuration
