#pragma once

#include "core/states/game_state.h"
#include "ui_framework/views/ui_behaviour.h"

class UIVisibilityHelper;

/// The lobby's way to the missions, achievements and calendar. Outside the daily mode it leads the player, once, to
/// his first finished mission.
class MissionButton : public UIBehaviour {
public:
    /// Missions exist, and the player has come far enough to see them.
    static bool AreMissionsShown();
    /// Puts the tutorial highlight on a button of the guidance.
    static void PointAt(Object& button);

    void CheckForFTUE(bool isStateGameStart);
    void OnMissionButtonClicked();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    void OnLobby(EGameState newState, EGameState oldState);
    void OnIngame();
    Routine Guide();
    bool CanBePressed() const;
    void EndHighlight();

    Ref<UIVisibilityHelper> m_visibility;
    RoutineHandle m_guidance;
    bool m_isShowingFTUE = false;
};
