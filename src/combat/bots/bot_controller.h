#pragma once

#include "engine/scene/component.h"

/// An ally that follows the player and shoots.
// TODO: there are no bots yet.
class BotController : public Component {
public:
    Event<> OnDeath;
    /// The player has changed rooms since the bot planned its way.
    bool IsPlayerPathDirty = false;

    void Teleport(Vec3 destination) { Owner().SetPosition(destination); }
    void TakeDamage(float /*amount*/) {}
    void Heal(int /*heal*/) {}
    void HealFactor(float /*healFactor*/) {}

    void OnWeaponAnimHit() {}
    void OnWeaponAnimCheckNeedHit() {}
    void OnWeaponAnimPlayFX() {}
};
