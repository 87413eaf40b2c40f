#include "world/level/last_kill_handler.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_manager.h"
#include "core/camera/h_camera_follower.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_COMPONENT(LastKillHandler);

namespace {

constexpr float kRestSeconds = 0.1f; ///< Between two flights of the camera.
constexpr float kJourneyTimeScale = 0.1f;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

void SwitchCamera(const Ref<CameraHandler>& handler, float seconds, EasingType easing) {
    Shortcuts::Get<QCameraManager>()->SwitchToNewCamera(handler, seconds, easing);
}

/// Of a level or a wave.
template <class Tally>
bool IsOneLeft(const Tally& tally) {
    return tally.TotalZombies == tally.KilledZombies + 1 && !tally.HasZombiesLeftToSpawn();
}

} // namespace

void LastKillHandler::Describe(Fields& fields) {
    fields.Required("m_lastKillSlowmo", m_lastKillSlowmo);
    fields.Required("m_lastKillZoomFactor", m_lastKillZoomFactor);
    fields.Required("m_roomUnlockCameraPanDuration", m_roomUnlockCameraPanDuration);
    fields.Required("m_roomUnlockCameraStayDuration", m_roomUnlockCameraStayDuration);
}

void LastKillHandler::OnCreate() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &LastKillHandler::OnLevelStart});
}

void LastKillHandler::OnLevelStart(EGameState /*newState*/, EGameState oldState) {
    // He may have bought the room since. If not, this level's end announces it anew.
    if (oldState == EGameState::LOBBY)
        Player().NewLevelUnlocked = false;
}

void LastKillHandler::OnEnable() {
    Player().OnEnemyWillDie.Add(this, &LastKillHandler::OnEnemyWillDieFunction);
}

void LastKillHandler::OnDisable() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnEnemyWillDie.Remove(this, &LastKillHandler::OnEnemyWillDieFunction);
}

void LastKillHandler::OnEnemyWillDieFunction(ZombieInfo& zombie) {
    const LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (level.IsCurrentLevelBonus() || Player().IsDead())
        return;
    if (InfiniteMode::IsRunning() ? IsOneLeft(*Shortcuts::Get<InfiniteModeWaveLogic>())
                                  : IsOneLeft(level) && !zombie.CurrentRooms.empty())
        HandleLastKillCinematics(zombie);
}

Vec3 LastKillHandler::CameraOffset() const {
    return Shortcuts::Get<HCameraFollower>()->Position() - Position();
}

void LastKillHandler::HandleLastKillCinematics(const ZombieInfo& zombie) {
    if (m_cinematic)
        return;
    if (!m_closeUp)
        m_closeUp = Object::Create("LastZombieCameraFollower")->AddComponent<CameraFollower>();
    m_closeUp->Owner().SetPositionAndRotation(CameraOffset() / m_lastKillZoomFactor + zombie.Position(),
                                              Shortcuts::Get<HCameraFollower>()->Owner().Rotation());
    m_cinematic = StartRoutine(LastZombieKillAnimation(m_closeUp));
}

Routine LastKillHandler::LastZombieKillAnimation(Ref<CameraHandler> closeUp) {
    const SlowMoParameters& pulse = m_lastKillSlowmo;
    const ScopedInputBlock noTouches;
    Shortcuts::Get<SlowmoManager>()->SlowMoPulse(pulse);
    co_await RealSeconds(pulse.Attack);

    SwitchCamera(closeUp, pulse.Sustain, EasingType::QUARTIC_OUT);
    const ScopedToken standStill(Player().PreventMove, this);
    bool hasNews = false;
    // The shot that dooms the last zombie may be in the air for most of this.
    const auto watchFor = [this, &hasNews](float seconds) {
        return Until([this, &hasNews, end = Time::RealNow() + seconds] {
            if (!hasNews && HasNewRoomToShow()) {
                hasNews = true;
                HoldVictoryScreen(m_lastKillSlowmo.Sustain + kRestSeconds);
            }
            return Time::RealNow() >= end;
        });
    };
    co_await RealSeconds(pulse.Sustain);
    co_await watchFor(pulse.Decay);
    SwitchCamera(Shortcuts::Get<HCameraFollower>(), pulse.Sustain, EasingType::QUARTIC_IN);
    co_await watchFor(pulse.Sustain + kRestSeconds);
    if (hasNews)
        co_await PanToNewRoom(closeUp);
}

bool LastKillHandler::HasNewRoomToShow() {
    // The waves of an infinite run end in the same way, far from the base.
    return Player().NewLevelUnlocked && Shortcuts::GameStateManager().State() == EGameState::VICTORY &&
           Shortcuts::GameParameters().EnableRoomUnlockCameraPanning;
}

void LastKillHandler::HoldVictoryScreen(float seconds) const {
    // It comes by the game's clock, like the advert after it, and would cover the room.
    Shortcuts::Get<SlowmoManager>()->SlowMoPulse(kJourneyTimeScale, m_lastKillSlowmo.Decay, seconds,
                                                 m_lastKillSlowmo.Decay, m_lastKillSlowmo.Priority);
}

Routine LastKillHandler::PanToNewRoom(Ref<CameraHandler> closeUp) {
    HoldVictoryScreen(2 * m_roomUnlockCameraPanDuration + m_roomUnlockCameraStayDuration - m_lastKillSlowmo.Decay);
    Player().NewLevelUnlocked = false;
    Shortcuts::SaveData().RoomsShown.push_back(Player().NewLevelSection);
    closeUp->Owner().SetPosition(CameraOffset() + Player().NewLevelPosition);
    SwitchCamera(closeUp, m_roomUnlockCameraPanDuration, EasingType::QUAD_OUT);
    co_await RealSeconds(m_roomUnlockCameraPanDuration + m_roomUnlockCameraStayDuration);
    SwitchCamera(Shortcuts::Get<HCameraFollower>(), m_roomUnlockCameraPanDuration, EasingType::QUAD_IN);
    co_await RealSeconds(m_roomUnlockCameraPanDuration);
}
