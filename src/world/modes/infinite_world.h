#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Barricade;
class WorldTheme;
class ZombieInfo;

/// The endless ground of infinite mode. Its floor and its room go where the player goes, and its scenery wraps round.
class InfiniteWorld : public Component {
public:
    /// Paints the ground and plants the scenery.
    void Init(const WorldTheme& theme);

    const Ref<Object>& GroundTransform() const { return m_groundTransform; }
    /// The gate of every zombie of the run.
    const Ref<::Barricade>& Barricade() const { return m_barricade; }

private:
    struct Decoration {
        Ref<Object> Transform;
        Vec3 CachedPosition;
    };
    /// A landmark or a tree, that people have to go round.
    struct Solid {
        Ref<Object> Transform;
        float Radius;
    };

    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void OnPhysicsStep() override;
    void OnDestroy() override;

    void MeasureRepeat();
    void PaintGround(const WorldTheme& theme);
    void PlaceLandmarks(const WorldTheme& theme);
    void PlantDecorations(const WorldTheme& theme);
    bool IsOnTrail(Vec3 spot) const;
    Object& Place(const Ref<Object>& piece, Vec3 spot, float turn);
    void NoteSolid(Object& piece);
    /// Whether there would be no way through between it and what stands there already.
    bool IsHemmedIn(Vec3 spot, float radius) const;
    void LeadRound(ZombieInfo& zombie) const;

    Ref<Object> m_groundTransform;
    std::vector<Vec3> m_decorationSpot; ///< Relative to this object.
    std::vector<Decoration> m_decorations;
    std::vector<Solid> m_solids;
    std::vector<Vec3> m_landmarkSpot;
    Ref<Object> m_trunkTemplate; ///< Of radius 1.
    Ref<::Barricade> m_barricade;
    Color m_homeDecorationColor;
    Vec3 m_decorationBounds{0}; ///< How far from the player scenery may be, along X and Z.
    Vec2 m_trailsApart{0};      ///< Those that lead along Z, and those along X.
};
