#include "screens/common/player_appearance_replicator.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "economy/skins/player_skin_replicator.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/widgets/object_in_ui.h"

REGISTER_COMPONENT(PlayerAppearanceReplicator);

namespace {

constexpr int kUiLayer = 5;
constexpr int kEffectOrder = 501;
constexpr int kWeaponOrder = 502;
constexpr float kPopSeconds = 0.3f;
constexpr float kPunchShare = 0.2f;
constexpr float kMakeRoomSeconds = 0.2f;

void PutBehindWeapon(Renderer& effect) {
    effect.sortingLayer = SortingLayer::Ui;
    effect.sortingOrder = kEffectOrder;
}

} // namespace

void PlayerAppearanceReplicator::Describe(Fields& fields) {
    fields.Required("m_characterTransform", m_characterTransform);
    fields.Required("m_animator", m_animator);
    fields.Required("m_weaponLeftTransform", m_weaponLeftTransform);
    fields.Required("m_weaponRightTransform", m_weaponRightTransform);
    fields.Required("m_playerSkinReplicator", m_playerSkinReplicator);
    fields.Required("m_objectInUI", m_objectInUI);
    fields.Optional("m_replicatePlayerSkin", m_replicatePlayerSkin);
    fields.Optional("m_replicateWeapon", m_replicateWeapon);
}

void PlayerAppearanceReplicator::OnShow() {
    // A view may be shown again before it has finished hiding.
    StopListening();
    if (m_replicateWeapon) {
        Shortcuts::Get<PlayerController>()->OnSwitchWeapon.Add(this, &PlayerAppearanceReplicator::Refresh);
        SpawnWeapon(Shortcuts::SaveData().CurrentWeapon);
        WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
        weapons.OnWeaponGoldenUp.Add(this, &PlayerAppearanceReplicator::WeaponGoldenUp);
        weapons.OnWeaponGoldenDown.Add(this, &PlayerAppearanceReplicator::WeaponGoldenDown);
        weapons.OnWeaponUpgraded.Add(this, &PlayerAppearanceReplicator::OnWeaponUpgraded);
    }
    if (m_replicatePlayerSkin) {
        Shortcuts::Get<PlayerSkin>()->OnPlayerSkinChanged.Add(this, &PlayerAppearanceReplicator::OnPlayerSkinChanged);
        ApplySkin(Shortcuts::SaveData().CurrentPlayerSkin);
    }
}

void PlayerAppearanceReplicator::OnHidden() {
    StopListening();
}

void PlayerAppearanceReplicator::StopListening() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnSwitchWeapon.RemoveAll(this);
    if (const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>()) {
        weapons->OnWeaponGoldenUp.RemoveAll(this);
        weapons->OnWeaponGoldenDown.RemoveAll(this);
        weapons->OnWeaponUpgraded.RemoveAll(this);
    }
    if (const Ref<PlayerSkin> skin = Shortcuts::Get<PlayerSkin>())
        skin->OnPlayerSkinChanged.RemoveAll(this);
}

void PlayerAppearanceReplicator::ApplySkin(EPlayerSkinType type) {
    m_playerSkinReplicator->ApplySkin(type);
    m_objectInUI->Refresh();
}

void PlayerAppearanceReplicator::SpawnWeapon(WeaponType type) {
    if (m_currentWeapon)
        m_currentWeapon->WeaponObject().Destroy();
    const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>();
    m_currentWeapon = weapons->CreateInHand(type, m_weaponLeftTransform, m_weaponRightTransform);
    m_animator->SetController(weapons->AnimatorForWeapon.at(m_currentWeapon->WeaponAnimationType()));

    Object& weapon = m_currentWeapon->WeaponObject();
    weapon.AddComponent<ObjectInUI>()->SetRenderOrder(kWeaponOrder);
    SetLayerRecursively(weapon, kUiLayer);
    if (Shortcuts::SaveData().AllWeaponData[type].IsGolden)
        FixGoldFX();
    PopWeapon();
    m_currentWeapon->Setup(this, Shortcuts::Get<PlayerController>());
    m_currentWeapon->TryMakeGolden();
    MakeRoomFor(*m_currentWeapon);

    // Its pilot flame burns even here.
    if (type == WeaponType::FLAME_THROWER) {
        for (const Ref<ParticleSystem>& flame : weapon.GetComponentsInChildren<ParticleSystem>())
            PutBehindWeapon(*flame);
    }
}

void PlayerAppearanceReplicator::MakeRoomFor(const WeaponBase& weapon) {
    if (!m_originalCharacterPosition)
        m_originalCharacterPosition = m_characterTransform->LocalPosition();
    m_characterTween.Kill();
    m_characterTween =
        Tween::LocalPosition(m_characterTransform, *m_originalCharacterPosition + weapon.InventoryCharacterOffset(),
                             kMakeRoomSeconds)
            .Ease(Ease::OutCubic)
            .Unscaled();
}

bool PlayerAppearanceReplicator::IsShowing(WeaponType type) const {
    return m_currentWeapon && m_currentWeapon->WeaponType() == type;
}

void PlayerAppearanceReplicator::PopWeapon() {
    // Finished first, or a size from the middle of the last flourish would stay for good.
    m_weaponTween.Complete();
    Object& weapon = m_currentWeapon->WeaponObject();
    m_weaponTween = Tween::Scale(weapon, weapon.LocalScale(), kPopSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}

void PlayerAppearanceReplicator::OnWeaponUpgraded(WeaponType type) {
    if (!IsShowing(type))
        return;
    m_weaponTween.Complete();
    Object& weapon = m_currentWeapon->WeaponObject();
    m_weaponTween = Tween::PunchScale(weapon, weapon.LocalScale() * kPunchShare, kPopSeconds, 1).Unscaled();
}

void PlayerAppearanceReplicator::WeaponGoldenUp(WeaponType type) {
    if (!IsShowing(type))
        return;
    m_currentWeapon->MakeGolden();
    FixGoldFX();
    PopWeapon();
    m_currentWeapon->GetComponent<ObjectInUI>()->Refresh();
}

void PlayerAppearanceReplicator::WeaponGoldenDown(WeaponType type) {
    if (!IsShowing(type))
        return;
    m_currentWeapon->MakeNotGolden();
    PopWeapon();
    m_currentWeapon->GetComponent<ObjectInUI>()->Refresh();
    if (const Ref<ParticleSystem>& sparkle = m_currentWeapon->GoldVFX())
        sparkle->Stop();
}

void PlayerAppearanceReplicator::FixGoldFX() {
    const Ref<ParticleSystem> sparkle = m_currentWeapon->GoldVFX();
    if (!sparkle)
        return;
    sparkle->SetUnscaledTime(true);
    PutBehindWeapon(*sparkle);
    if (!sparkle->IsEmitting())
        sparkle->Play();
}
