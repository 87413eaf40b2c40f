/*
 * Declares the one place through which the base's colours are read and changed. Each painted
 * material is paired with its original and its present colour, while ground and decoration calls
 * go to the world's own components.
 */
#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Material;

/// Paints the base through its shared materials, and gives them their own colours back when the scene ends.
class GameColorManager : public Component {
public:
    /// The hybrid material's property for wood.
    static constexpr std::string_view WoodColor = "_WoodColor";

    Color GroundInsideColor() const { return m_groundInside.current; }
    void SetGroundInsideColor(Color color) { m_groundInside.Set(color); }
    Color InteractableColor() const { return m_interactable.current; }
    // Not inline like its neighbours, because it also paints the wood of the hybrid material.
    void SetInteractableColor(Color color);
    Color WallColor() const { return m_wall.current; }
    void SetWallColor(Color color) { m_wall.Set(color); }
    Color FenceColor() const { return m_fence.current; }
    void SetFenceColor(Color color) { m_fence.Set(color); }
    Color DecorationColor() const { return m_decorations.current; }
    void SetDecorationColor(Color color) { m_decorations.Set(color); }
    Color RockColor() const { return m_rock.current; }
    void SetRockColor(Color color) { m_rock.Set(color); }
    Color FogColor() const { return m_fogColor; }
    void SetFogColor(Color color);

    // These belong to the world's `MainGround` and `MainOutsideDecoration`.
    Color GroundColor() const;
    void SetGroundColor(Color color);
    bool GroundEnabled() const;
    void SetGroundEnabled(bool enabled);
    bool OutsideDecorationEnabled() const;
    void SetOutsideDecorationEnabled(bool enabled);

private:
    // Materials are shared, so a change outlives the object that made it; the authored colour is
    // what allows it to be undone. It must be noted before the first Set.
    struct Paint {
        Ref<Material> material;
        Color authored;
        Color current;

        void Set(Color color);
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    std::array<Paint*, 6> Paints();

    Paint m_groundInside, m_interactable, m_wall, m_fence, m_decorations, m_rock;
    // Has no Paint of its own, as its wood follows the interactable colour.
    Ref<Material> m_hybridMaterial;
    // The fog is no material, so its original and present colours are kept separately.
    Color m_defaultFogColor;
    Color m_fogColor;
};
