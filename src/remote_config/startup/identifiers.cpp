/*
 * Keeps the identifiers of one run in an engine system and stores two of them in the preferences:
 * the install identifier and the SDK's own player identifier. The advertising and vendor
 * identifiers stay in memory and are replaced at each consent update. GetUserId chooses anew at
 * each call, so its answer can change within a run, for instance when consent is withdrawn.
 */
#include "remote_config/startup/identifiers.h"

#include <stdexcept>

#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/foundation/guid.h"

namespace Dasko::Sdk {
namespace {

constexpr std::string_view kInstallIdKey = "da_install_id";
constexpr std::string_view kDaskoIdKey = "dt_dasko_id";

/// The identifiers of this run.
struct KnownIdentifiers final : EngineSystem {
    std::string installId = Preferences::GetString(kInstallIdKey);
    // Must stay below installId, because members are initialized in order of declaration. A stored
    // text of nothing but whitespace counts as fresh too, and the flag stays true after the
    // constructor has made a new identifier.
    bool isFreshInstall = Strings::Trim(installId).empty();
    std::string daskoGamesId = Identifiers::kEmptyId;
    bool useOwnIdEverywhere = false;
    Platform platform = SdkInfo::kPlatform;
    std::string advertisingId; ///< Empty without tracking consent, as is the next.
    std::string vendorId;

    KnownIdentifiers() {
        if (!isFreshInstall)
            return;
        installId = Guid::New().ToString();
        Preferences::SetString(kInstallIdKey, installId);
        // Saved at once, so that the next run finds the identifier and does not count as fresh.
        Preferences::Save();
    }
};

KnownIdentifiers& Current() {
    return Engine::System<KnownIdentifiers>();
}

std::string OnPlatform(Platform platform, const std::string& id) {
    return Current().platform == platform && !id.empty() ? id : Identifiers::kEmptyId;
}

} // namespace

void Identifiers::Initialize() {
    // An identifier set before this call wins, even over a stored one.
    if (Current().daskoGamesId != kEmptyId)
        return;
    const std::string stored = Preferences::GetString(kDaskoIdKey);
    // This also clears useOwnIdEverywhere, so UseDaskoGamesIdOnEveryPlatform has to come after
    // Initialize to have a lasting effect.
    SetDaskoGamesId(stored.empty() ? Guid::New().ToString() : stored);
}

void Identifiers::UpdateDeviceIdentifiers(bool trackingGranted, Platform platform) {
    Current().platform = platform;
    Current().advertisingId = trackingGranted ? Device::AdvertisingId() : "";
    Current().vendorId = trackingGranted ? Device::VendorId() : "";
}

std::string Identifiers::GetUserId() {
    // At most two of the four can be set, since each belongs to one platform. On iOS with only a
    // vendor identifier, the first three are kEmptyId and Idfv is returned.
    if (!Current().useOwnIdEverywhere)
        for (const std::string& id : {Gaid(), Asid(), Idfa(), Idfv()})
            if (id != kEmptyId)
                return id;
    return Current().daskoGamesId;
}

void Identifiers::UseDaskoGamesIdOnEveryPlatform() {
    Current().useOwnIdEverywhere = true;
}

const std::string& Identifiers::DeviceId() {
    // Read once and kept for the life of the process, unlike the identifiers in the engine system.
    static const std::string kDeviceId = Device::UniqueId();
    return kDeviceId;
}

const std::string& Identifiers::InstallId() {
    return Current().installId;
}

bool Identifiers::IsFreshInstall() {
    return Current().isFreshInstall;
}

const std::string& Identifiers::DaskoGamesId() {
    return Current().daskoGamesId;
}

void Identifiers::SetDaskoGamesId(const std::string& customId) {
    if (customId.empty())
        throw std::invalid_argument("customId");
    Current().daskoGamesId = customId;
    Current().useOwnIdEverywhere = false;
    Preferences::SetString(kDaskoIdKey, customId);
    Preferences::Save();
}

std::string Identifiers::Gaid() {
    return OnPlatform(Platform::Android, Current().advertisingId);
}

std::string Identifiers::Asid() {
    return OnPlatform(Platform::Android, Current().vendorId);
}

std::string Identifiers::Idfa() {
    return OnPlatform(Platform::Ios, Current().advertisingId);
}

std::string Identifiers::Idfv() {
    return OnPlatform(Platform::Ios, Current().vendorId);
}

} // namespace Dasko::Sdk
