/*
 * Passes the player's answer on to the notification manager and hides the view. A refusal closes
 * it at once, while a confirmation leaves it open until OnAuthorization is called back, which
 * ignores the result and hides it.
 */
#include "screens/settings/notification_ask_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/notifications/notification_manager.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(NotificationAskPopup);

void NotificationAskPopup::OnConfirm() {
    Shortcuts::Get<NotificationManager>()->RequestAuthorization(
        Delegate<bool>(this, &NotificationAskPopup::OnAuthorization));
}

void NotificationAskPopup::OnReject() {
    Shortcuts::Get<NotificationManager>()->RefuseAuthorization();
    GetUIView()->Hide();
}

void NotificationAskPopup::OnAuthorization(bool /*granted*/) {
    GetUIView()->Hide();
}

void NotificationAskPopup::Describe(Fields& fields) {
    fields.Operation("OnConfirm", this, &NotificationAskPopup::OnConfirm);
    fields.Operation("OnReject", this, &NotificationAskPopup::OnReject);
}
