#pragma once

#include "combat/i_zombie_killer.h"
#include "core/save/game_enums.h"
#include "core/states/game_state_manager.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class BoxCollider;

/// A defence on the floor of the base. A zombie that steps on it sets it off; after a short delay it strikes all that
/// stand in its box, and then it has to cool down.
class Trap : public Component, public IZombieKiller {
public:
    enum class TrapState { READY, ABOUT_TO_ACTIVATE, ACTIVATED, COOLING_DOWN };

    TrapState State = TrapState::READY;
    float NextStateTime = 0; ///< When a timed state ends.
    /// Carries the state as it is by then: a strike that finds nobody reports READY twice.
    Event<Trap&, TrapState> OnStateChanged;

    void SetState(TrapState state);
    /// The share of the cooldown that is left.
    float GetCooldownRatio() const;
    void RefreshCooldownDuration();
    /// Shrinks away and is destroyed.
    virtual void Despawn();
    void OnKillZombie(ZombieInfo& zombie) override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    virtual void OnReady() = 0;
    virtual void OnAboutToActivate() = 0;
    virtual void ActivateTrap() = 0;
    virtual void OnCoolingDown() = 0;
    virtual float ActivationDelay() const = 0;
    virtual float BaseCooldownDuration() const = 0;

    /// Switches the trigger, and notes its size while it can be measured.
    void SetArmed(bool armed);
    Vec3 BoxCentre() const;
    /// Good until the next query of any trap.
    std::span<const Ref<Collider>> CollidersInBox() const;
    /// Deals that many times the level's base health, and calls `leaveBody` for each zombie that it kills.
    void Hurt(std::span<const Ref<Collider>> colliders, float healthFactor, void (*leaveBody)(const ZombieInfo&));

    SoundName m_trapSound;

private:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnUpgrade(EUpgradeType type);
    void OnLobby(EGameState newState, EGameState oldState);

    Ref<BoxCollider> m_trigger;
    Vec3 m_extents{0};
    float m_cooldownDuration = 0;
    Vec3 m_baseScale{1};
    bool m_isDespawning = false;
};
