#include "world/defences/turret_holder.h"

#include "combat/player/is_player.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "screens/upgrades/turret_upgrade_button.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret.h"
#include "world/defences/turret_stats.h"

REGISTER_COMPONENT(TurretHolder);

namespace {

/// The panel steps aside for this long, so that the new turret is seen.
constexpr float kReopenSeconds = 1;

} // namespace

int TurretHolder::LevelAbove(const Component& part) {
    const Ref<TurretHolder> holder = part.GetComponentInParent<TurretHolder>();
    return holder ? holder->SavedLevel() : 0;
}

int TurretHolder::SavedLevel() const {
    return std::max(Shortcuts::SaveData().TurretLevel[UniqueId()], 0);
}

void TurretHolder::SpawnTurret() {
    if (m_currentTurret)
        return;
    m_currentTurret = Instantiate(TemplateOfLevel(m_turretTemplates), Owner());
    Raise(*m_currentTurret, m_turretRotationAngle);
}

void TurretHolder::SetUpTurret() {
    SpawnTurret();
    if (IsAtLastLevel())
        RemoveCircle(false);
}

void TurretHolder::UpgradeTurret(int price) {
    m_currentTurret->StopFire();
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), static_cast<float>(price));
    m_currentLevel = Shortcuts::SaveData().TurretLevel[UniqueId()] = SavedLevel() + 1;
    Report("Upgraded", fmt::format(":{}", m_currentLevel + 1));
    OnPlayerExit();
    Replace(*m_currentTurret, [this] {
        m_currentTurret = nullptr;
        SpawnTurret();
    });

    if (IsAtLastLevel()) {
        RemoveCircle(true);
        Report("Fully_Upgraded");
        return;
    }
    m_reopenTime = Time::Now() + kReopenSeconds;
}

void TurretHolder::Describe(Fields& fields) {
    DefenderHolder::Describe(fields);
    fields.Optional("m_turretRotationAngle", m_turretRotationAngle);
    fields.Required("m_turretType", m_turretType);
    fields.Required("m_weaponType", m_weaponType);
    fields.Required("m_turretTemplates", m_turretTemplates);
}

void TurretHolder::OnCreate() {
    DefenderHolder::OnCreate();
    if (Shortcuts::SaveData().TurretLevel.emplace(UniqueId(), 0).second) {
        Log::Info("Testing Save id:{}", UniqueId());
        Report("Unlocked");
    }
    m_currentLevel = SavedLevel();
    SpawnTurret();
}

void TurretHolder::OnStart() {
    DefenderHolder::OnStart();
    GameParametersParser::FollowTurretValues({this, &TurretHolder::SetUpTurret});
}

void TurretHolder::OnTriggerEnter(Collider& other) {
    if (IsPlayer(other))
        m_reopenTime.reset();
    DefenderHolder::OnTriggerEnter(other);
}

void TurretHolder::OnTriggerStay(Collider& other) {
    // He may have opened another screen meanwhile. The panel comes back once that has gone.
    if (m_reopenTime && Time::Now() >= *m_reopenTime && IsPlayer(other) && LobbyFloor::IsPlayerFree()) {
        m_reopenTime.reset();
        Reopen();
    }
    DefenderHolder::OnTriggerStay(other);
}

void TurretHolder::OnGameStart(EGameState newState, EGameState oldState) {
    m_reopenTime.reset();
    DefenderHolder::OnGameStart(newState, oldState);
}

void TurretHolder::OnPlayerEnter() {
    if (const Ref<UIView> view = UIViewManager::ShowView(m_upgradeScreenName))
        view->GetComponentInChildren<TurretUpgradeButton>()->Setup(this, false);
}

bool TurretHolder::IsAtLastLevel() const {
    return m_currentLevel >= TurretStats::Of(m_turretType).LastLevel();
}

void TurretHolder::Report(std::string_view what, std::string_view detail) const {
    const std::string event = fmt::format("Turret_{}:{}{}:{}", what, EnumName(m_turretType), detail,
                                          Shortcuts::LevelManager().CurrentLevelIndex());
    DaskoTolva::Bridge().TrackDesignEvent(event, 0);
    Log::Info("Analytics {}", event);
}
