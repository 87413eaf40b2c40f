#pragma once

#include "engine/canvas/layout.h"

/// Arranges the active children that have a rectangle.
class LayoutGroup : public LayoutDriver, public Measurable {
public:
    const Insets& Padding() const { return m_padding; }
    void SetPadding(const Insets& padding);
    /// Between neighbours, across and down.
    Vec2 Spacing() const { return m_spacing; }
    void SetAlignment(Vec2 alignment);

protected:
    explicit LayoutGroup(Vec2 alignment) : m_alignment{alignment} {}

    void Describe(Fields& fields) override;
    void OnDisable() override;
    std::vector<RectTransform*> Members() const;

    Insets m_padding;
    Vec2 m_spacing{0};
    Alignment m_alignment;
};

/// Sets its children one after another. A child keeps the size that it has. Where it has none (zero, or stretching), it
/// takes that of its text or layout, or else a share of the room that is left; and across the line it fills.
class LinearLayout : public LayoutGroup {
public:
    Vec2 ContentSize(float width) const override;

protected:
    LinearLayout(int axis, Vec2 alignment) : LayoutGroup(alignment), m_axis(axis) {}

private:
    struct Item;

    void Describe(Fields& fields) override;
    void Rebuild() override;
    bool HonoursScale() const override { return m_honourScale; }
    /// `width` is the room inside the padding; zero sets no limit.
    std::vector<Item> Measure(float width) const;
    void ShareOut(std::vector<Item>& items, float room) const;
    float Length(const std::vector<Item>& items) const;

    int m_axis;
    bool m_honourScale = false; ///< A child that shrinks away closes its gap.
    bool m_reverse = false;
};

/// From left to right; centred unless it is aligned otherwise.
class RowLayout final : public LinearLayout {
public:
    RowLayout() : LinearLayout(0, {0.5f, 0.5f}) {}
};

/// From the top down.
class ColumnLayout final : public LinearLayout {
public:
    ColumnLayout() : LinearLayout(1, {0.5f, 1}) {}
};

/// Equal cells, row by row from the top.
class GridLayout final : public LayoutGroup {
public:
    GridLayout() : LayoutGroup({0.5f, 1}) {}

    void SetCellSize(Vec2 size);
    /// With zero, as many as fit.
    int Columns() const { return m_columns; }
    void SetColumns(int columns);
    Vec2 ContentSize(float width) const override;

private:
    void Describe(Fields& fields) override;
    void Rebuild() override;
    /// Columns and rows.
    glm::ivec2 Shape(float width, int count) const;

    Vec2 m_cellSize{200};
    int m_columns = 0;
};
