#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Dasko::Sdk::Configuration {

/// The way to a value inside a document, written `Ads.Limits`, `Ads[2]` or `Filters["a.b"]`. The empty path is the
/// whole document.
class PropertyPath {
public:
    struct Part {
        enum class Kind { Name, Key, Index };

        Kind Is = Kind::Name;
        std::string Text; ///< The name or key.
        size_t Index = 0;

        bool operator==(const Part&) const = default;
    };

    /// None when the text is not a path.
    static std::optional<PropertyPath> Parse(std::string_view text);

    const std::vector<Part>& Parts() const { return m_parts; }
    bool IsEmpty() const { return m_parts.empty(); }
    std::string ToString() const;

private:
    std::vector<Part> m_parts;
};

} // namespace Dasko::Sdk::Configuration
