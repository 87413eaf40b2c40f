/*
 * Renders ad revenue as one line, with at most six significant digits: 0.01234567 shows as
 * 0.0123457.
 */
#include "services/analytics/analytics_types.h"

#include <fmt/format.h>

namespace Dasko::Sdk {

std::string AdRevenueData::ToString() const {
    return fmt::format("AdRevenueData: {} - {:g} {}", AdPlatform, Revenue, Currency);
}

} // namespace Dasko::Sdk
