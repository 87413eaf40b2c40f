/*
 * Gets both consents from one form and keeps them in the preferences. Initialize reads whether the
 * region requires consent, and until it has run IsApplicable and HasManagementScreen say no. Ask
 * and OpenManagementScreen both lead to ShowForm, the second with the stored answers, and Status
 * reads back what ShowForm stored.
 */
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/startup/privacy_config.h"
#include "remote_config/startup/privacy_service.h"
#include "services/consent/consent_form.h"

namespace Dasko::Sdk {
namespace {

// Each kind but Tracking falls to the second key, so a new kind needs a key of its own. Renaming a
// key loses the answers stored under it.
const char* PreferenceKey(ConsentKind kind) {
    return kind == ConsentKind::Tracking ? "consent_tracking" : "consent_ads_tailoring";
}

/// Asks for the consents to tracking and to tailored ads in one form, which is also its management screen. The answers
/// are kept in the preferences.
class FormConsentProvider final : public IConsentProvider {
public:
    std::vector<ConsentKind> SupportedConsents() const override {
        return {ConsentKind::Tracking, ConsentKind::AdsTailoring};
    }

    Task<> Initialize() override {
        // Copied once, so a later change of the configuration has no effect until the next
        // Initialize.
        m_isRequired = Configuration::Config::GetHandle<PrivacyConfig>()->Config()->RegionRequiresConsent;
        co_return;
    }

    bool IsApplicable(ConsentKind) const override { return m_isRequired; }
    // The kind does not matter: asking for one consent settles both.
    Task<> Ask(ConsentKind) override { return ShowForm(std::nullopt); }

    ConsentStatus Status(ConsentKind kind) const override {
        // Whatever else is stored counts as no answer.
        const auto stored = static_cast<ConsentStatus>(Preferences::GetInt(PreferenceKey(kind)));
        return stored == ConsentStatus::Granted || stored == ConsentStatus::Denied ? stored
                                                                                   : ConsentStatus::NotDetermined;
    }

    bool HasManagementScreen() const override { return m_isRequired; }
    Task<> OpenManagementScreen() override {
        // A consent not yet determined shows as off.
        return ShowForm(ConsentAnswers{Status(ConsentKind::Tracking) == ConsentStatus::Granted,
                                       Status(ConsentKind::AdsTailoring) == ConsentStatus::Granted});
    }

private:
    static Task<> ShowForm(std::optional<ConsentAnswers> earlier) {
        // A form that was closed gives nothing, and the stored answers stay as they were.
        if (const std::optional<ConsentAnswers> answers = co_await ConsentForm::Ask(earlier)) {
            Store(ConsentKind::Tracking, answers->Tracking);
            Store(ConsentKind::AdsTailoring, answers->AdsTailoring);
            Preferences::Save();
        }
    }

    static void Store(ConsentKind kind, bool granted) {
        // The enumerator's number is what is stored, so renumbering ConsentStatus would change the
        // meaning of saved answers.
        Preferences::SetInt(PreferenceKey(kind),
                            static_cast<int>(granted ? ConsentStatus::Granted : ConsentStatus::Denied));
    }

    bool m_isRequired = false;
};

const bool kRegistered = ReflectionUtility::Register<FormConsentProvider, IConsentProvider>();

} // namespace
} // namespace Dasko::Sdk
