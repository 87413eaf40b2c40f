/*
 * Closes its view, and asks the dynamic popups to go on first if it was armed.
 */
#include "screens/popups/full_screen_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(FullScreenPopup);

void FullScreenPopup::Describe(Fields& fields) {
    fields.Operation("Hide", this, &FullScreenPopup::Hide);
}

void FullScreenPopup::Hide() {
    // Disarmed before the call, so one arming serves one close.
    if (std::exchange(m_checkPopupAfterClose, false))
        Shortcuts::Get<DynamicPopupManager>()->CheckDynamicPopupAvailable();
    GetUIView()->Hide();
}
