#include "remote_config/startup/privacy_service.h"

#include <algorithm>
#include <map>

#include "engine/base/enum_names.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk {
namespace {

std::vector<std::shared_ptr<IConsentProvider>> s_providers;
std::map<ConsentKind, ConsentStatus> s_announced;
bool s_initialized = false;

IConsentProvider* ProviderOf(ConsentKind kind) {
    for (const auto& provider : s_providers)
        if (std::ranges::count(provider->SupportedConsents(), kind) > 0)
            return provider.get();
    return nullptr;
}

void AnnounceChanges() {
    for (const ConsentKind kind : EnumValues<ConsentKind>()) {
        const ConsentStatus status = PrivacyService::GetConsentStatus(kind);
        if (std::exchange(s_announced[kind], status) != status)
            PrivacyService::ConsentStatusChanged(kind, status);
    }
}

} // namespace

Task<> PrivacyService::Initialize() {
    if (s_initialized)
        co_return;
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IConsentProvider>()) {
        auto provider = ReflectionUtility::CreateInstance<IConsentProvider>(type);
        co_await provider->Initialize();
        s_providers.push_back(std::move(provider));
    }
    s_initialized = true;
    AnnounceChanges();
}

bool PrivacyService::IsInitialized() {
    return s_initialized;
}

Task<> PrivacyService::RequestAllConsents() {
    for (const ConsentKind kind : EnumValues<ConsentKind>()) {
        if (IConsentProvider* provider = ProviderOf(kind);
            provider && GetConsentStatus(kind) == ConsentStatus::NotDetermined) {
            co_await provider->Ask(kind);
            AnnounceChanges();
        }
    }
}

ConsentStatus PrivacyService::GetConsentStatus(ConsentKind consentKind) {
    const IConsentProvider* provider = ProviderOf(consentKind);
    if (!provider)
        return ConsentStatus::NotDetermined;
    return provider->IsApplicable(consentKind) ? provider->Status(consentKind) : ConsentStatus::Granted;
}

bool PrivacyService::RequiresConsentManagement(ConsentKind consentKind) {
    const IConsentProvider* provider = ProviderOf(consentKind);
    return provider && provider->IsApplicable(consentKind);
}

Task<> PrivacyService::OpenConsentManagement() {
    const auto provider = std::ranges::find_if(s_providers, &IConsentProvider::HasManagementScreen);
    if (provider == s_providers.end())
        co_return;
    co_await (*provider)->OpenManagementScreen();
    AnnounceChanges();
}

bool DataPrivacy::Manager::IsGdprProtectedRegion() {
    return PrivacyService::IsInitialized() && PrivacyService::RequiresConsentManagement(ConsentKind::AdsTailoring);
}

Task<> DataPrivacy::Manager::ShowDataPrivacySettings() {
    if (PrivacyService::IsInitialized())
        co_await PrivacyService::OpenConsentManagement();
}

} // namespace Dasko::Sdk
