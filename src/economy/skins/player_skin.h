#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class ModelRenderer;

/// A material on the shared body, or a body of its own.
enum class EPlayerSkinCategory { COLOR, MESH };

/// What the player wears and owns of the skins, and the bonus of the one that is worn.
class PlayerSkin : public Component {
public:
    Event<EPlayerSkinType> OnPlayerSkinChanged;
    Event<EPlayerSkinType> OnPlayerSkinUnlocked;

    /// Throws `std::out_of_range` for a value that names no skin.
    static EPlayerSkinCategory GetSkinCategory(EPlayerSkinType playerSkinType);
    /// Dresses any body; nothing is saved or unlocked.
    static void ApplySkinToRenderer(ModelRenderer& renderer, EPlayerSkinType type);
    /// Keeps the pattern of an animated skin moving through a pause. Called every frame for each body.
    static void AdvanceShaderTime(ModelRenderer& renderer);

    /// Wears it, and unlocks it if need be.
    void ApplySkin(EPlayerSkinType type);
    void UnlockSkin(EPlayerSkinType type);
    void LockSkin(EPlayerSkinType type);

    float GetCoinMultiplier() const;
    float GetDamageMultiplier() const;
    float GetFireRateMultiplier() const;
    float GetSpeedMultiplier() const;
    int GetAdditionalHealth() const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    Ref<ModelRenderer> m_skinnedMeshRenderer;
};
