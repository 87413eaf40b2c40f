#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Keeps its object turning.
class Rotate : public Component {
public:
    enum class Space { Local, World };

    /// Degrees a second.
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = speed; }

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    Vec3 m_rotationAxis = Math::kUp;
    float m_speed = 0;
    Space m_rotationSpace = Space::Local;
    bool m_unscaledTime = false;
};

} // namespace QuillLib
