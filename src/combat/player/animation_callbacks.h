#pragma once

#include "engine/scene/component.h"

class BotController;
class PlayerController;

/// Sits on the player's animated model, and passes the events of its clips up to the controller.
class PlayerAnimationCallback : public Component {
public:
    void WeaponAnimHit();
    void WeaponAnimCheckNeedHit();
    void WeaponAnimPlayFX();
    void OnHelicopterAttached();
    void OnHelicopterDeparted();
    void OnHelicopterDetached();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<PlayerController> m_playerController;
};

/// The same for a bot.
class BotAnimationCallback : public Component {
public:
    void WeaponAnimHit();
    void WeaponAnimCheckNeedHit();
    void WeaponAnimPlayFX();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<BotController> m_botController;
};
