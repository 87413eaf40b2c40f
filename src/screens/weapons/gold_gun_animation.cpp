#include "screens/weapons/gold_gun_animation.h"

#include "combat/weapons/weapon_base.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/object_in_ui.h"

REGISTER_COMPONENT(GoldAnimationWeaponParameter);
REGISTER_COMPONENT(GoldGunAnimation);

namespace {

constexpr int kGunRenderOrder = 10001;
constexpr float kWhiteningSeconds = 3;

} // namespace

void GoldAnimationWeaponParameter::Describe(Fields& fields) {
    fields.Optional("LocalPositionOffset", LocalPositionOffset);
    fields.Optional("LocalRotationOffset", LocalRotationOffset);
    fields.Optional("LocalScaleOffset", LocalScaleOffset);
}

void GoldGunAnimation::Describe(Fields& fields) {
    fields.Required("m_gunSpawnTransform", m_gunSpawnTransform);
    fields.Optional("m_gunSpawnLocalPosition", m_gunSpawnLocalPosition);
    fields.Optional("m_gunSpawnLocalRotation", m_gunSpawnLocalRotation);
    fields.Optional("m_gunSpawnLocalScale", m_gunSpawnLocalScale);
    fields.Required("m_afterGoldUI", m_afterGoldUI);
    fields.Required("m_weaponName", m_weaponName);
    fields.Required("m_linearGradient", m_linearGradient);
    fields.Required("m_endScreenGradient", m_endScreenGradient);
    fields.Required("m_shineFX", m_shineFX);
    fields.Required("m_endShineFX", m_endShineFX);
    fields.Optional("m_shineSound", m_shineSound);
    fields.Optional("m_revealSound", m_revealSound);
    fields.Operation("PlayShineFX", this, &GoldGunAnimation::PlayShineFX);
    fields.Operation("SetGunWhite", this, &GoldGunAnimation::SetGunWhite);
    fields.Operation("OnWhiteScreen", this, &GoldGunAnimation::OnWhiteScreen);
    fields.Operation("OnClaim", this, &GoldGunAnimation::OnClaim);
}

void GoldGunAnimation::Present(WeaponType weaponType, const std::string& screenName) {
    UIViewManager::HideView(screenName, true);
    UIViewManager::GetView("GoldGunUpgradeScreen")
        ->GetComponentInChildren<GoldGunAnimation>(Inactive::Include)
        ->Show(weaponType, [screenName] { UIViewManager::ShowView(screenName, true); });
}

void GoldGunAnimation::OnCreate() {
    m_defaultGradient = m_linearGradient->GetGradient();
}

void GoldGunAnimation::Show(WeaponType weaponType, std::function<void()> onFinish) {
    m_weaponType = weaponType;
    m_onEnd = std::move(onFinish);
    GetUIView()->Show();
}

void GoldGunAnimation::OnShow() {
    InstantiateGun(m_weaponType, false);
    m_weaponName->SetTextFast(Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(m_weaponType)->UINameKey);
    m_afterGoldUI->SetActive(false);
    m_linearGradient->SetGradient(m_defaultGradient);
    m_endShineFX->Stop(ParticleStop::StopEmittingAndClear);
}

void GoldGunAnimation::InstantiateGun(WeaponType weaponType, bool golden) {
    if (m_gun)
        m_gun->Destroy();
    const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    const auto& placeholders = golden ? weapons.WeaponGoldenPlaceholders : weapons.WeaponPlaceholders;
    m_gun = Instantiate(placeholders.at(weaponType), m_gunSpawnTransform);

    const GoldAnimationWeaponParameter& offsets = *m_gun->GetComponent<GoldAnimationWeaponParameter>();
    m_gun->SetLocalPosition(m_gunSpawnLocalPosition + offsets.LocalPositionOffset);
    m_gun->SetLocalEulerAngles(m_gunSpawnLocalRotation + offsets.LocalRotationOffset);
    m_gun->SetLocalScale(m_gunSpawnLocalScale + offsets.LocalScaleOffset);
    m_gun->AddComponent<ObjectInUI>([](ObjectInUI& inUI) { inUI.SetRenderOrder(kGunRenderOrder); });
    for (Object* child : m_gun->ChildSpan()) {
        child->SetLocalPosition(Vec3(0));
        child->SetLocalRotation({});
    }
}

void GoldGunAnimation::PlayShineFX() {
    m_shineFX->Play();
    Audio::Play(m_shineSound);
}

void GoldGunAnimation::SetGunWhite() {
    for (const Ref<ModelRenderer>& renderer : m_gun->GetComponentsInChildren<ModelRenderer>()) {
        Tween::Value(renderer, 0, 1, kWhiteningSeconds,
                     [renderer](float amount) {
                         for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
                             renderer->OwnMaterial(slot)->SetFloat("_ReplacePercent", amount);
                     })
            .Ease(Ease::InQuad)
            .Unscaled();
    }
}

void GoldGunAnimation::OnWhiteScreen() {
    m_shineFX->Stop(ParticleStop::StopEmittingAndClear);
    InstantiateGun(m_weaponType, true);
    m_afterGoldUI->SetActive(true);
    m_linearGradient->SetGradient(m_endScreenGradient);
    m_endShineFX->Play();
    Audio::Play(m_revealSound);
}

void GoldGunAnimation::OnClaim() {
    GetUIView()->Hide();
    if (const auto onEnd = std::exchange(m_onEnd, nullptr))
        onEnd();
}
