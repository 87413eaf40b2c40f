#pragma once

#include "combat/player/visit.h"
#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"
#include "ui_framework/widgets/i_health_entity.h"

class HealthBar;
class ShatterPlank;
class Waypoint;
class ZombieInfo;

/// A door of planks in the outer wall. Zombies that reach it stop and tear at it, plank by plank, until it gives way.
class Barricade : public Component, public IHealthEntity {
public:
    std::string barricadeID;
    Event<> OnDisableBarricade;

    /// Where arriving zombies head first. Its first link leads into the base.
    const Ref<Waypoint>& OutsideWaypoint() const { return m_outsideWaypoint; }
    bool IsDestroyed() const { return m_isDestroyed; }
    /// At least one plank is broken.
    bool CanBeRepaired() const { return m_healthBreakThresholds.size() < m_planks.size(); }

    /// Only during a level; on the first level it shows the hit but loses nothing.
    void TakeDamage(float amount);
    void Repair(bool silently);
    /// Sets the zombies that stand at it to work again, after something else has stopped them.
    void ResumeAttacks();

    void ScenarioSetOpen();
    void ScenarioRepair();

    float GetHealthPercent() const override { return m_maxHealth > 0 ? m_health / m_maxHealth : 0; }
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void OnGameStart();
    void OnGameEnd();
    void OnGameOverExit(EGameState newState, EGameState oldState);
    void OnUpgrade(EUpgradeType type);

    void RefreshVisual(bool playTween);
    void RefreshHealthThresholds();
    void BreakPlank(ShatterPlank& plank);
    void ShowHit(Vec3 position);
    void GiveWay();
    void RepairByTouch();
    void ReturnHealthBar();
    void DropDeadAttackers();

    Ref<Waypoint> m_outsideWaypoint;
    Ref<Collider> m_barricadeCollider; ///< Its parent is the barricade's body.
    SoundName m_plankHitSound;
    SoundName m_plankBreakSound;
    Ref<Object> m_repairIcon;
    Ref<Object> m_barricadeVisual;
    bool m_isBonusLevel = false;

    std::vector<std::shared_ptr<ZombieInfo>> m_attackers;
    float m_health = 0;
    float m_maxHealth = 0;
    bool m_isDestroyed = false;
    std::vector<Ref<ShatterPlank>> m_planks;
    std::vector<float> m_healthBreakThresholds; ///< Ascending; one for each plank that still stands.
    std::size_t m_plankIndex = 0;               ///< Of the next to break.
    Ref<HealthBar> m_healthBar;
    Tween m_refreshVisualSequence;
    Visit m_visit{*this, Visit::To::Till};
};
