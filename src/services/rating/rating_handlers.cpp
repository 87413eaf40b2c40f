/*
 * Asks for a rating through the store's review service, or opens the game's store page. The
 * Android handler runs two routines on its host: `Prepare` fetches a token, and `Rate` waits for
 * that or starts it itself, then spends the token on launching the dialog. They share
 * `m_requestFlowOperation`, set while a request is pending or once it has failed, and
 * `m_playReviewInfo`, set while an unused token is at hand. `Init` has to come first, since it
 * makes the service that both call.
 */
#include "services/rating/rating_handlers.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"

namespace {

template <class Result>
void Answer(const std::function<void(Result)>& callback, Result result) {
    if (callback)
        callback(result);
}

void OpenStorePage() {
    // The host is a bare name, as scheme and path are added below. Without one the call does
    // nothing.
    if (const std::string& host = QuillLibCoreShortcuts::Get<RatingSettings>()->StoreHost; !host.empty())
        Device::OpenAddress("https://" + host + "/store/apps/details?id=" + Device::AppId());
}

} // namespace

inline namespace QuillLib {

REGISTER_SETTINGS(RatingSettings, "rating");

void RatingSettings::Describe(Fields& fields) {
    fields.Optional("AppStoreId", AppStoreId);
    fields.Optional("StoreHost", StoreHost);
}

void GenericRatingHandler::InitializeRating(std::function<void(InitializeRatingResult)> callback) {
    Answer(callback, InitializeRatingResult::SUCCESS);
}

void GenericRatingHandler::NativeRateGame(std::function<void(NativeRateGameResult)> callback) {
    Answer(callback, NativeRateGameResult::NATIVE_UNSUPPORTED);
}

void GenericRatingHandler::OpenStorePageForRating() {
    OpenStorePage();
}

void AndroidRatingHandler::InitializeRating(std::function<void(InitializeRatingResult)> callback) {
    // Also holds after a failed request, which `Prepare` leaves in place, so a later call gets
    // `ALREADY_LOADING` and sends nothing.
    if (m_requestFlowOperation) {
        Log::Warning("Already requesting review flow!");
        return Answer(callback, InitializeRatingResult::ALREADY_LOADING);
    }
    m_host.StartRoutine(Prepare(std::move(callback)));
}

void AndroidRatingHandler::NativeRateGame(std::function<void(NativeRateGameResult)> callback) {
    m_host.StartRoutine(Rate(std::move(callback)));
}

void AndroidRatingHandler::OpenStorePageForRating() {
    OpenStorePage();
}

Routine AndroidRatingHandler::Prepare(std::function<void(InitializeRatingResult)> callback) {
    m_playReviewInfo.reset();
    m_requestFlowOperation = m_reviewManager->RequestReviewFlow();
    while (!m_requestFlowOperation->IsDone)
        co_await NextFrame();
    // The failed operation is kept on purpose: by it `Rate` tells a failed preparation from one
    // not begun, and does not ask again.
    if (const std::optional<std::string>& error = m_requestFlowOperation->Error) {
        Log::Warning("Failed to initialize request review flow with error {0}", *error);
        co_return Answer(callback, InitializeRatingResult::FAILED);
    }
    // No suspension comes between clearing the operation and storing its token, so a waiting
    // `Rate` cannot wake to find neither.
    m_playReviewInfo = std::exchange(m_requestFlowOperation, nullptr)->Token;
    Answer(callback, InitializeRatingResult::SUCCESS);
}

Routine AndroidRatingHandler::Rate(std::function<void(NativeRateGameResult)> callback) {
    // Neither is set before the first preparation and after a token has been spent. The null
    // callback leaves it to this routine to report a failure.
    if (!m_playReviewInfo && !m_requestFlowOperation)
        co_await Prepare(nullptr);
    // A request that succeeds is let go once its token has been taken.
    while (m_requestFlowOperation && !(m_requestFlowOperation->IsDone && m_requestFlowOperation->Error))
        co_await NextFrame();
    // Only a failed preparation ends the wait without a token.
    if (!m_playReviewInfo)
        co_return Answer(callback, NativeRateGameResult::NATIVE_UNSUPPORTED);

    const std::shared_ptr<const ReviewOperation> launch = m_reviewManager->LaunchReviewFlow(*m_playReviewInfo);
    while (!launch->IsDone)
        co_await NextFrame();
    // A token serves for one launch, whether or not that succeeds; the next call prepares another.
    m_playReviewInfo.reset();
    if (const auto& error = launch->Error)
        Log::Warning("Failed to initialize launch review flow with error {0}", *error);
    // `NATIVE_HANDLED` says that the flow ended without error. Whether the player left a rating is
    // not reported.
    Answer(callback, launch->Error ? NativeRateGameResult::NATIVE_UNSUPPORTED : NativeRateGameResult::NATIVE_HANDLED);
}

} // namespace QuillLib
