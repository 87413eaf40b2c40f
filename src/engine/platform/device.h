#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Bytes of memory, as the process and the machine have them now.
struct MemoryUse {
    int64_t heapInUse = 0;
    int64_t heapReserved = 0;
    int64_t resident = 0;
    int64_t mapped = 0; ///< Address space, whether or not it is backed yet.
};

/// What the game may know about the machine it runs on, and about itself.
class Device {
public:
    static std::string AppName() { return "Holdfast"; }
    static std::string AppId() { return "com.holdfast.game"; }
    static std::string AppVersion();
    /// True of every build but the release.
    static bool IsDevelopmentBuild();

    /// "en-US", or just "en" when the user has named no country.
    static std::string Locale();
    /// "en".
    static std::string LanguageCode();
    /// The language's English name, such as "French"; "Unknown" for one that is not listed.
    static std::string Language();
    static std::string Model();
    static std::string OperatingSystem();

    /// Identifiers are random, made at first use and kept in the preferences: none is derived from the hardware.
    static std::string UniqueId();
    static std::string AdvertisingId();
    static std::string VendorId();
    /// A fresh random UUID, which does not disturb the game's seeded generator.
    static std::string NewUuid();

    static MemoryUse Memory();

    /// Opens a web or mail address in the user's own program; any other kind is refused with a warning. Without a
    /// window it is only noted.
    static bool OpenAddress(std::string_view address);
    static std::string LastOpenedAddress();
};
