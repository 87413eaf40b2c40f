#pragma once

#include "core/fwd.h"
#include "engine/animation/tween.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

class Camera;

/// Keeps a world's fog at the same place however the camera moves, and closes it in for a boss.
class InplaceFog : public Component {
public:
    /// Both along the world's Z.
    float FogStart() const { return m_start; }
    void SetFogStart(float z) { m_start = z; }
    float End() const { return m_end; }
    void SetEnd(float z) { m_end = z; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    Vec2 DistancesInPlace() const;
    void OnIngameEnter();
    void ResetFog(EGameState newState, EGameState oldState);
    void OnWaveStart(int wave);
    void BlendToBossFog();
    /// To distances from the camera.
    void Blend(Color color, Vec2 distances);
    /// Replaces any blend that still runs.
    Tween BlendColor(Color color, float seconds);

    float m_start = 30;
    float m_end = 100;
    Color m_bossColor;
    float m_bossFogStart = 0; ///< From the camera, like the next.
    float m_bossFogEnd = 35;
    Ref<Camera> m_camera;
    bool m_lockFogCoordinates = false;
    bool m_wasBossLevel = false;
    Tween m_blend;
};
