#pragma once

#include "core/fwd.h"
#include "core/states/game_state.h"
#include "core/time/slowmo_manager.h"
#include "engine/scene/component.h"

class ZombieInfo;

/// Slows time and closes in on the last zombie of a level or a wave as it falls, then shows a room that has just been
/// unlocked. It rides on the player, so that its distance to the follow camera is the camera's usual offset.
class LastKillHandler : public Component {
public:
    void OnEnemyWillDieFunction(ZombieInfo& zombie);
    /// Does nothing while the cinematic runs: every pellet of the last shot announces the same death.
    void HandleLastKillCinematics(const ZombieInfo& zombie);
    Routine LastZombieKillAnimation(Ref<CameraHandler> closeUp);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void OnLevelStart(EGameState newState, EGameState oldState);
    Vec3 CameraOffset() const;
    static bool HasNewRoomToShow();
    /// Slows time for so many real seconds, apart from the fades.
    void HoldVictoryScreen(float seconds) const;
    Routine PanToNewRoom(Ref<CameraHandler> closeUp);

    SlowMoParameters m_lastKillSlowmo;
    float m_lastKillZoomFactor = 1;
    float m_roomUnlockCameraPanDuration = 0; ///< Real seconds, like the next.
    float m_roomUnlockCameraStayDuration = 0;

    Ref<CameraHandler> m_closeUp; ///< One serves every level.
    RoutineHandle m_cinematic;
};
