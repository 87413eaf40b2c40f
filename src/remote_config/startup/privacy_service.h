#pragma once

#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace Dasko::Sdk {

enum class ConsentKind { TermsAndConditions, Tracking, AboveRequiredAge, AdsTailoring };
enum class ConsentStatus { NotDetermined, Denied, Restricted, Granted };

/// Asks for, and remembers, some kinds of consent. Implementations are found in the type registry.
class IConsentProvider {
public:
    virtual ~IConsentProvider() = default;

    virtual std::vector<ConsentKind> SupportedConsents() const = 0;
    virtual Task<> Initialize() = 0;
    /// False where the player's region does not ask for this consent.
    virtual bool IsApplicable(ConsentKind kind) const = 0;
    virtual Task<> Ask(ConsentKind kind) = 0;
    virtual ConsentStatus Status(ConsentKind kind) const = 0;
    virtual bool HasManagementScreen() const = 0;
    virtual Task<> OpenManagementScreen() = 0;
};

/// The player's consents. Each kind belongs to the first provider that supports it.
class PrivacyService {
public:
    static inline Event<ConsentKind, ConsentStatus> ConsentStatusChanged;
    static inline Event<> PrivacyFlowCompleted;

    static Task<> Initialize();
    static bool IsInitialized();
    /// Asks for each consent that applies and is still undecided.
    static Task<> RequestAllConsents();

    /// NotDetermined without a provider; Granted where the kind does not apply.
    static ConsentStatus GetConsentStatus(ConsentKind consentKind);
    static bool RequiresConsentManagement(ConsentKind consentKind);
    static Task<> OpenConsentManagement();
};

namespace DataPrivacy {

/// What the game's privacy button needs.
class Manager {
public:
    static bool IsGdprProtectedRegion();
    static Task<> ShowDataPrivacySettings();
};

} // namespace DataPrivacy
} // namespace Dasko::Sdk
