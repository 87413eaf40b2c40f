#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

#include <optional>

class Material;
class Model;
class Texture;

/// What is authored of a skin's swatch in the skin screens.
struct SkinPreviewInput {
    ::Gradient Gradient;
    Ref<::Texture> Texture; ///< Takes the gradient's place.
    Ref<Material> UIMaterial;
    std::string UINameKey;

    void Describe(Fields& fields);
};

/// A skin's swatch, ready to show.
struct SkinPreviewOutput {
    Sprite Figure;          ///< A still of the player in that skin.
    Ref<::Texture> Texture; ///< Its colours, for a backdrop.
    Ref<::Material> Material;
    Ref<::Material> MaterialWithPlayer; ///< The same with its icon showing.
};

/// The catalogue of skins: how each looks and how it is obtained. It also gives a save its first skins. The lists are
/// indexed by `EPlayerSkinType`, unless they hold skin types.
class PlayerSkinReference : public Component {
public:
    enum class UnlockConditionType { NONE, PREMIUM, DAILY_MISSION, DAILY_REWARD, ACHIEVEMENT, RANDOM };

    /// Of all skins, whatever their category.
    std::vector<Ref<Material>> PlayerColorSkinMaterials;
    std::vector<Ref<Model>> PlayerMeshSkinMeshes;
    std::vector<EPlayerSkinType> PlayerColorSkinRequiresShaderUnscaledTime;
    Ref<Model> PlayerColorSkinBaseMesh;
    std::vector<EPlayerSkinType> InventoryPlayerSkinOrder;
    std::vector<UnlockConditionType> PlayerSkinObtentionType;

    std::vector<SkinPreviewOutput> SkinPreviewTextures;
    std::vector<EPlayerSkinType> RandomSkinsToUnlock;

    const std::vector<SkinPreviewInput>& SkinPreview() const { return m_skinPreview; }
    /// One of the random skins that is still locked, if any is.
    std::optional<EPlayerSkinType> GetRandomUnlockableSkin() const;
    /// Does something only the first time in a save.
    void SetDefaultSkin();

private:
    /// All that is authored of one skin; the lists are made from these.
    struct Entry {
        Ref<Material> material;
        Ref<Model> model;
        UnlockConditionType obtention = UnlockConditionType::NONE;
        SkinPreviewInput preview;

        void Describe(Fields& fields);
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void AddSkin(EPlayerSkinType type, const Entry& entry);
    SkinPreviewOutput BuildPreview(const Entry& entry) const;

    std::map<EPlayerSkinType, Entry> m_skins;
    Sprite m_figure; ///< The pose and outline that all figures share.
    std::vector<SkinPreviewInput> m_skinPreview;
};
