#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Material;
class Model;
class RandomGenerator;

/// A rectangle of ground round its object on which nothing grows: a room, a road, a river.
class Clearing : public Component {
public:
    /// Along the ground, to the nearest edge; 0 inside.
    float DistanceTo(Vec3 point) const;

private:
    void Describe(Fields& fields) override;

    Vec2 m_size{1, 1}; ///< Along the object's X and Z.
};

/// One sort of thing that a `Scatter` plants.
struct ScatterKind {
    Ref<Model> model;
    float weight = 1;
    Vec2 scale{0.85f, 1.2f};
    std::vector<Color> colors; ///< Each copy takes one, for the model's tinted parts.
    Ref<Material> material;    ///< In place of those: one of the theme's, whose colour they then follow.
    float turn = 180;          ///< Degrees either way.

    void Describe(Fields& fields);
};

/// Plants a world's trees, stones and tufts when the world is created, in a band that follows its clearings. The same
/// seed always gives the same landscape, and the game's own chance is left alone.
class Scatter : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    const ScatterKind& PickKind(RandomGenerator& chance) const;
    void Plant(Vec3 position, float distance, RandomGenerator& chance);

    std::vector<ScatterKind> m_kinds;
    Vec2 m_size{60, 60};             ///< The area, centred on the object.
    float m_spacing = 3;             ///< Metres between neighbours, on average.
    Vec2 m_band{0, 1000};            ///< The least and the greatest distance from a clearing.
    float m_density = 1;             ///< The share of places that are taken.
    Color m_depths = Color::White(); ///< Multiplies the colours far from any clearing, to lead the eye to the base.
    int m_seed = 0;
    bool m_castShadows = true;
};
