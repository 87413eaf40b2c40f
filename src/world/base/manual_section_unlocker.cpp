/*
 * Runs the sign and the offer of one build spot, which is either for sale or bought. For sale, it
 * shows what is left to pay and listens for the unlock; bought, it hides the sign and listens for
 * the lock. OnUnlocked and OnLocked lead from one state to the other, and each swaps the
 * subscriptions. Turret values come in through SetUpTurret, which may change the price or switch
 * the spot off, while the trigger methods open and hide the build view.
 */
#include "world/base/manual_section_unlocker.h"

#include "combat/player/is_player.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "screens/hud/bubble_rv.h"
#include "screens/upgrades/section_build_view.h"
#include "services/analytics/analytic_manager.h"
#include "services/analytics/dasko_tolva.h"
#include "world/base/section.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret_stats.h"
#include "world/traps/trap.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(ManualSectionUnlocker);

namespace {

constexpr float kShrinkSeconds = 0.4f;
const Vec3 kLyingFlat{90, 0, 0};

} // namespace

void ManualSectionUnlocker::Describe(Fields& fields) {
    fields.Required("m_canvas", m_canvas);
    fields.Required("m_text", m_text);
    fields.Required("m_unlockFX", m_unlockFX);
    fields.Optional("m_sectionUiNameKey", m_sectionUiNameKey);
    fields.Optional("m_manualSectionType", m_manualSectionType);
    fields.Optional("translateText", translateText);
}

void ManualSectionUnlocker::OnCreate() {
    // A section that is not bought is inactive, and a plain search could miss it.
    m_section = GetComponentInChildren<Section>(Inactive::Include);
    // Kept because the unlock shrinks the sign to 0, and OnLocked needs the size to restore.
    m_canvasScale = m_canvas->Owner().LocalScale();
}

void ManualSectionUnlocker::OnStart() {
    GameParametersParser::FollowTurretValues({this, &ManualSectionUnlocker::SetUpTurret});
    if (m_manualSectionType == ManualSectionType::TRAP)
        m_sectionBuildView = Shortcuts::Get<TrapSectionBuildView>();
    else
        m_sectionBuildView = Shortcuts::Get<SectionBuildView>();

    m_section->OnHiddenStateChanged.Add(this, &ManualSectionUnlocker::OnHiddenStateChanged);
    // The event reports changes only, so the state that the section already has is applied by
    // hand.
    OnHiddenStateChanged(m_section->Hidden);
    if (!m_section->Unlocked)
        return PutUpForSale();
    m_canvas->Owner().SetActive(false);
    m_section->OnLocked.Add(this, &ManualSectionUnlocker::OnLocked);
    if (m_manualSectionType == ManualSectionType::TRAP)
        PlaceSavedTrap();
}

void ManualSectionUnlocker::PutUpForSale() {
    m_section->OnUnlocked.Add(this, &ManualSectionUnlocker::OnUnlocked);
    RefreshRequirements();
    m_canvas->Owner().SetEulerAngles(kLyingFlat);
}

// The trap is placed under the section's object, so it is active only along with the section.
void ManualSectionUnlocker::PlaceSavedTrap() const {
    // A spot without a record gets spikes from the next start on.
    const auto [record, isNew] = Shortcuts::SaveData().TrapSectionData.try_emplace(m_section->UniqueId());
    if (!isNew)
        Instantiate(Shortcuts::Get<TrapSectionBuildView>()->GetTrapTemplate(record->second.TrapType),
                    m_section->Owner());
}

bool ManualSectionUnlocker::SellsBulletTurret() const {
    return m_manualSectionType == ManualSectionType::GUARD && TurretStats::IsTurretEnabled(TurretType::Bullet);
}

// Changes only spots that are still for sale. A disabled laser takes its whole spot away, while a
// guard spot stays without bullet turrets, since it can offer a shooter.
void ManualSectionUnlocker::SetUpTurret() {
    if (m_section->Unlocked)
        return;
    const bool isLaser = m_manualSectionType == ManualSectionType::LaserTurret;
    const TurretStats stats = TurretStats::Of(isLaser ? TurretType::Laser : TurretType::Bullet);
    if (isLaser && !stats.isEnabled)
        return Owner().SetActive(false);

    if (isLaser || SellsBulletTurret()) {
        AnnounceTurret(isLaser ? "Laser" : "Bullet");
        // Replaces the price that the section worked out for itself, with its multipliers. An
        // empty list leaves that price standing.
        if (!stats.costs.empty())
            m_section->SetCost(stats.costs.front());
    }
    RefreshRequirements();
}

// The ids are kept in the save data, so each spot is reported once and not at every start. A laser
// spot at level index 7 sends "Turret_Available:Laser:7".
void ManualSectionUnlocker::AnnounceTurret(std::string_view turretName) const {
    std::vector<std::string>& announced = Shortcuts::SaveData().TurretSectionData;
    if (std::ranges::count(announced, m_section->UniqueId()) > 0)
        return;
    announced.push_back(m_section->UniqueId());
    const std::string report =
        fmt::format("Turret_Available:{}:{}", turretName, Shortcuts::LevelManager().CurrentLevelIndex());
    DaskoTolva::Bridge().TrackDesignEvent(report, 0);
    Log::Info("Analytics {}", report);
}

// With a cost of 500 and 120 already paid the sign shows 380. Setting a section's cost raises no
// event, so whoever changes it has to call this as well.
void ManualSectionUnlocker::RefreshRequirements() {
    m_text->SetText(std::to_string(m_section->Cost() - m_section->CoinSpent));
}

// A bought trap spot still has something to offer, namely another trap, but only in the lobby and
// from a certain world on.
bool ManualSectionUnlocker::CanSwitchTrap() const {
    return m_manualSectionType == ManualSectionType::TRAP &&
           Shortcuts::GameStateManager().State() == EGameState::LOBBY &&
           Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() >=
               Shortcuts::GameParameters().FireTrapFirstWorld.Value();
}

bool ManualSectionUnlocker::HasOffer() const {
    return !m_section->Hidden && (!m_section->Unlocked || CanSwitchTrap());
}

void ManualSectionUnlocker::OnTriggerStay(Collider& other) {
    // The offer is checked at every stay and not just on entry, since it can come or go while the
    // player stands here.
    if (!m_sectionBuildView || !m_visit.Begins(other, HasOffer()))
        return;
    BubbleRV::OfferCoins();
    // This overwrites the configured name in the member itself, so it holds for later visits too.
    if (SellsBulletTurret()) {
        m_sectionUiNameKey = "ui_turret_type_bullet";
        translateText = true;
    }
    m_sectionBuildView->Open(Position(), m_section, m_sectionUiNameKey, translateText);
}

void ManualSectionUnlocker::OnTriggerExit(Collider& other) {
    if (IsPlayer(other) && m_sectionBuildView)
        m_sectionBuildView->Hide();
}

void ManualSectionUnlocker::OnUnlocked() {
    AnalyticManager& analytics = *Shortcuts::Get<AnalyticManager>();
    const std::string& id = m_section->UniqueId();
    analytics.TrackDesignEvent("Section:Unlock:" + id);
    if (m_manualSectionType == ManualSectionType::TRAP)
        analytics.TrackDesignEvent("BaseBuilding:Trap:Unlock:" + id);
    else if (m_manualSectionType == ManualSectionType::GUARD)
        analytics.TrackDesignEvent("BaseBuilding:Tower:Unlock:" + id);

    // Only one of the two events is listened to at a time. Otherwise each round of locking and
    // unlocking would add another handler, and one purchase would be reported several times.
    m_section->OnUnlocked.RemoveAll(this);
    m_section->OnLocked.Add(this, &ManualSectionUnlocker::OnLocked);
    // The callback holds the sign itself and so does not depend on this component.
    const Ref<Object> sign = m_canvas->Owner();
    Tween::Scale(sign, 0, kShrinkSeconds).Ease(Ease::InBack).OnComplete([sign] { sign->SetActive(false); });
    if (m_sectionBuildView)
        m_sectionBuildView->Hide();
    m_unlockFX->Play();
}

void ManualSectionUnlocker::OnHiddenStateChanged(bool hidden) {
    // Hiding switches the canvas, while buying and locking switch its object. Neither can undo the
    // other, so a hidden spot that is locked again stays hidden.
    m_canvas->SetEnabled(!hidden);
}

void ManualSectionUnlocker::OnLocked() {
    m_section->OnLocked.RemoveAll(this);
    m_canvas->Owner().SetActive(true);
    m_canvas->Owner().SetLocalScale(m_canvasScale);
    PutUpForSale();
}
