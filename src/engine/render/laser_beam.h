#pragma once

#include "engine/scene/component.h"

#include <optional>

class LineRenderer;

/// A beam along its object's +Z, to whatever it hits, with an effect at each end. It starts idle, showing nothing.
class LaserBeam : public Component {
public:
    bool IsFiring() const { return m_firing; }
    void SetFiring(bool firing);
    /// Where the beam ends; empty lets it run its whole length. Shown by the next `Redraw`.
    void SetHit(std::optional<Vec3> point) { m_hit = point; }
    void Redraw();
    /// For its colours and width.
    LineRenderer& Line() const;

    float length = 30; ///< Metres.

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    Ref<LineRenderer> m_line;
    Ref<Object> m_muzzle; ///< Active while it fires.
    Ref<Object> m_impact; ///< Active, and at the end, while it hits something.
    std::optional<Vec3> m_hit;
    bool m_firing = false;
};
