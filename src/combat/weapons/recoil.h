#pragma once

#include "engine/scene/component.h"

class Animator;

/// Jerks a gun's model back and up with each shot, and the body that holds it too.
class Recoil : public Component {
public:
    void Kick();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;

    float m_distance = 0.1f;
    float m_angle = 4; ///< Degrees that the muzzle climbs.
    float m_seconds = 0.14f;

    Ref<Animator> m_body;
    float m_amount = 0;
};
