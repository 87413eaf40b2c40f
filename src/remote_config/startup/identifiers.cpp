#include "remote_config/startup/identifiers.h"

#include <stdexcept>

#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/foundation/guid.h"

namespace Dasko::Sdk {
namespace {

constexpr std::string_view kInstallIdKey = "da_install_id";
constexpr std::string_view kDaskoIdKey = "dt_dasko_id";

struct Installation {
    std::string id = Preferences::GetString(kInstallIdKey);
    bool isFresh = Strings::Trim(id).empty();

    Installation() {
        if (!isFresh)
            return;
        id = Guid::New().ToString();
        Preferences::SetString(kInstallIdKey, id);
        Preferences::Save();
    }
};

const Installation& ThisInstallation() {
    static const Installation kInstallation;
    return kInstallation;
}

std::string s_daskoGamesId = Identifiers::kEmptyId;
bool s_useOwnIdEverywhere = false;
Platform s_platform = SdkInfo::kPlatform;
std::string s_advertisingId; ///< Empty without tracking consent, as is the next.
std::string s_vendorId;

std::string OnPlatform(Platform platform, const std::string& id) {
    return s_platform == platform && !id.empty() ? id : Identifiers::kEmptyId;
}

} // namespace

void Identifiers::Initialize() {
    ThisInstallation();
    if (s_daskoGamesId != kEmptyId)
        return;
    const std::string stored = Preferences::GetString(kDaskoIdKey);
    SetDaskoGamesId(stored.empty() ? Guid::New().ToString() : stored);
}

void Identifiers::UpdateDeviceIdentifiers(bool trackingGranted, Platform platform) {
    s_platform = platform;
    s_advertisingId = trackingGranted ? Device::AdvertisingId() : "";
    s_vendorId = trackingGranted ? Device::VendorId() : "";
}

std::string Identifiers::GetUserId() {
    if (!s_useOwnIdEverywhere)
        for (const std::string& id : {Gaid(), Asid(), Idfa(), Idfv()})
            if (id != kEmptyId)
                return id;
    return s_daskoGamesId;
}

void Identifiers::UseDaskoGamesIdOnEveryPlatform() {
    s_useOwnIdEverywhere = true;
}

const std::string& Identifiers::DeviceId() {
    static const std::string kDeviceId = Device::UniqueId();
    return kDeviceId;
}

const std::string& Identifiers::InstallId() {
    return ThisInstallation().id;
}

bool Identifiers::IsFreshInstall() {
    return ThisInstallation().isFresh;
}

const std::string& Identifiers::DaskoGamesId() {
    return s_daskoGamesId;
}

void Identifiers::SetDaskoGamesId(const std::string& customId) {
    if (customId.empty())
        throw std::invalid_argument("customId");
    s_daskoGamesId = customId;
    s_useOwnIdEverywhere = false;
    Preferences::SetString(kDaskoIdKey, customId);
    Preferences::Save();
}

std::string Identifiers::Gaid() {
    return OnPlatform(Platform::Android, s_advertisingId);
}

std::string Identifiers::Asid() {
    return OnPlatform(Platform::Android, s_vendorId);
}

std::string Identifiers::Idfa() {
    return OnPlatform(Platform::Ios, s_advertisingId);
}

std::string Identifiers::Idfv() {
    return OnPlatform(Platform::Ios, s_vendorId);
}

} // namespace Dasko::Sdk
