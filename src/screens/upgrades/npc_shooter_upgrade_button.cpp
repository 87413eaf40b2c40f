#include "screens/upgrades/npc_shooter_upgrade_button.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/defences/npc_shooter_holder.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(NPCShooterUpgradeButton);

void NPCShooterUpgradeButton::Describe(Fields& fields) {
    UpgradeButton::Describe(fields);
    fields.Required("m_portrait", m_portrait);
    fields.Operation("FreeUpgrade", this, &NPCShooterUpgradeButton::FreeUpgrade);
}

void NPCShooterUpgradeButton::Setup(const Ref<NPCShooterHolder>& currentHolder, bool canGetFreeUpgrade) {
    m_currentHolder = currentHolder;
    m_canGetFreeUpgrade = canGetFreeUpgrade;
    Refresh();
}

void NPCShooterUpgradeButton::Refresh() {
    if (!m_currentHolder)
        return;
    UpgradeButton::Refresh();
    m_portrait->SetSprite(m_currentHolder->Portrait());
}

int NPCShooterUpgradeButton::GetUpgradeLevel() {
    const auto& levels = Shortcuts::SaveData().NPCShooterLevel;
    const auto level = m_currentHolder ? levels.find(m_currentHolder->UniqueId()) : levels.end();
    return level != levels.end() ? level->second : 0;
}

int NPCShooterUpgradeButton::GetUpgradePrice() {
    return FormulaOf(Shortcuts::GameParameters().NPCLevelUpgradePriceFormula)
        .Set("level", GetUpgradeLevel())
        .Set("upgrade_mult", Shortcuts::Get<WorldManager>()->GetCoinMultiplier())
        .EvaluateInt();
}

EUpgradePurchaseResponse NPCShooterUpgradeButton::CanUpgrade() {
    if (!m_currentHolder ||
        GetUpgradeLevel() >= Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->MaxNPCShooterLevel)
        return EUpgradePurchaseResponse::MAX_LEVEL;
    if (Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) < static_cast<float>(GetUpgradePrice()))
        return EUpgradePurchaseResponse::NOT_ENOUGH_MONEY;
    return EUpgradePurchaseResponse::VALID;
}

void NPCShooterUpgradeButton::OnClickAction() {
    m_currentHolder->UpgradeNPC(GetUpgradePrice());
    Refresh();
}

void NPCShooterUpgradeButton::FreeUpgrade() {
    if (CanUpgrade() != EUpgradePurchaseResponse::MAX_LEVEL)
        m_currentHolder->UpgradeNPC(0);
    m_canGetFreeUpgrade = false;
    Refresh();
}
