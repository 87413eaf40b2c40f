/*
 * Dresses the player and keeps the save in step with what is worn and owned. On creation the saved
 * skin is applied, and later changes take the same path through `ApplySkin`, which sets the model
 * and material, unlocks the skin, saves it and then tells the listeners. The looks come from
 * `PlayerSkinReference`, which must therefore be created first. The bonus getters read the worn
 * skin from the save at each call, so nothing has to be updated when it changes.
 */
#include "economy/skins/player_skin.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin_reference.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/model_renderer.h"
#include "services/analytics/analytic_manager.h"

// After the PlayerSkinReference, which holds the skins.
REGISTER_COMPONENT(PlayerSkin, -1);

using enum EPlayerSkinType;

namespace {

bool IsWearing(std::initializer_list<EPlayerSkinType> skins) {
    return std::ranges::count(skins, Shortcuts::SaveData().CurrentPlayerSkin) > 0;
}

const GameParameterList& Parameters() {
    return Shortcuts::GameParameters();
}

} // namespace

void PlayerSkin::Describe(Fields& fields) {
    fields.Required("m_skinnedMeshRenderer", m_skinnedMeshRenderer);
}

void PlayerSkin::OnCreate() {
    Shortcuts::InitSingleton(this);
    // This is a full `ApplySkin`, so a mere start also raises `OnPlayerSkinChanged` and tracks an
    // equip event.
    ApplySkin(Shortcuts::SaveData().CurrentPlayerSkin);
}

void PlayerSkin::OnUpdate() {
    AdvanceShaderTime(*m_skinnedMeshRenderer);
}

EPlayerSkinCategory PlayerSkin::GetSkinCategory(EPlayerSkinType playerSkinType) {
    // An empty name means that the number matches no enumerator. The range test below would
    // otherwise put any large number among the skins with a body.
    if (EnumName(playerSkinType).empty())
        throw std::out_of_range(fmt::format("playerSkinType: {} is no skin", static_cast<int>(playerSkinType)));
    // The category depends on the order of the enum: from `CYBORG` through `VIP`, and from
    // `KNIGHT` onwards. A skin appended at the end counts as `MESH` and so needs a model of its
    // own; a colour skin there would need a change here.
    const bool hasOwnBody = (playerSkinType >= CYBORG && playerSkinType <= VIP) || playerSkinType >= KNIGHT;
    return hasOwnBody ? EPlayerSkinCategory::MESH : EPlayerSkinCategory::COLOR;
}

void PlayerSkin::ApplySkinToRenderer(ModelRenderer& renderer, EPlayerSkinType type) {
    const PlayerSkinReference& skins = *Shortcuts::Get<PlayerSkinReference>();
    const auto index = static_cast<std::size_t>(type);
    // Only the model depends on the category. The list of materials covers skins of both
    // categories, so it is read with the same index either way.
    renderer.SetModel(GetSkinCategory(type) == EPlayerSkinCategory::MESH ? skins.PlayerMeshSkinMeshes.at(index)
                                                                         : skins.PlayerColorSkinBaseMesh);
    renderer.SetMaterial(skins.PlayerColorSkinMaterials.at(index));
}

void PlayerSkin::AdvanceShaderTime(ModelRenderer& renderer) {
    static const ShaderProperty kUnscaledTime("_UnscaledTime");
    const auto& animated = Shortcuts::Get<PlayerSkinReference>()->PlayerColorSkinRequiresShaderUnscaledTime;
    // The worn skin decides this, not what the given renderer shows. For a skin that is not
    // animated the value is removed, so that no time from an earlier skin lingers on the renderer.
    if (std::ranges::count(animated, Shortcuts::SaveData().CurrentPlayerSkin) > 0)
        renderer.Values().SetFloat(kUnscaledTime, Time::UnscaledNow());
    else
        renderer.Values().Remove(kUnscaledTime);
}

void PlayerSkin::ApplySkin(EPlayerSkinType type) {
    ApplySkinToRenderer(*m_skinnedMeshRenderer, type);
    // Listeners of the unlock event still find the previous skin in the save, since
    // `CurrentPlayerSkin` is written after it.
    UnlockSkin(type);
    // This must precede `OnPlayerSkinChanged`, whose listeners read the worn skin from the save.
    Shortcuts::SaveData().CurrentPlayerSkin = type;
    OnPlayerSkinChanged(type);
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(fmt::format("PlayerSkin:Equip:{0}", EnumName(type)));
}

void PlayerSkin::UnlockSkin(EPlayerSkinType type) {
    auto& records = Shortcuts::SaveData().PlayerSkinData;
    const auto record = records.find(type);
    // `std::exchange` marks the skin as unlocked and returns the former state, so the event and
    // the tracking happen only when a locked skin opens. A type without a record is ignored.
    if (record == records.end() || std::exchange(record->second.Unlocked, true))
        return;
    OnPlayerSkinUnlocked(type);
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        fmt::format("PlayerSkin:Unlock:{0}", EnumName(type)),
        static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex()));
}

// The worn skin stays on even if it is the one being locked. A type without a record throws
// `std::out_of_range`.
void PlayerSkin::LockSkin(EPlayerSkinType type) {
    Shortcuts::SaveData().PlayerSkinData.at(type).Unlocked = false;
}

float PlayerSkin::GetCoinMultiplier() const {
    // 1 leaves a product unchanged, so the multipliers return it for skins without that bonus.
    return IsWearing({PIRATE, AGENT}) ? Parameters().PirateSkinCoinMultiplier.Value() : 1;
}

float PlayerSkin::GetDamageMultiplier() const {
    // `VIP` has parameters of its own for damage and fire rate, and is the one skin here with two
    // bonuses.
    if (IsWearing({VIP}))
        return Parameters().VIPSkinDamageMultiplier;
    return IsWearing({RAMBO, WIZARD, SUPER_HERO}) ? Parameters().SoldierSkinDamageMultiplier.Value() : 1;
}

float PlayerSkin::GetFireRateMultiplier() const {
    if (IsWearing({VIP}))
        return Parameters().VIPSkinFireRateMultiplier;
    return IsWearing({NINJA, MONKEY}) ? Parameters().NinjaSkinFireRateMultiplier.Value() : 1;
}

float PlayerSkin::GetSpeedMultiplier() const {
    return IsWearing({FUTURISTIC_FEMALE, ALIEN}) ? Parameters().FuturisticFemaleSkinSpeedMultiplier.Value() : 1;
}

int PlayerSkin::GetAdditionalHealth() const {
    // Health is added and not multiplied, so no bonus is 0 here and not 1.
    return IsWearing({CYBORG, KNIGHT}) ? Parameters().CyborgSkinAdditionalHealth.Value() : 0;
}
