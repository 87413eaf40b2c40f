#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// Asks whether the game may send notifications, and goes away whatever the answer.
class NotificationAskPopup : public UIBehaviour {
public:
    void OnConfirm();
    void OnReject();
    void OnAuthorization(bool granted);

private:
    void Describe(Fields& fields) override;
};
