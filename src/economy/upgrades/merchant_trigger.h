#pragma once

#include "economy/upgrades/upgrade_trigger.h"

class Animator;

/// A shopping circle with a shopkeeper, who ducks out of sight while a level is played.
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
    bool m_canSpawnBubble = true; ///< Stepping in may call up the floating reward.
};
