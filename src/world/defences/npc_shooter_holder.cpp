#include "world/defences/npc_shooter_holder.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "screens/upgrades/npc_shooter_upgrade_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/defences/npc_shooter.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(NPCShooterHolder);

namespace {

constexpr int kLastLevelIndexWithoutOffer = 3;
constexpr float kNoOfferChance = 0.6f;

} // namespace

void NPCShooterHolder::SpawnNPC() {
    m_currentShooter = Instantiate(TemplateOfLevel(m_shooterTemplates), Owner());
    Raise(*m_currentShooter, m_shooterRotationAngle);
}

void NPCShooterHolder::UpgradeNPC(int price) {
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), static_cast<float>(price));
    m_currentLevel = ++Shortcuts::SaveData().NPCShooterLevel[UniqueId()];
    Replace(*m_currentShooter, [this] { SpawnNPC(); });
    if (IsAtLastLevel()) {
        RemoveCircle(true);
        OnPlayerExit();
    }
    if (price > 0) {
        Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink,
                                                              "soft_currency", static_cast<float>(price), "base",
                                                              "upgradeNPC");
    }
}

void NPCShooterHolder::UpdateFreeUpgradeProbability() {
    m_canGetFreeUpgrade = !IsAtLastLevel() &&
                          Shortcuts::LevelManager().CurrentLevelIndex() > kLastLevelIndexWithoutOffer &&
                          Random::Value() > kNoOfferChance;
}

const Sprite& NPCShooterHolder::Portrait() const {
    return TemplateOfLevel(m_shooterTemplates)->Portrait();
}

void NPCShooterHolder::Describe(Fields& fields) {
    DefenderHolder::Describe(fields);
    fields.Required("m_shooterTemplates", m_shooterTemplates);
    fields.Optional("m_shooterRotationAngle", m_shooterRotationAngle);
    fields.Optional("m_enableFreeUpgrade", m_enableFreeUpgrade);
}

void NPCShooterHolder::OnCreate() {
    DefenderHolder::OnCreate();
    std::erase_if(m_shooterHolders, [](const auto& holder) { return !holder || holder->Owner().IsDestroyed(); });
    for (const Ref<NPCShooterHolder>& other : m_shooterHolders) {
        if (other->UniqueId() == UniqueId())
            Log::Error("There are several NPC Shooter Holder with the same Unique ID: {}", UniqueId());
    }
    m_shooterHolders.emplace_back(this);
    m_currentLevel = Shortcuts::SaveData().NPCShooterLevel[UniqueId()];
    SpawnNPC();
}

void NPCShooterHolder::OnStart() {
    DefenderHolder::OnStart();
    if (IsAtLastLevel())
        RemoveCircle(false);
    if (m_enableFreeUpgrade) {
        Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &NPCShooterHolder::OnEnterLobby});
        UpdateFreeUpgradeProbability();
    }
}

void NPCShooterHolder::OnPlayerEnter() {
    if (const Ref<UIView> view = UIViewManager::ShowView(m_upgradeScreenName))
        view->GetComponentInChildren<NPCShooterUpgradeButton>()->Setup(this, m_canGetFreeUpgrade);
}

bool NPCShooterHolder::IsAtLastLevel() const {
    return m_currentLevel >= Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->MaxNPCShooterLevel;
}
