#pragma once

#include "economy/upgrades/upgrade_trigger.h"

class Animator;

/// A shopping circle with a shopkeeper, who ducks out of sight while a level is played. His stall sinks into the floor
/// then, or it would hide a player who fights behind it. A low cover comes up in its place, since it stays in the way.
class MerchantTrigger : public UpgradeTrigger {
protected:
    void Describe(Fields& fields) override;
    void OnGameStart(EGameState newState, EGameState oldState) override;
    void OnReset(EGameState newState, EGameState oldState) override;
    void OnPlayerEnter() override;

    /// Closes the shop for a level; not called while merchants stay open during waves.
    virtual void ProcessGameStart(EGameState newState, EGameState oldState);
    virtual void ProcessGameReset(EGameState newState, EGameState oldState);

    Ref<Animator> m_animator;
    Ref<Object> m_stall;
    Ref<Object> m_cover;
    bool m_canSpawnBubble = true; ///< Stepping in may call up the floating reward.

private:
    void SetStallOpen(bool isOpen);

    Tween m_stallTween;
    Tween m_coverTween;
};
