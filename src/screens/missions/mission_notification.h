#pragma once

#include "core/states/game_state.h"
#include "ui_framework/views/ui_behaviour.h"

class MissionHandler;
class Text;

/// One line of the notice.
class MissionNotificationWidget : public Component {
public:
    void Setup(const MissionHandler& missionHandler);

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_descriptionText;
};

/// Outside the daily mode, tells the player in the lobby of each mission that he has finished, once.
class MissionNotification : public UIBehaviour {
public:
    void HideAllWidgets();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;

    void OnLobby(EGameState newState, EGameState oldState);
    void OnIngame() { m_inGame = true; }

    Ref<MissionNotificationWidget> m_widgetTemplate;
    Ref<Object> m_widgetContainer;
    Ref<UIView> m_missionNotificationView;

    std::vector<Ref<MissionNotificationWidget>> m_notificatonWidgets;
    bool m_inGame = false;
};

/// Asks leave to send notifications when its view closes after a mission was collected today.
class MissionNotificationPopupShower : public UIBehaviour {
private:
    void OnHiding() override;
};
