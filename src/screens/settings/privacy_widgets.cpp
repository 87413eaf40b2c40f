/*
 * Shows the privacy button according to the player's region, asked again on each OnShow, and opens
 * the address set in the scene data.
 */
#include "screens/settings/privacy_widgets.h"

#include "engine/assets/fields.h"
#include "engine/canvas/layout.h"
#include "engine/platform/device.h"
#include "remote_config/startup/privacy_service.h"

REGISTER_COMPONENT(GDPRButton);
REGISTER_COMPONENT(OpenURL);

using Privacy = Dasko::Sdk::DataPrivacy::Manager;

void GDPRButton::Describe(Fields& fields) {
    fields.Required("m_button", m_button);
    fields.Operation("OnClick", this, &GDPRButton::OnClick);
}

void GDPRButton::OnCreate() {
    m_layoutElement = GetComponent<LayoutElement>();
}

void GDPRButton::OnShow() {
    const bool isNeeded = Privacy::IsGdprProtectedRegion();
    m_button->SetActive(isNeeded);
    // Switching the button off does not by itself take this layout element out of the layout, so
    // both are set together, with opposite values.
    m_layoutElement->SetIgnoreLayout(!isNeeded);
}

void GDPRButton::OnClick() {
    Privacy::ShowDataPrivacySettings();
}

void OpenURL::Describe(Fields& fields) {
    fields.Required("m_url", m_url);
    fields.Operation("OpenUrl", this, &OpenURL::OpenUrl);
}

void OpenURL::OpenUrl() {
    Device::OpenAddress(m_url);
}
