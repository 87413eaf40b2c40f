#include "ui_framework/widgets/spawn_alert_icon.h"

#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/canvas/image.h"

REGISTER_COMPONENT(SpawnAlertIcon);

void SpawnAlertIcon::RaiseAlert() {
    if (!IsAlertActive())
        Audio::PlayAt(m_alertSound, Position());
    m_alert.Stop();
    m_alert = StartRoutine(Alert());
}

bool SpawnAlertIcon::IsAlertActive() const {
    return m_alertIconImage && m_alertIconImage->IsEnabled();
}

void SpawnAlertIcon::Describe(Fields& fields) {
    fields.Optional("m_alertDuration", m_alertDuration);
    fields.Optional("m_alertSound", m_alertSound);
}

void SpawnAlertIcon::OnCreate() {
    m_alertIconImage = GetComponent<Image>();
}

void SpawnAlertIcon::OnDisable() {
    // The routine that would put it out has died with the object.
    m_alertIconImage->SetEnabled(false);
}

Routine SpawnAlertIcon::Alert() {
    m_alertIconImage->SetEnabled(true);
    co_await Seconds(m_alertDuration);
    m_alertIconImage->SetEnabled(false);
}
