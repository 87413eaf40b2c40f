#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Barricade;
class ParticleSystem;

/// A small pooled drone that pops up beside the player, flies to a damaged barricade, mends it and vanishes.
class RepairDrone : public Component {
public:
    /// Metres above the floor.
    float PreferredHeight() const { return m_preferredHeight; }

    /// Sends off a drone that has just been taken from its pool.
    void Setup(const Ref<Barricade>& barricade);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { m_canMove = false; }
    void OnUpdate() override;

    void HoverAt(Vec3 place);
    void Fly();
    void Arrive();
    void ReturnToPool();

    float m_preferredHeight = 2.5f;
    float m_rotationSpeed = 8;
    float m_speed = 10; ///< Metres a second, at most.
    Ref<Object> m_visual;
    Ref<ParticleSystem> m_appearFX;
    Ref<ParticleSystem> m_repairFX; ///< Plays once; the drone goes back to its pool when it ends.
    SoundName m_repairSound;
    bool m_isIdle = false; ///< A decoration, which only hovers.

    Vec3 m_currentTarget{0};
    Vec3 m_velocity{0};
    bool m_canMove = false;
    Vec3 m_visualBaseScale{1};
    Ref<Barricade> m_targetBarricade;
};
