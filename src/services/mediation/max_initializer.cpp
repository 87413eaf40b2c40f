/*
 * Starts the mediation SDK through one shared task and keeps it informed of the user's consent.
 * The start waits for the analytics, passes on the consent, gives the SDK its ad units and user
 * id, and ends when the SDK reports that it is ready. The consent subscription made on the way
 * stays in place after that.
 */
#include "services/mediation/max_initializer.h"

#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/startup/privacy_service.h"
#include "services/mediation/analytics/external_analytics.h"
#include "services/mediation/platform/mediation_sdk.h"
#include "services/sdk_ads/ad_waterfall.h"

namespace Dasko::Sdk::MediationMax {
namespace {

void PassConsentOn(ConsentKind kind, ConsentStatus status) {
    // A status not determined yet counts as consent; any status but these two is passed on as a
    // refusal. Other kinds of consent are ignored.
    if (kind == ConsentKind::AdsTailoring)
        IMediationSdk::Instance().SetHasUserConsent(status == ConsentStatus::Granted ||
                                                    status == ConsentStatus::NotDetermined);
}

} // namespace

MaxInitializer::MaxInitializer(std::shared_ptr<IExternalAnalytics> externalAnalytics,
                               std::shared_ptr<Configuration::IConfigService> configService)
    : m_externalAnalytics(std::move(externalAnalytics)), m_configService(std::move(configService)) {}

Task<> MaxInitializer::Initialize() {
    if (!m_start.IsValid())
        m_start = Start();
    return m_start;
}

Task<> MaxInitializer::Start() {
    // The user id is read from the analytics below, so they must be ready first.
    co_await m_externalAnalytics->Initialize();
    BindUserConsent();

    IMediationSdk& sdk = IMediationSdk::Instance();
    const std::vector<std::string> adUnitIds = AdUnitIds();
    sdk.SetExtraParameter("disable_b2b_ad_unit_ids", Strings::Join(adUnitIds, ","));
    sdk.SetUserId(m_externalAnalytics->UserId());

    // The listener is in place before Initialize is called, so a report made during that call is
    // not missed.
    const TaskSource<> started;
    Referable listener; // The subscription ends with this call, however that ends.
    sdk.SdkInitialized.Add(&listener, [started] { started.SetResult(); });
    sdk.Initialize(adUnitIds);
    co_await started.GetTask();
}

void MaxInitializer::BindUserConsent() {
    PrivacyService::ConsentStatusChanged.Add(
        this, [](ConsentKind kind, ConsentStatus status) { PassConsentOn(kind, status); });
    // Passes on the status that holds now, without waiting for a change.
    PassConsentOn(ConsentKind::AdsTailoring, PrivacyService::GetConsentStatus(ConsentKind::AdsTailoring));
}

std::vector<std::string> MaxInitializer::AdUnitIds() const {
    if (!m_configService)
        throw Configuration::ConfigNotInitializedException();
    const Ads::WaterfallConfigHandle waterfalls[] = {m_configService->GetHandle<Ads::InterstitialWaterfallConfig>(),
                                                     m_configService->GetHandle<Ads::RewardedWaterfallConfig>(),
                                                     m_configService->GetHandle<Ads::BannerWaterfallConfig>()};
    // An id that stands in two waterfalls is listed twice.
    std::vector<std::string> ids;
    for (const Ads::WaterfallConfigHandle& waterfall : waterfalls)
        std::ranges::transform(waterfall.Config()->Ads, std::back_inserter(ids), &Ads::AdPlacementConfig::AdUnitId);
    return ids;
}

} // namespace Dasko::Sdk::MediationMax
