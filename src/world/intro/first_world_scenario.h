#pragma once

#include "core/fwd.h"
#include "core/time/slowmo_manager.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Barricade;
class BellExplosiveBullet;
class InplaceFog;
class ScenarioZombieCluster;

/// What happens in the intro: the story panel, the camera's zoom, the dynamite that takes the bridge and the horde on
/// it, and the gate that closes behind the player. The scenario and its waypoints call these steps from their events.
class FirstWorldScenario : public Component {
public:
    /// Shows the opening story, and has the player throw the dynamite as soon as it is in hand.
    void SetupPlayer();
    void ZoomOut() { StartRoutine(ZoomRoutine()); }
    /// Lifts the fog and lets it roll back in.
    void SetFog(Ref<InplaceFog> fog) { StartRoutine(FogRoutine(fog)); }
    void RepairBarricadeAnimation() { StartRoutine(RepairRoutine()); }
    void ShowHealthBar();
    Routine ExplodeBridge(Ref<BellExplosiveBullet> explosive);

    void EquipDynamite();
    /// Until a step gives the player's facing back.
    void Face(Ref<Object> target);
    /// Shifts the view that many metres to the south, where the horde is.
    void LookBack(float metres);
    /// Cuts to the local pose of `viewpoint`, taken from the player, whom the camera goes on following.
    void FilmFrom(Ref<Object> viewpoint);
    /// Cuts back to the game's own view.
    void FilmAsUsual();
    /// Lets the player in, until the barricade is repaired.
    void OpenGate();
    /// Stops whatever step still runs, takes back what it did, and leaves the bridge broken.
    void SkipToEnd();

private:
    void Describe(Fields& fields) override;

    Routine PlayerRoutine();
    Routine ZoomRoutine();
    Routine FogRoutine(Ref<InplaceFog> fog);
    Routine RepairRoutine();
    void BreakBridge();
    void ScatterDebris(Vec3 blast);
    void CloseGate();

    Ref<Object> m_dynamiteTarget;
    Ref<Object> m_bridgeFull;
    Ref<Object> m_bridgeBroken;
    Ref<Object> m_bridgeShatter;
    SlowMoParameters m_bridgeSlowmo;
    Ref<CameraShakeProfile> m_shakeProfile;
    Ref<ScenarioZombieCluster> m_zombieCluster;
    SoundName m_explosionSound;
    Ref<Barricade> m_barricadeToRepair;
    std::vector<Ref<Object>> m_gateObstacles; ///< What else may keep the player out of that gate.

    // What the steps have changed, and have yet to put back.
    bool m_hasBegun = false;
    std::optional<float> m_usualFov;
    std::optional<std::pair<Vec3, Quat>> m_usualViewpoint;
    Ref<InplaceFog> m_fog;
    float m_usualFogStart = 0;
    std::vector<Ref<Object>> m_clearedObstacles;
};
