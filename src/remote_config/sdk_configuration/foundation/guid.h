#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>

namespace Dasko::Sdk {

/// A 128-bit identifier, all zero until made with New.
struct Guid {
    std::array<uint8_t, 16> Bytes{};

    /// Drawn from the system's entropy: an identity must differ between installs, and must not use up the numbers of
    /// the game's seeded generator.
    static Guid New();

    /// The standard 36-character form.
    std::string ToString() const;

    auto operator<=>(const Guid&) const = default;
};

} // namespace Dasko::Sdk
