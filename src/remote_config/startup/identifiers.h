#pragma once

#include <string>

#include "remote_config/sdk_configuration/foundation/sdk_info.h"

namespace Dasko::Sdk {

/// The names under which servers know this device, this installation and this player. Main thread only.
class Identifiers {
public:
    static constexpr const char* kEmptyId = "00000000-0000-0000-0000-000000000000";

    /// Gives the player an identifier of the SDK's own, unless one has been set already.
    static void Initialize();
    /// Notes the tracking consent and, when it is granted, reads the advertising identifiers.
    static void UpdateDeviceIdentifiers(bool trackingGranted, Platform platform = SdkInfo::kPlatform);

    /// The platform's advertising identifier, or else its fallback, or else DaskoGamesId.
    static std::string GetUserId();
    static void UseDaskoGamesIdOnEveryPlatform();

    static const std::string& DeviceId();
    static const std::string& InstallId();
    /// Whether this run made the InstallId.
    static bool IsFreshInstall();

    static const std::string& DaskoGamesId();
    /// Stores it, and undoes UseDaskoGamesIdOnEveryPlatform.
    static void SetDaskoGamesId(const std::string& customId);

    /// Each is kEmptyId without tracking consent, and on any platform but its own.
    static std::string Gaid();
    static std::string Asid();
    static std::string Idfa();
    static std::string Idfv();
};

} // namespace Dasko::Sdk
