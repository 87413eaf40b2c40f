#pragma once

#include "combat/player/visit.h"
#include "core/states/game_state.h"
#include "engine/animation/tween.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

#include <optional>

class Image;
class Section;

/// A circle on the floor that opens a screen while the player stands in it. It shrinks away for a level and comes back
/// in the lobby. A subclass that overrides a hook calls this class's.
class UpgradeTrigger : public Component {
public:
    /// A spot that cannot be used still opens its screen, but its circle does not light up.
    virtual bool CanUse() const { return true; }
    /// Shrinks the circle and closes the screen, until the next lobby.
    void DisableUpgradeTrigger();

protected:
    static constexpr float kCircleSeconds = 0.5f;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    virtual void OnGameStart(EGameState newState, EGameState oldState);
    virtual void OnReset(EGameState newState, EGameState oldState);
    virtual void OnLevelEnd(EGameState /*newState*/, EGameState /*oldState*/) {}
    virtual void OnPlayerEnter();
    virtual void OnPlayerExit();
    /// Heard only while rooms are mandatory.
    virtual void OnSectionUnlocked(Section& /*section*/) {}

    void HideScreen() const;
    /// Opens the screen again for a player who is still in the circle, unless something else has come up meanwhile.
    void Reopen() { m_visit.Renew(); }
    /// For a spot with nothing left to sell: its collider goes off, and its circle goes for good.
    void RemoveCircle(bool animated);

    Ref<Image> m_circleImage; ///< Empty once it has been removed.
    Color m_circleColorEntered;
    std::string m_upgradeScreenName;
    Vec3 m_baseScale{1};
    bool m_isEnabled = true; ///< False while the circle is away or still growing back.

private:
    void OnWeaponFTUEUpgraded();
    void RestoreCircleColor() const;

    std::optional<Color> m_originalCircleColor;
    Tween m_circleTween;
    Visit m_visit{*this, Visit::To::Screen};
};
