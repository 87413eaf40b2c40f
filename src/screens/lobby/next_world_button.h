#pragma once

#include "ui_framework/views/ui_behaviour.h"

class FTUEArrow;
class ParticleSystem;

/// Takes the start button's place when the next level lies in another world, and sends the player there.
class NextWorldButton : public UIBehaviour {
public:
    void StartNextWorld();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnFullyShown() override;
    void OnHiding() override;

    void OnEnterLobby();
    void LeaveWorld();

    Ref<ParticleSystem> m_startOutlines;
    Ref<FTUEArrow> ftueArrow;
};
