#pragma once

// Small components that run only while their view shows.

#include "core/components/rotate.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {

/// Spins its object.
class UIRotate : public UIBehaviour {
    void Describe(Fields& fields) override { m_turn.Describe(fields); }
    void VisibleUpdate() override { m_turn.Advance(Owner()); }

    SteadyTurn m_turn;
};

/// Switches a canvas inside a view on and off with that view.
class UINestedCanvas : public UIBehaviour {
    void Describe(Fields& fields) override;
    void OnCreate() override { SetCanvasEnabled(false); }
    void OnShow() override;
    void OnHidden() override;
    void SetCanvasEnabled(bool enabled);

    bool m_enableCanvasOnShow = true;
    bool m_disableCanvasOnHide = true;
};

/// Plays the particles on its object while the view shows.
class UIParticleSystem : public UIBehaviour {
    void Describe(Fields& fields) override;
    void OnCreate() override { GetComponent<ParticleSystem>()->Stop(ParticleStop::StopEmittingAndClear); }
    void OnShow() override;
    void OnHidden() override;

    bool m_playOnShow = true;
    bool m_stopOnHidden = true;
    ParticleStop m_stopBehavior = ParticleStop::StopEmittingAndClear;
};

} // namespace QuillLib
