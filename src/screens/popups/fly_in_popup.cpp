#include "screens/popups/fly_in_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"

void FlyInPopup::Describe(Fields& fields) {
    fields.Required("m_coinFx", m_coinFx);
    fields.Required("m_hcFx", m_hcFx);
}

void FlyInPopup::Open() {
    m_finishedCoins = m_finishedGems = m_isOnOffer = true;
    GetUIView()->Show();
}

bool FlyInPopup::IsUndecided() const {
    return m_isOnOffer && GetUIView()->IsVisible() && !GetUIView()->IsHiding();
}

void FlyInPopup::BeginClaim() {
    m_isOnOffer = false;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
}

void FlyInPopup::OnRewardArrived(RewardBase::RewardType type) {
    SetFinished(type, true);
    CloseAfterClaim();
}

void FlyInPopup::SetFinished(RewardBase::RewardType type, bool finished) {
    if (type == RewardBase::RewardType::COIN)
        m_finishedCoins = finished;
    else if (type == RewardBase::RewardType::GEM)
        m_finishedGems = finished;
}
