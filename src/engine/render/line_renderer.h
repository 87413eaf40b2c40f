#pragma once

#include "engine/math/curve.h"
#include "engine/render/renderer.h"

/// A band through some points that turns to face the viewer. Its u runs from 0 at the start to 1 at the end.
class RibbonRenderer : public Renderer {
public:
    void SetStartColor(Color color);
    void SetEndColor(Color color);

    DrawBounds WorldBounds() const override;
    void Draw(DrawContext& context) override;

    float width = 0.1f;                    ///< Metres.
    Curve widthCurve = Curve::Constant(1); ///< Multiplies the width, from the start to the end.
    Gradient colors;                       ///< From the start to the end.
    bool flat = false;                     ///< Lies on the floor instead of facing the viewer.

protected:
    void Describe(Fields& fields) override;
    virtual std::vector<Vec3> WorldPoints() const = 0;
};

/// A line through the points that code gives it.
class LineRenderer : public RibbonRenderer {
public:
    std::vector<Vec3> points; ///< In world space.

private:
    std::vector<Vec3> WorldPoints() const override { return points; }
};

/// The fading path behind a moving object. It starts at the object, and is forgotten when that is deactivated.
class TrailRenderer : public RibbonRenderer {
public:
    /// Forgets the path, as after a teleport.
    void Clear() { m_marks.clear(); }

    float time = 0.3f;        ///< Scaled seconds that a point lasts.
    float minDistance = 0.1f; ///< Metres between points.
    bool emitting = true;

private:
    struct Mark {
        Vec3 position;
        float time = 0;
    };

    void Describe(Fields& fields) override;
    void OnLateUpdate() override;
    void OnDisable() override;
    std::vector<Vec3> WorldPoints() const override;

    std::vector<Mark> m_marks; ///< Oldest first.
};
