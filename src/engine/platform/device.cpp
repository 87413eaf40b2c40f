/*
 * Answers questions about the machine and the running program from SDL, the kernel and the
 * allocator, and hands web and mail addresses to the desktop. The locale is worked out once, and
 * the language code and English name are cut and looked up from it. The stored identifiers share
 * one path, which reads the preferences and falls back on a fresh random UUID.
 */
#include "engine/platform/device.h"

#include "engine/base/log.h"
#include "engine/platform/preferences.h"

#include <SDL.h>
#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <fstream>
#include <malloc.h>
#include <mutex>
#include <random>
#include <sys/utsname.h>
#include <unistd.h>

namespace {

constexpr std::pair<std::string_view, std::string_view> kLanguageNames[] = {
    {"ar", "Arabic"},    {"cs", "Czech"},      {"da", "Danish"},     {"de", "German"},  {"el", "Greek"},
    {"en", "English"},   {"es", "Spanish"},    {"fi", "Finnish"},    {"fr", "French"},  {"he", "Hebrew"},
    {"hi", "Hindi"},     {"hu", "Hungarian"},  {"id", "Indonesian"}, {"it", "Italian"}, {"ja", "Japanese"},
    {"ko", "Korean"},    {"nb", "Norwegian"},  {"nl", "Dutch"},      {"pl", "Polish"},  {"pt", "Portuguese"},
    {"ro", "Romanian"},  {"ru", "Russian"},    {"sv", "Swedish"},    {"th", "Thai"},    {"tr", "Turkish"},
    {"uk", "Ukrainian"}, {"vi", "Vietnamese"}, {"zh", "Chinese"}};

std::string s_lastOpenedAddress;

// The lock spans both the look-up and the store, so two threads that ask for a new identifier at
// once get the same one. An empty stored value counts as missing and is replaced.
std::string StoredId(std::string_view key) {
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    std::string id = Preferences::GetString(key);
    if (id.empty()) {
        id = Device::NewUuid();
        Preferences::SetString(key, id);
    }
    return id;
}

utsname SystemName() {
    utsname name{};
    uname(&name);
    return name;
}

// Only the first entry of SDL's list is considered. A language that is not two letters long gives
// "en", since LanguageCode cuts off exactly two characters: "pt" with "BR" becomes "pt-BR", while
// "fil" becomes "en".
std::string PreferredLocale() {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    std::string locale = "en";
    if (preferred && preferred->language && SDL_strlen(preferred->language) == 2)
        locale =
            preferred->country ? fmt::format("{}-{}", preferred->language, preferred->country) : preferred->language;
    SDL_free(preferred);
    return locale;
}

} // namespace

std::string Device::AppVersion() {
    return HOLDFAST_VERSION;
}

std::string Device::Locale() {
    // Asked for once, so a change of the system's locale shows only after a restart.
    static const std::string locale = PreferredLocale();
    return locale;
}

std::string Device::LanguageCode() {
    return Locale().substr(0, 2);
}

std::string Device::Language() {
    const std::string code = LanguageCode();
    for (const auto& [listed, name] : kLanguageNames)
        if (listed == code)
            return std::string(name);
    return "Unknown";
}

bool Device::IsDevelopmentBuild() {
#ifdef NDEBUG
    return false;
#else
    return true;
#endif
}

std::string Device::Model() {
    return fmt::format("{} computer", SystemName().machine);
}

std::string Device::OperatingSystem() {
    const utsname name = SystemName();
    return fmt::format("{} {}", name.sysname, name.release);
}

std::string Device::UniqueId() {
    return StoredId("device.unique_id");
}

std::string Device::AdvertisingId() {
    return StoredId("device.advertising_id");
}

std::string Device::VendorId() {
    return StoredId("device.vendor_id");
}

std::string Device::NewUuid() {
    std::random_device source;
    // Eight groups of 16 bits make up the 128 bits. The masks below then fix the version and
    // variant: 0xABCD in group 3 becomes 0x4BCD, and 0xFFFF in group 4 becomes 0xBFFF.
    std::array<unsigned, 8> groups{};
    std::ranges::generate(groups, [&] { return source() & 0xFFFF; });
    // Version 4, variant 1.
    return fmt::format("{:04x}{:04x}-{:04x}-{:04x}-{:04x}-{:04x}{:04x}{:04x}", groups[0], groups[1], groups[2],
                       (groups[3] & 0x0FFF) | 0x4000, (groups[4] & 0x3FFF) | 0x8000, groups[5], groups[6], groups[7]);
}

MemoryUse Device::Memory() {
    const struct mallinfo2 heap = mallinfo2();
    const int64_t pageSize = sysconf(_SC_PAGESIZE);
    int64_t mappedPages = 0;
    int64_t residentPages = 0;
    // The first two fields are the total and resident sizes in pages, hence the multiplication
    // below: 1000 pages of 4096 bytes are 4096000 bytes. If the file cannot be read, both stay 0.
    std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
    return {.heapInUse = int64_t(heap.uordblks + heap.hblkhd),
            .heapReserved = int64_t(heap.arena + heap.hblkhd),
            .resident = residentPages * pageSize,
            .mapped = mappedPages * pageSize};
}

bool Device::OpenAddress(std::string_view address) {
    // Addresses can come from a server, and the desktop would just as gladly open a local file or run a program.
    if (!address.starts_with("https://") && !address.starts_with("http://") && !address.starts_with("mailto:")) {
        Log::Warning("Not opening \"{}\": it is not a web or mail address", address);
        return false;
    }
    // Noted before the attempt, so it is remembered even if SDL then fails to open it. The copy
    // also supplies the terminating null that SDL needs and a string view does not promise.
    // Without video the result is true, though nothing opens.
    s_lastOpenedAddress = address;
    return !SDL_WasInit(SDL_INIT_VIDEO) || SDL_OpenURL(s_lastOpenedAddress.c_str()) == 0;
}

std::string Device::LastOpenedAddress() {
    return s_lastOpenedAddress;
}
