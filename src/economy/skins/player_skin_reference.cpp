/*
 * Turns the authored skins into the lists that the rest of the game reads, and prepares the skin
 * records of the save. `OnCreate` walks the enum and adds each skin to the parallel lists,
 * building its preview on the way, then settles which skins start out unlocked or seen. All this
 * has to be done before `PlayerSkin` starts, since that component applies the saved skin from
 * these lists.
 */
#include "economy/skins/player_skin_reference.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/texture.h"

// The lower number puts this ahead of `PlayerSkin`, which is registered with -1.
REGISTER_COMPONENT(PlayerSkinReference, -100);

namespace {

constexpr int kGradientWidth = 64;

Ref<Texture> PaintGradient(const Gradient& gradient, const Referable* owner) {
    std::vector<std::uint8_t> bytes;
    for (int x = 0; x < kGradientWidth; ++x) {
        // The samples run from 0 to 63/64, about 0.98, so the colour at the very end of the
        // gradient is not taken.
        const Color color = gradient.Evaluate(static_cast<float>(x) / kGradientWidth);
        // Four bytes per pixel, in the order red, green, blue, alpha, make 256 bytes for the row.
        // A channel of 0.2 becomes 51; values outside 0 to 1 are clamped first, since they would
        // not fit a byte.
        for (const float channel : {color.r, color.g, color.b, color.a})
            bytes.push_back(static_cast<std::uint8_t>(Math::RoundToInt(Math::Clamp01(channel) * 255)));
    }
    const Ref<Texture> texture = Texture::Create({kGradientWidth, 1}, {}, owner);
    texture->SetPixels(bytes);
    return texture;
}

} // namespace

void SkinPreviewInput::Describe(Fields& fields) {
    fields.Optional("Gradient", Gradient);
    fields.Optional("Texture", Texture);
    fields.Optional("UIMaterial", UIMaterial);
    fields.Required("UINameKey", UINameKey);
}

void PlayerSkinReference::Entry::Describe(Fields& fields) {
    fields.Required("material", material);
    fields.Optional("model", model);
    fields.Optional("obtention", obtention);
    // The preview adds its fields to those of the entry itself, so they are authored side by side
    // and their names must not clash.
    preview.Describe(fields);
}

void PlayerSkinReference::Describe(Fields& fields) {
    fields.Required("m_skins", m_skins);
    fields.Required("m_figure", m_figure);
    fields.Optional("PlayerColorSkinRequiresShaderUnscaledTime", PlayerColorSkinRequiresShaderUnscaledTime);
    fields.Required("PlayerColorSkinBaseMesh", PlayerColorSkinBaseMesh);
    fields.Required("InventoryPlayerSkinOrder", InventoryPlayerSkinOrder);
}

void PlayerSkinReference::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Each skin is appended in enum order, which is what makes the enum value a valid index. This
    // needs values that count up from 0 without gaps. A skin missing from `m_skins` makes `at`
    // throw.
    for (const EPlayerSkinType type : EnumValues<EPlayerSkinType>())
        AddSkin(type, m_skins.at(type));

    using enum EPlayerSkinType;
    auto& records = Shortcuts::SaveData().PlayerSkinData;
    // This is written at every creation, so `PINK` is unlocked again even if a save had it locked.
    records[PINK] = {.Unlocked = true, .Seen = true};
    // These are never marked as new.
    for (const EPlayerSkinType type : {RAMBO, PIRATE, CYBORG, FUTURISTIC_FEMALE, NINJA, VIP})
        records[type].Seen = true;
    SetDefaultSkin();
}

void PlayerSkinReference::AddSkin(EPlayerSkinType type, const Entry& entry) {
    // `try_emplace` leaves an existing record alone, so progress is kept, while a skin that is new
    // to the save gets its record. `PlayerSkin::UnlockSkin` ignores types without one.
    Shortcuts::SaveData().PlayerSkinData.try_emplace(type);
    PlayerColorSkinMaterials.push_back(entry.material);
    PlayerMeshSkinMeshes.push_back(entry.model);
    PlayerSkinObtentionType.push_back(entry.obtention);
    m_skinPreview.push_back(entry.preview);
    SkinPreviewTextures.push_back(BuildPreview(entry));
    if (entry.obtention == UnlockConditionType::RANDOM)
        RandomSkinsToUnlock.push_back(type);
}

SkinPreviewOutput PlayerSkinReference::BuildPreview(const Entry& entry) const {
    const SkinPreviewInput& input = entry.preview;
    SkinPreviewOutput output;
    output.Figure = m_figure;
    // A skin without a model is a material on the shared body, so its figure uses that body.
    output.Figure.still.model = entry.model ? entry.model : PlayerColorSkinBaseMesh;
    output.Figure.still.material = entry.material;
    output.Texture = input.Texture ? input.Texture : PaintGradient(input.Gradient, this);
    output.Material = input.UIMaterial;
    if (input.UIMaterial) {
        // The icon is switched on in a copy, because `Material` in the same output shares the
        // authored one and must stay without it.
        output.MaterialWithPlayer = input.UIMaterial->Copy(this);
        output.MaterialWithPlayer->SetFloat("_IconAlpha", 1);
    }
    return output;
}

void PlayerSkinReference::SetDefaultSkin() {
    GameSaveData& save = Shortcuts::SaveData();
    // The flag is set and tested in one step, so later starts keep the skin that the player has
    // chosen.
    if (std::exchange(save.DefaultSkinSet, true))
        return;
    save.PlayerSkinData[EPlayerSkinType::DEFAULT] = {.Unlocked = true, .Seen = true};
    save.CurrentPlayerSkin = EPlayerSkinType::DEFAULT;
}

std::optional<EPlayerSkinType> PlayerSkinReference::GetRandomUnlockableSkin() const {
    // A copy, so that removing the owned skins leaves the catalogue's list whole.
    std::vector<EPlayerSkinType> locked = RandomSkinsToUnlock;
    std::erase_if(locked, [](EPlayerSkinType type) { return Shortcuts::SaveData().PlayerSkinData[type].Unlocked; });
    if (locked.empty())
        return std::nullopt;
    return locked[Random::Range(0, static_cast<int>(locked.size()))];
}
