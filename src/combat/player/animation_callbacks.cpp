/*
 * Relays animation events from a character's model to the controller above it. Each component
 * publishes its methods under fixed names, finds its controller once when it is created, and from
 * then on forwards the calls without keeping any state of its own. What an event leads to is
 * decided in the controller.
 */
#include "combat/player/animation_callbacks.h"

#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(PlayerAnimationCallback);
REGISTER_COMPONENT(BotAnimationCallback);

void PlayerAnimationCallback::Describe(Fields& fields) {
    // The quoted names are what the events are matched by, so a method can be renamed freely while
    // its string has to stay as the clips have it.
    fields.Operation("WeaponAnimHit", this, &PlayerAnimationCallback::WeaponAnimHit);
    fields.Operation("WeaponAnimCheckNeedHit", this, &PlayerAnimationCallback::WeaponAnimCheckNeedHit);
    fields.Operation("WeaponAnimPlayFX", this, &PlayerAnimationCallback::WeaponAnimPlayFX);
    fields.Operation("OnHelicopterAttached", this, &PlayerAnimationCallback::OnHelicopterAttached);
    fields.Operation("OnHelicopterDeparted", this, &PlayerAnimationCallback::OnHelicopterDeparted);
    fields.Operation("OnHelicopterDetached", this, &PlayerAnimationCallback::OnHelicopterDetached);
}

void PlayerAnimationCallback::OnCreate() {
    // The model must already sit beneath its controller when it is created, because the pointer is
    // used unchecked by the methods below.
    m_playerController = GetComponentInParent<PlayerController>();
}

void PlayerAnimationCallback::WeaponAnimHit() {
    m_playerController->OnWeaponAnimHit();
}

void PlayerAnimationCallback::WeaponAnimCheckNeedHit() {
    m_playerController->OnWeaponAnimCheckNeedHit();
}

void PlayerAnimationCallback::WeaponAnimPlayFX() {
    m_playerController->OnWeaponAnimPlayFX();
}

void PlayerAnimationCallback::OnHelicopterAttached() {
    m_playerController->OnHelicopterAttached();
}

void PlayerAnimationCallback::OnHelicopterDeparted() {
    m_playerController->OnHelicopterDeparted();
}

void PlayerAnimationCallback::OnHelicopterDetached() {
    m_playerController->OnHelicopterDetached();
}

void BotAnimationCallback::Describe(Fields& fields) {
    // A bot publishes the three weapon events and none of the helicopter ones, so a clip that bots
    // share should not rely on those.
    fields.Operation("WeaponAnimHit", this, &BotAnimationCallback::WeaponAnimHit);
    fields.Operation("WeaponAnimCheckNeedHit", this, &BotAnimationCallback::WeaponAnimCheckNeedHit);
    fields.Operation("WeaponAnimPlayFX", this, &BotAnimationCallback::WeaponAnimPlayFX);
}

void BotAnimationCallback::OnCreate() {
    m_botController = GetComponentInParent<BotController>();
}

void BotAnimationCallback::WeaponAnimHit() {
    m_botController->OnWeaponAnimHit();
}

void BotAnimationCallback::WeaponAnimCheckNeedHit() {
    m_botController->OnWeaponAnimCheckNeedHit();
}

void BotAnimationCallback::WeaponAnimPlayFX() {
    m_botController->OnWeaponAnimPlayFX();
}
