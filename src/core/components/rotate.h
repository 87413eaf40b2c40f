#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Turns an object a little further each frame. For the components whose settings these are.
struct SteadyTurn {
    enum class Space { World, Self };

    Vec3 Axis;
    float Speed = 0; ///< Degrees a second.
    Space AxisSpace = Space::World;
    bool IsUnscaled = false;

    void Describe(Fields& fields);
    void Advance(Object& object) const;
};

/// Keeps its object turning.
class Rotate : public Component {
public:
    /// Degrees a second.
    float Speed() const { return m_turn.Speed; }
    void SetSpeed(float speed) { m_turn.Speed = speed; }

private:
    void Describe(Fields& fields) override { m_turn.Describe(fields); }
    void OnUpdate() override { m_turn.Advance(Owner()); }

    SteadyTurn m_turn{.Axis = Math::kUp, .AxisSpace = SteadyTurn::Space::Self};
};

} // namespace QuillLib
