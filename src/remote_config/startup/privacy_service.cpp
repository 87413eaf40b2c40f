/*
 * Creates the consent providers found by reflection and sends each question about a consent to the
 * first provider that supports its kind. The answers stay with the providers; the shared state
 * holds only their list, the status last announced for each kind and the initialized flag. After
 * each step that may change an answer, the current statuses are compared with the announced ones
 * and an event is raised for each difference. Before Initialize there are no providers, so each
 * kind is NotDetermined.
 */
#include "remote_config/startup/privacy_service.h"

#include <algorithm>
#include <map>

#include "engine/base/enum_names.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk {
namespace {

struct Consents final : EngineSystem {
    std::vector<std::shared_ptr<IConsentProvider>> providers;
    // A kind without an entry starts as NotDetermined, the enum's zero value, so the first
    // comparison announces only kinds with another status.
    std::map<ConsentKind, ConsentStatus> announced;
    bool initialized = false;
};

Consents& State() {
    return Engine::System<Consents>();
}

IConsentProvider* ProviderOf(ConsentKind kind) {
    for (const auto& provider : State().providers)
        if (std::ranges::count(provider->SupportedConsents(), kind) > 0)
            return provider.get();
    return nullptr;
}

void AnnounceChanges() {
    for (const ConsentKind kind : EnumValues<ConsentKind>()) {
        const ConsentStatus status = PrivacyService::GetConsentStatus(kind);
        // The new status is stored before the event is raised, so a listener that sets off another
        // comparison does not get the same change twice.
        if (std::exchange(State().announced[kind], status) != status)
            PrivacyService::ConsentStatusChanged(kind, status);
    }
}

} // namespace

Task<> PrivacyService::Initialize() {
    if (State().initialized)
        co_return;
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IConsentProvider>()) {
        auto provider = ReflectionUtility::CreateInstance<IConsentProvider>(type);
        co_await provider->Initialize();
        // Added only after its own Initialize has finished, so that no question reaches a provider
        // that is not ready.
        State().providers.push_back(std::move(provider));
    }
    // Set before the announcement, so that listeners already find the service initialized.
    State().initialized = true;
    AnnounceChanges();
}

bool PrivacyService::IsInitialized() {
    return State().initialized;
}

Task<> PrivacyService::RequestAllConsents() {
    for (const ConsentKind kind : EnumValues<ConsentKind>()) {
        // A kind that does not apply counts as Granted, so it is not asked for.
        if (IConsentProvider* provider = ProviderOf(kind);
            provider && GetConsentStatus(kind) == ConsentStatus::NotDetermined) {
            co_await provider->Ask(kind);
            // Announced after each answer, so that listeners need not wait for the remaining
            // questions.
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
    // Only the first provider with a management screen is opened; without one, nothing happens.
    const auto provider = std::ranges::find_if(State().providers, &IConsentProvider::HasManagementScreen);
    if (provider == State().providers.end())
        co_return;
    co_await (*provider)->OpenManagementScreen();
    AnnounceChanges();
}

bool DataPrivacy::Manager::IsGdprProtectedRegion() {
    // Tells the region by whether consent to tailored ads applies there, and is false until the
    // providers are initialized.
    return PrivacyService::IsInitialized() && PrivacyService::RequiresConsentManagement(ConsentKind::AdsTailoring);
}

Task<> DataPrivacy::Manager::ShowDataPrivacySettings() {
    if (PrivacyService::IsInitialized())
        co_await PrivacyService::OpenConsentManagement();
}

} // namespace Dasko::Sdk
