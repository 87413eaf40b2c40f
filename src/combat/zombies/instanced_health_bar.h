#pragma once

#include "engine/scene/component.h"

class Camera;
class Material;
class Model;
class ZombieInfo;

/// Draws the health bars of all wounded zombies in one instanced draw, with no object for any of them. A boss's is
/// larger. One to a scene.
class InstancedHealthBar : public Component {
public:
    /// Bars beyond this many are not drawn.
    static constexpr std::size_t kMaxBars = 300;

    /// When it is off, each zombie takes a pooled `HealthBar` instead.
    bool InstancingSupported() const { return m_instancingSupported; }
    void SetInstancingSupported(bool supported) { m_instancingSupported = supported; }

    void RegisterHealthBar(ZombieInfo& zombie);
    void UnregisterHealthBar(ZombieInfo& zombie);
    /// The fills that were drawn last.
    std::span<const float> DrawnProgress() const { return std::span(m_healthProgress).first(m_drawnCount); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    Ref<Material> m_healthBarMaterial;
    Ref<Model> m_mesh;
    int m_layer = 0;
    Vec3 m_scale{1};
    Vec3 m_bossScale{1};
    float m_bossLift = 0; ///< Metres up the screen, since a boss's own bulk would be behind his bar.

    std::array<Mat4, kMaxBars> m_healthBarMatrices;
    std::array<float, kMaxBars> m_healthProgress{};
    std::size_t m_drawnCount = 0;
    struct Bar {
        Ref<ZombieInfo> zombie;
        bool isBoss;
    };

    std::vector<Bar> m_bars;
    Ref<Camera> m_mainCamera;
    bool m_instancingSupported = true;
};
