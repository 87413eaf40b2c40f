/*
 * Shows the name, description, stars and kills of one drone module. UpdateStats is the single path
 * for all of it: it combines the module's template, which holds the fixed texts, with the saved
 * record, which holds level and kills. The module shown last is remembered, so that closing the
 * slot popup can refresh the same one.
 */
#include "screens/drone/drone_module_stat_panel.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/drone/drone_appearance_replicator.h"
#include "screens/drone/drone_module_slot_popup.h"
#include "screens/inventory/weapon_slot.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(DroneModuleStatPanel);

void DroneModuleStatPanel::Describe(Fields& fields) {
    fields.Required("m_droneModuleName", m_droneModuleName);
    fields.Required("m_descriptionText", m_descriptionText);
    fields.Required("m_stars", m_stars);
    fields.Required("m_killCount", m_killCount);
    fields.Required("m_killCountPanel", m_killCountPanel);
    fields.Required("m_slotPopup", m_slotPopup);
    fields.Required("m_droneCopy", m_droneCopy);
}

void DroneModuleStatPanel::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_slotPopup->GetUIView()->OnHide.Add(this, &DroneModuleStatPanel::OnPopupHide);
    m_refreshAnimation = GetComponent<UIAnimationPlayer>();
}

void DroneModuleStatPanel::Show() {
    GetUIView()->Show();
}

void DroneModuleStatPanel::Hide() {
    GetUIView()->Hide();
}

void DroneModuleStatPanel::UpdateStats(EDroneModuleType droneModuleType, bool animateStars, bool forceRefreshAnim) {
    // The exchange stores the new type and yields the old one, so the animation plays on a change
    // of module or when forced. The refresh after the popup closes passes the same type and no
    // force, and stays still.
    if (std::exchange(m_currentDroneModuleType, droneModuleType) != droneModuleType || forceRefreshAnim)
        m_refreshAnimation->Play();
    if (m_droneCopy->Owner().IsActive())
        m_droneCopy->ShowModule(droneModuleType);

    const DroneModuleBase& module = *Shortcuts::Get<DroneManager>()->GetDroneModuleTemplate(droneModuleType);
    const DroneModuleData& record = DroneManager::ModuleData(droneModuleType);
    // Both conditions are needed: a module that hides its count never shows the panel, and the
    // others show it from the first kill on.
    m_killCountPanel->SetActive(!module.HideKillCount() && record.KillCount > 0);
    m_killCount->SetText(std::to_string(record.KillCount));
    m_droneModuleName->SetKey(module.UINameKey());
    m_descriptionText->SetKey(module.UIDescriptionKey());
    WeaponSlot::ShowStars(m_stars, record.Level, animateStars);
}
