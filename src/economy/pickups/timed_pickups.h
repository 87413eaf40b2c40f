#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class PlayerController;

/// Something that waits a minute for the living player to walk over it.
class TimedPickup : public Component {
protected:
    void Describe(Fields& fields) override;

    virtual void Apply(PlayerController& player) = 0;
    virtual void Remove() = 0;
    virtual bool Expires() const { return true; }

private:
    void OnEnable() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;

    SoundName m_collectSound;
    float m_despawnTime = 0;
};

/// Heals the player and every bot.
class HealthPickup : public TimedPickup {
public:
    static constexpr float HEAL_PERCENT = 0.3f;

private:
    void Apply(PlayerController& player) override;
    void Remove() override;
};

/// Puts a stick of dynamite in the player's hand.
class DynamitePickup : public TimedPickup {
private:
    void Describe(Fields& fields) override;
    void Apply(PlayerController& player) override;
    void Remove() override;
    bool Expires() const override { return !m_preventRecycle; }

    bool m_preventRecycle = false; ///< For one that is placed in a scene, and so has no pool.
};
