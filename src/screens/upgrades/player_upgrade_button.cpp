#include "screens/upgrades/player_upgrade_button.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(PlayerUpgradeButton);
REGISTER_COMPONENT(PlayerUpgradeList);

namespace {

constexpr float kBarSeconds = 0.25f;

UpgradeSystem& Upgrades() {
    return *Shortcuts::Get<UpgradeSystem>();
}

} // namespace

void PlayerUpgradeButton::Describe(Fields& fields) {
    UpgradeButton::Describe(fields);
    fields.Required("m_upgradeType", m_upgradeType);
    fields.Required("m_button", m_button);
    fields.Required("m_icon", m_icon);
    fields.Required("m_titleText", m_titleText);
    fields.Required("m_levelBar", m_levelBar);
    fields.Required("m_upgradeFX", m_upgradeFX);
    fields.Operation("FreeUpgrade", this, &PlayerUpgradeButton::FreeUpgrade);
}

void PlayerUpgradeButton::OnCreate() {
    UpgradeButton::OnCreate();
    m_isUpgradeLockable = true;
    m_icon->SetSprite(Upgrades().DefinitionOf(m_upgradeType).Icon);
    m_titleText->SetKey(UpgradeSystem::NameKeyOf(m_upgradeType));
    Upgrades().OnUpgrade.Add(this, &PlayerUpgradeButton::OnUpgrade);
}

void PlayerUpgradeButton::OnShow() {
    m_barTween.Kill();
    m_levelBar->SetFillAmount(Progress());
    if (!Upgrades().isUpgradeLocked)
        return UpgradeButton::OnShow();
    Log::Info("Set Disabled Button");
    FadeBackground(m_blockedUpgradeButtonColor);
    m_button->SetInteractable(false);
    Refresh();
}

void PlayerUpgradeButton::OnHidden() {
    // Whether or not upgrades are still locked: the room may have been bought while the panel was open.
    m_button->SetInteractable(true);
    UpgradeButton::OnHidden();
}

void PlayerUpgradeButton::Refresh() {
    UpgradeButton::Refresh();
    if (!GetUIView()->IsVisible())
        return;
    m_barTween.Kill();
    m_barTween = Tween::Property(m_levelBar, &Image::FillAmount, &Image::SetFillAmount, Progress(), kBarSeconds);
}

float PlayerUpgradeButton::Progress() {
    return static_cast<float>(GetUpgradeLevel() + 1) /
           static_cast<float>(Upgrades().GetUpgradeMaxLevel(m_upgradeType) + 1);
}

void PlayerUpgradeButton::OnUpgrade(EUpgradeType type) {
    if (type != m_upgradeType || !GetUIView()->IsVisible())
        return;
    m_upgradeFX->Play();
    Refresh();
}

int PlayerUpgradeButton::GetUpgradePrice() {
    return Upgrades().GetUpgradePrice(m_upgradeType);
}

EUpgradePurchaseResponse PlayerUpgradeButton::CanUpgrade() {
    return Upgrades().CanUpgrade(m_upgradeType);
}

int PlayerUpgradeButton::GetUpgradeLevel() {
    return Upgrades().GetUpgradeLevel(m_upgradeType);
}

void PlayerUpgradeButton::OnClickAction() {
    Upgrades().Upgrade(m_upgradeType, false);
}

void PlayerUpgradeButton::FreeUpgrade() {
    Upgrades().Upgrade(m_upgradeType, true);
    m_canGetFreeUpgrade = false;
    Refresh();
}

void PlayerUpgradeList::OnShow() {
    for (const Ref<Object>& card : Owner().Children()) {
        const Ref<PlayerUpgradeButton> button = card->GetComponentInChildren<PlayerUpgradeButton>(Inactive::Include);
        card->SetActive(Upgrades().GetUpgradeMaxLevel(button->UpgradeType()) > 0);
    }
}
