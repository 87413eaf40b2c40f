/*
 * Keeps a door's health, its planks and the zombies attacking it in step with each other. Blows
 * lower the health and break planks as it passes evenly spaced thresholds; at zero the collider
 * goes off and the attackers run on. Repairs by touch, by upgrade or after a game over all go
 * through `Repair`, which restores everything at once. The trigger callbacks maintain the list of
 * attackers, while the game state callbacks look after the icon and the health bar. Creation
 * registers the door with the systems it listens to, and disabling undoes that.
 */
#include "world/base/barricade.h"

#include "combat/effects/return_to_pool.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/util/application_helper.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/platform/haptics.h"
#include "screens/upgrades/repair_barricade_lobby_button.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/widgets/health_bar.h"
#include "world/base/barricade_manager.h"
#include "world/base/shatter_plank.h"
#include "world/navigation/waypoint.h"

REGISTER_COMPONENT(Barricade);

namespace {

using EZombieState = ZombieInfo::EZombieState;

// For each half of a swap: the old visual shrinks for 0.3 s, then the new one grows for 0.3 s.
constexpr float kSwapSeconds = 0.3f;
constexpr float kPlankRegrowthStagger = 0.1f;
constexpr int kFirstPlankSemitones = -4;
const Vec3 kHealthBarOffset{0, 4.5f, -1};

BarricadeManager& Manager() {
    return *Shortcuts::Get<BarricadeManager>();
}

void RefreshRepairButton() {
    if (const Ref<RepairBarricadeLobbyButton> button = Shortcuts::Get<RepairBarricadeLobbyButton>())
        button->Refresh(false);
}

} // namespace

void Barricade::Describe(Fields& fields) {
    fields.Optional("barricadeID", barricadeID);
    fields.Required("m_outsideWaypoint", m_outsideWaypoint);
    fields.Required("m_barricadeCollider", m_barricadeCollider);
    fields.Optional("m_plankHitSound", m_plankHitSound);
    fields.Optional("m_plankBreakSound", m_plankBreakSound);
    fields.Required("m_repairIcon", m_repairIcon);
    fields.Optional("m_barricadeVisual", m_barricadeVisual);
    fields.Optional("m_isBonusLevel", m_isBonusLevel);
}

void Barricade::OnCreate() {
    if (m_isBonusLevel) {
        SetEnabled(false);
        return;
    }
    // Must be known before `RefreshVisual`, which ends in a repair up to this maximum.
    m_maxHealth = Manager().GetBarricadeMaxHealth();
    RefreshVisual(false);

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &Barricade::OnGameStart});
    states.RegisterOnExitState(EGameState::GAMEOVER, {this, &Barricade::OnGameOverExit});
    states.RegisterOnExitState(EGameState::INGAME, {this, &Barricade::OnGameEnd});
    Manager().Barricades.emplace_back(this);
    Shortcuts::Get<UpgradeSystem>()->OnUpgrade.Add(this, &Barricade::OnUpgrade);
}

void Barricade::OnDisable() {
    OnDisableBarricade();
    if (ApplicationHelper::IsQuitting())
        return;
    RefreshRepairButton();
    ReturnHealthBar();
    // `Manager()` would dereference a missing manager, so each system is looked up and tested here
    // instead.
    if (const Ref<BarricadeManager> manager = Shortcuts::Get<BarricadeManager>())
        std::erase(manager->Barricades, Ref<Barricade>(this));
    if (const Ref<UpgradeSystem> upgrades = Shortcuts::Get<UpgradeSystem>())
        upgrades->OnUpgrade.Remove(this, &Barricade::OnUpgrade);
    if (const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>()) {
        states->UnregisterOnEnterState(EGameState::INGAME, {this, &Barricade::OnGameStart});
        states->UnregisterOnExitState(EGameState::GAMEOVER, {this, &Barricade::OnGameOverExit});
        states->UnregisterOnExitState(EGameState::INGAME, {this, &Barricade::OnGameEnd});
    }
}

Vec3 Barricade::GetHealthBarPosition() const {
    return Position() + kHealthBarOffset;
}

int Barricade::GetHealthSegmentToDisplay() const {
    return Math::RoundToInt(m_maxHealth);
}

void Barricade::OnGameStart() {
    m_repairIcon->SetActive(false);
}

void Barricade::OnGameEnd() {
    // Nobody would come to mend it, and so to take the bar away.
    if (!CanBeRepaired())
        ReturnHealthBar();
    if (!Shortcuts::GameParameters().BarricadeRepairAuto && m_plankIndex != 0)
        m_repairIcon->SetActive(true);
}

void Barricade::OnGameOverExit(EGameState newState, EGameState /*oldState*/) {
    // Only the way back to the lobby can mend the door here; any other exit leaves the damage.
    if (newState == EGameState::LOBBY && Shortcuts::GameParameters().RepairBarricadeRepairOnGameOver)
        Repair(true);
}

void Barricade::OnUpgrade(EUpgradeType type) {
    if (type != EUpgradeType::BARRICADE_HEALTH)
        return;
    m_maxHealth = Manager().GetBarricadeMaxHealth();
    RefreshVisual(true);
}

void Barricade::RefreshVisual(bool playTween) {
    // Finishes a swap still under way, so that its callback destroys the visual being replaced
    // before the sequence is overwritten.
    m_refreshVisualSequence.Complete();
    m_refreshVisualSequence = Tween::Sequence(this);
    const float seconds = playTween ? kSwapSeconds : 0;
    if (const Ref<Object> old = m_barricadeVisual) {
        m_refreshVisualSequence.Append(Tween::Scale(old, 0, seconds).Ease(Ease::InBack)).AppendCallback([old] {
            old->Destroy();
        });
    }
    m_barricadeVisual = Instantiate(Manager().GetVisualTemplate(), Owner());
    m_refreshVisualSequence.Append(
        Tween::Scale(m_barricadeVisual, m_barricadeVisual->LocalScale(), seconds).From(0).Ease(Ease::OutBack));

    // From here on the old visual's planks no longer count, so `Repair` has to rebuild the health,
    // thresholds and index that went with them. This is why an upgrade also heals the door fully.
    m_planks = m_barricadeVisual->GetComponentsInChildren<ShatterPlank>();
    Repair(false);
}

void Barricade::RefreshHealthThresholds() {
    m_healthBreakThresholds.clear();
    // Four planks and 100 health give 0, 25, 50 and 75. The last entry is the next to be reached,
    // so the first plank goes at 75 and the last at 0.
    for (std::size_t plank = 0; plank < m_planks.size(); ++plank)
        m_healthBreakThresholds.push_back(static_cast<float>(plank) / static_cast<float>(m_planks.size()) * m_health);
}

void Barricade::TakeDamage(float amount) {
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME || m_isDestroyed || m_healthBreakThresholds.empty())
        return;
    if (Shortcuts::LevelManager().CurrentLevelIndex() >= 1)
        m_health -= amount;
    if (!m_healthBar && Shortcuts::GameParameters().EnableBarricadeHealthBar)
        m_healthBar = HealthBar::AttachTo(this, Shortcuts::Get<MasterPoolReference>()->BarricadeHealthBar);

    // However hard the blow, it breaks one plank at most.
    ShatterPlank& plank = *m_planks[m_plankIndex];
    // From 100 health with four planks, a blow of 60 leaves 40 and breaks the first plank (40 <=
    // 75). A following blow of 5 leaves 35 and breaks the second (35 <= 50), so the planks catch
    // up one blow at a time.
    if (m_health <= m_healthBreakThresholds.back())
        BreakPlank(plank);
    else
        ShowHit(plank.Position());
    if (m_health <= 0)
        GiveWay();
}

void Barricade::BreakPlank(ShatterPlank& plank) {
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->WallBreakFX, plank.Position());
    Audio::PlayAt(m_plankBreakSound, plank.Position());
    plank.Break();
    // Both move together: `m_plankIndex` plus the number of thresholds stays equal to the number
    // of planks, which keeps the index in range while a threshold is left.
    ++m_plankIndex;
    m_healthBreakThresholds.pop_back();
}

void Barricade::ShowHit(Vec3 position) {
    const Vec3 offset{Random::Range(-1.0f, 1.0f), 0, -0.3f};
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->WallPunchFX, position + offset,
                     Math::LookRotation(-Owner().Forward()));
    Audio::PlayAt(m_plankHitSound, position);
}

void Barricade::GiveWay() {
    ReturnHealthBar();
    m_barricadeCollider->SetEnabled(false);
    // Set before any zombie is sent on, so that the trigger callbacks leave alone those that now
    // pass through.
    m_isDestroyed = true;

    DropDeadAttackers();
    // The member is emptied first and the loop below walks a local list, so a state change that
    // touches `m_attackers` cannot disturb it.
    const std::vector<ZombiePtr> attackers = std::exchange(m_attackers, {});
    // Level 3, wave 2 and the ID "A" give "Doors_breached:3:2:A". The wave is that of the attacker
    // that has been in the list longest, or 0 if none is left.
    const std::string report = fmt::format("Doors_breached:{}:{}:{}", Shortcuts::LevelManager().CurrentLevelIndex(),
                                           attackers.empty() ? 0 : attackers.front()->WaveIndex, barricadeID);
    DaskoTolva::Bridge().TrackDesignEvent(report, 0);
    Log::Info("Analytics {}", report);
    for (auto attacker = attackers.rbegin(); attacker != attackers.rend(); ++attacker)
        (*attacker)->ChangeState(EZombieState::RUN);
}

void Barricade::DropDeadAttackers() {
    // Dying takes a zombie out of the trigger without an exit, and its object may be another's by now.
    std::erase_if(m_attackers, [](const ZombiePtr& zombie) { return zombie->IsDead() || zombie->IsDespawned(); });
}

void Barricade::OnTriggerEnter(Collider& other) {
    if (m_isBonusLevel)
        return;
    m_visit.OnContact(other);
    const ZombiePtr zombie = CrowdController::ZombieOf(other);
    if (!zombie || m_isDestroyed || !zombie->CurrentRooms.empty())
        return;
    DropDeadAttackers();
    // A digger joins the list without being told to attack, but it is still told to run when the
    // door gives way.
    m_attackers.push_back(zombie);
    if (zombie->ZombieType != EZombieType::DIGGER)
        zombie->ChangeState(EZombieState::ATTACK);
}

void Barricade::OnTriggerStay(Collider& other) {
    if (!m_isBonusLevel && m_visit.Counts(other, CanBeRepaired()))
        RepairByTouch();
}

void Barricade::ResumeAttacks() {
    DropDeadAttackers();
    for (const ZombiePtr& zombie : m_attackers) {
        if (zombie->ZombieType != EZombieType::DIGGER)
            zombie->ChangeState(EZombieState::ATTACK);
    }
}

void Barricade::OnTriggerExit(Collider& other) {
    // Once the door has given way, its attackers have been sent on and the list is empty, so an
    // exit needs no work.
    if (const ZombiePtr zombie = CrowdController::ZombieOf(other); zombie && !m_isDestroyed && !m_isBonusLevel) {
        std::erase(m_attackers, zombie);
        zombie->ChangeState(EZombieState::RUN);
    }
}

void Barricade::RepairByTouch() {
    const EGameState state = Shortcuts::GameStateManager().State();
    const auto price = static_cast<float>(Shortcuts::GameParameters().BarricadeRepairPrice.Value());
    GInventory& inventory = Shortcuts::Inventory();
    // The price covers the whole door, however many planks are broken. A price of 0 passes with no
    // money at all, and nothing is then withdrawn.
    if (state == EGameState::INGAME || inventory.GetMoney(Shortcuts::MainCurrency()) < price)
        return;
    if (price > 0)
        inventory.RemoveMoney(Shortcuts::MainCurrency(), price);
    Haptics::Play(HapticPreset::Selection);
    Repair(false);
}

void Barricade::Repair(bool silently) {
    // The planks come back in the reverse of their breaking order, up a scale of semitones.
    float delay = 0;
    int semitones = kFirstPlankSemitones;
    // `semitones` rises for standing planks too, `delay` only for broken ones. With two of four
    // planks broken, the loop passes the standing ones at -4 and -3, then regrows one at -2 (pitch
    // 0.89) without delay and one at -1 (pitch 0.94) after 0.1 s.
    for (auto plank = m_planks.rbegin(); plank != m_planks.rend(); ++plank, ++semitones) {
        if ((*plank)->IsShattered()) {
            (*plank)->Reset(delay, std::exp2(static_cast<float>(semitones) / 12), silently);
            delay += kPlankRegrowthStagger;
        }
    }
    m_health = m_maxHealth;
    m_barricadeCollider->SetEnabled(true);
    m_plankIndex = 0;
    m_isDestroyed = false;
    // Needs the full health set above, as the thresholds are fractions of it. Refilling the list
    // also makes `CanBeRepaired` false before the manager and the button are told.
    RefreshHealthThresholds();
    ReturnHealthBar();
    m_repairIcon->SetActive(false);

    Manager().OnRepairBarricade(*this);
    RefreshRepairButton();
}

void Barricade::ReturnHealthBar() {
    const Ref<MasterPoolReference> pools = Shortcuts::Get<MasterPoolReference>();
    if (const Ref<HealthBar> bar = std::exchange(m_healthBar, nullptr); bar && pools)
        bar->ReturnToPool(pools->BarricadeHealthBar);
}

// Opens the door without damage: the health, the thresholds and `m_isDestroyed` stay as they were,
// so `IsDestroyed` does not report it.
void Barricade::ScenarioSetOpen() {
    for (const Ref<ShatterPlank>& plank : m_planks)
        plank->SilentBreak();
    m_barricadeCollider->Owner().Parent()->SetActive(false);
}

void Barricade::ScenarioRepair() {
    Repair(false);
    m_barricadeCollider->Owner().Parent()->SetActive(true);
}
