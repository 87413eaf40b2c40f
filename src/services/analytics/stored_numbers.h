#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace Dasko::Sdk {

/// Whole seconds since 1970, UTC.
std::int64_t UnixNow();

/// A time or a length of time that a preference holds as text; none when it is absent or damaged.
std::optional<std::int64_t> StoredSeconds(std::string_view key);

/// One more, where a damaged count may already be the largest.
constexpr int Incremented(int count) {
    return count == std::numeric_limits<int>::max() ? count : count + 1;
}

/// Adds 1 to a preference, and gives the new count.
int IncrementStored(std::string_view key);

/// True the first time that it is asked about a key in this installation.
bool MarkFirstTime(std::string_view key);

/// An amount as a 128-bit decimal holds it: at most 15 significant digits, and never an exponent.
std::string DecimalText(double amount);

} // namespace Dasko::Sdk
