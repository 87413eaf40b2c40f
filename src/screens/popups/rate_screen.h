#pragma once

#include "services/rating/rating_handlers.h"
#include "ui_framework/views/ui_behaviour.h"

/// Asks for the platform's review dialog, and falls back on "RateScreen" where there is none.
class RatingCallback : public Component {
public:
    void RateGame();

private:
    void Describe(Fields& fields) override;
    void OnPrepared(InitializeRatingResult result);
    void OnResponse(NativeRateGameResult rate);
};

/// Leads to the store page. While the game has none, it says that it is a stand-in.
class RateScreen : public UIBehaviour {
public:
    void OnRateConfirm();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    Ref<Object> m_standInNotice;
};
