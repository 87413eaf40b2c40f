/*
 * Announces newly finished missions in a small pool of lines, and offers the notification popup
 * when a view closes. VisibleUpdate polls the mission manager while the lobby is free, and marks
 * each announced mission in its saved data so that it is not announced again. The lines are
 * switched on there and stay on until HideAllWidgets.
 */
#include "screens/missions/mission_notification.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/missions/mission_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/missions/mission_button.h"
#include "services/notifications/notification_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(MissionNotificationWidget);
REGISTER_COMPONENT(MissionNotification);
REGISTER_COMPONENT(MissionNotificationPopupShower);

void MissionNotificationWidget::Describe(Fields& fields) {
    fields.Required("m_descriptionText", m_descriptionText);
}

void MissionNotificationWidget::Setup(const MissionHandler& missionHandler) {
    m_descriptionText->SetText(missionHandler.GetDescription());
}

void MissionNotification::Describe(Fields& fields) {
    fields.Required("m_widgetTemplate", m_widgetTemplate);
    fields.Required("m_widgetContainer", m_widgetContainer);
    fields.Required("m_missionNotificationView", m_missionNotificationView);
    fields.Operation("HideAllWidgets", this, &MissionNotification::HideAllWidgets);
}

void MissionNotification::OnCreate() {
    // Returns before the registrations and the making of the lines, so in daily mode the object is
    // inactive and has neither.
    if (MissionManager::IsDailyMode())
        return Owner().SetActive(false);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &MissionNotification::OnLobby});
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &MissionNotification::OnIngame});
    // One line for each mission slot, made inactive and used again for every notice.
    for (int line = 0; line < MissionManager::MISSION_COUNT; ++line)
        m_notificatonWidgets.push_back(InstantiateInactive(m_widgetTemplate, m_widgetContainer));
}

void MissionNotification::OnLobby(EGameState, EGameState oldState) {
    // Coming from loading, the flag simply keeps its value, which starts as false.
    if (oldState != EGameState::LOADING)
        m_inGame = false;
}

void MissionNotification::VisibleUpdate() {
    const MissionManager& missions = *Shortcuts::Get<MissionManager>();
    // No mission is marked as shown while one of these holds, so a notice is put off and not lost.
    if (m_inGame || LobbyFloor::IsCovered() || !MissionButton::AreMissionsShown() ||
        !missions.HasFinishedQuestWaiting())
        return;
    std::size_t filled = 0;
    for (const MissionHandlerPtr& handler : missions.GetFinishedQuests()) {
        // The order of the two tests matters. When the lines are full, the exchange is not reached
        // and the mission stays unmarked: with two lines and three new missions, the third is left
        // for a later pass. Otherwise the exchange marks the mission and tells whether it was
        // marked before.
        if (filled == m_notificatonWidgets.size() || std::exchange(handler->MissionData().NotificationShown, true))
            continue;
        MissionNotificationWidget& line = *m_notificatonWidgets[filled++];
        line.Setup(*handler);
        line.Owner().SetActive(true);
    }
    // This runs repeatedly, so the view is shown only when this pass has filled a line.
    if (filled > 0)
        m_missionNotificationView->Show();
}

void MissionNotification::HideAllWidgets() {
    // Filling only ever switches lines on. Without this, a notice of three missions followed by
    // one of a single mission would still show two old lines.
    for (const Ref<MissionNotificationWidget>& line : m_notificatonWidgets)
        line->Owner().SetActive(false);
}

void MissionNotificationPopupShower::OnHiding() {
    // Tested at every closing, so the popup can come again until the manager reports that
    // authorization has been asked for.
    if (!Shortcuts::Get<NotificationManager>()->HasAlreadyAskedAuthorization() &&
        Shortcuts::SaveData().MissionFinishedToday > 0)
        UIViewManager::ShowView("MissionNotificationPopup");
}
