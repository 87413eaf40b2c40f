#pragma once

#include "combat/player/visit.h"
#include "engine/scene/component.h"

class Canvas;
class ParticleSystem;
class Section;
class SectionBuildView;
class Text;

/// GUARD is a spot for a bullet turret or a shooter.
enum class ManualSectionType { GUARD, TRAP, LaserTurret };

/// A build spot for a turret or a trap, which is the section below it. Stepping on it opens a panel that takes the
/// whole price at once.
class ManualSectionUnlocker : public Component {
public:
    /// Takes a turret spot's price from the turret's stats.
    void SetUpTurret();
    void RefreshRequirements();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override { m_visit.OnContact(other); }
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void OnUnlocked();
    void OnLocked();
    void OnHiddenStateChanged(bool hidden);
    void PutUpForSale();
    void PlaceSavedTrap() const;
    void AnnounceTurret(std::string_view turretName) const;
    bool CanSwitchTrap() const;
    bool HasOffer() const;
    bool SellsBulletTurret() const;

    Ref<Canvas> m_canvas;
    Ref<Text> m_text;
    Ref<ParticleSystem> m_unlockFX;
    std::string m_sectionUiNameKey;
    ManualSectionType m_manualSectionType = ManualSectionType::GUARD;
    bool translateText = true; ///< Otherwise the name is a text with inline translations.

    Ref<Section> m_section;
    Ref<SectionBuildView> m_sectionBuildView;
    Vec3 m_canvasScale{1};
    Visit m_visit{*this, Visit::To::Sign};
};
