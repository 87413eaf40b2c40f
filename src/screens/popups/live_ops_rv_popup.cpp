#include "screens/popups/live_ops_rv_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"

void LiveOpsRvPopup::Describe(Fields& fields) {
    fields.Required("m_coinFx", m_coinFx);
    fields.Required("m_hcFx", m_hcFx);
    fields.Operation("OnNoThanksClicked", this, &LiveOpsRvPopup::OnNoThanksClicked);
}

void LiveOpsRvPopup::Hide() {
    if (!m_finishedCoins || !m_finishedGems || GetUIView()->IsHiding())
        return;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    GetUIView()->Hide();
}

void LiveOpsRvPopup::OnNoThanksClicked() {
    if (GetUIView()->IsHiding())
        return;
    GetUIView()->Hide();
    Shortcuts::Get<DynamicPopupManager>()->ShowEndOfLevelScreen();
}
