#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/math/color.h"

namespace Dasko::Sdk {

/// What every provider says of an ad. Either text is empty when it is not known.
struct IAdInfo {
    std::string AdUnitId;
    std::string PlacementName;
};

struct IAdReward {
    std::string Name;
    int Amount = 0;
    std::string AdPlacementName;

    bool operator==(const IAdReward&) const = default;
};

enum class AdUnavailableReason {
    Unknown,
    ModuleNotInitialized,
    RejectedByAdPolicy,
    AdNotLoaded,
    RejectedByAdProvider,
    AdLoading
};

enum class BannerPosition { Top, Bottom };

namespace Configuration {
class ConfigFields;
}

/// Where a banner sits, and what fills the strip behind it.
struct IReadOnlyBannerStyle {
    BannerPosition Position = BannerPosition::Bottom;
    Color BackgroundColor = Color::Clear();

    void Describe(Configuration::ConfigFields& fields);
};

/// A style that tells of its changes.
class BannerStyle {
public:
    /// Gives the name of the property.
    Event<std::string_view> PropertyChanged;

    explicit BannerStyle(const IReadOnlyBannerStyle& style) : m_style(style) {}

    const IReadOnlyBannerStyle& Value() const { return m_style; }
    BannerPosition Position() const { return m_style.Position; }
    void SetPosition(BannerPosition position);
    Color BackgroundColor() const { return m_style.BackgroundColor; }
    void SetBackgroundColor(Color color);

private:
    IReadOnlyBannerStyle m_style;
};

} // namespace Dasko::Sdk
