/*
 * Lists a banner style's fields for the configuration, and raises PropertyChanged when a setter
 * really alters a value.
 */
#include "services/sdk_ads/ad_types.h"

#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk {

void IReadOnlyBannerStyle::Describe(Configuration::ConfigFields& fields) {
    fields.Add("Position", Position);
    fields.Add("BackgroundColor", BackgroundColor);
}

void BannerStyle::SetPosition(BannerPosition position) {
    // The new value is stored before the event, so listeners already read it.
    if (std::exchange(m_style.Position, position) != position)
        PropertyChanged("Position");
}

void BannerStyle::SetBackgroundColor(Color color) {
    if (std::exchange(m_style.BackgroundColor, color).ToVec4() != color.ToVec4())
        PropertyChanged("BackgroundColor");
}

} // namespace Dasko::Sdk
