/*
 * Takes a request for a rating through two callbacks: the service is prepared, then the native
 * dialog is tried. Where that is unsupported, the game's own screen opens, and its confirm button
 * leads to the store page.
 */
#include "screens/popups/rate_screen.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "screens/popups/full_screen_popup.h"
#include "services/rating/rating_manager.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(RatingCallback);
REGISTER_COMPONENT(RateScreen);

void RatingCallback::Describe(Fields& fields) {
    fields.Operation("RateGame", this, &RatingCallback::RateGame);
}

void RatingCallback::RateGame() {
    Shortcuts::Get<RatingManager>()->InitRateRequest(
        Delegate<InitializeRatingResult>(this, &RatingCallback::OnPrepared));
}

void RatingCallback::OnPrepared(InitializeRatingResult result) {
    // If preparing fails, the request ends here without the fallback screen.
    if (result == InitializeRatingResult::SUCCESS) {
        Shortcuts::Get<RatingManager>()->TryNativeRateGame(
            Delegate<NativeRateGameResult>(this, &RatingCallback::OnResponse));
    }
}

void RatingCallback::OnResponse(NativeRateGameResult rate) {
    Log::Info("Rate Response {}", EnumName(rate));
    switch (rate) {
    case NativeRateGameResult::NOT_NECESSARY:
    case NativeRateGameResult::NATIVE_HANDLED:
        return;
    case NativeRateGameResult::NATIVE_UNSUPPORTED:
        UIViewManager::ShowView("RateScreen");
        return;
    }
    // A result without a case above is treated as an error instead of being passed over.
    throw std::invalid_argument("rate");
}

void RateScreen::Describe(Fields& fields) {
    fields.Required("m_standInNotice", m_standInNotice);
    fields.Operation("OnRateConfirm", this, &RateScreen::OnRateConfirm);
}

void RateScreen::OnShow() {
    m_standInNotice->SetActive(Shortcuts::Get<RatingSettings>()->StoreHost.empty());
}

void RateScreen::OnRateConfirm() {
    Shortcuts::Get<RatingManager>()->OpenStorePageForRating();
    // Closing through `FullScreenPopup` instead of the view lets the popup chain go on if it was
    // armed.
    GetComponent<FullScreenPopup>()->Hide();
}
