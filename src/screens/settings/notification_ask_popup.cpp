#include "screens/settings/notification_ask_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/notifications/notification_manager.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(NotificationAskPopup);

void NotificationAskPopup::OnConfirm() {
    if (const auto notifications = Shortcuts::Get<NotificationManager>())
        notifications->RequestAuthorization(Delegate<bool>(this, &NotificationAskPopup::OnAuthorization));
    else
        OnAuthorization(false);
}

void NotificationAskPopup::OnReject() {
    if (const auto notifications = Shortcuts::Get<NotificationManager>())
        notifications->RefuseAuthorization();
    GetUIView()->Hide();
}

void NotificationAskPopup::OnAuthorization(bool /*granted*/) {
    GetUIView()->Hide();
}

void NotificationAskPopup::Describe(Fields& fields) {
    fields.Operation("OnConfirm", this, &NotificationAskPopup::OnConfirm);
    fields.Operation("OnReject", this, &NotificationAskPopup::OnReject);
}
