/*
 * Pays out drone module parts one at a time while a gauge follows the module's progress. Play
 * records a payout and starts a routine for it; the routine, a deactivation or FinishNow may each
 * bring it to its end, and all of them go through Finish, which settles a payout once. The
 * manager's events refresh the text and the target fill, and VisibleUpdate moves the bar toward
 * that target. Setup must come before Play, which takes its reward from there.
 */
#include "screens/drone/drone_progress_bar_widget.h"

#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_reward.h"

REGISTER_COMPONENT(DroneProgressBarWidget);

namespace {

constexpr float kGaugeSmoothSeconds = 0.1f;
constexpr float kGaugeMaxSpeed = 100;
constexpr float kPunch = 0.5f;
constexpr float kPunchSeconds = 0.5f;
constexpr float kLingerSeconds = 0.7f; ///< Real seconds from the last step to the callback.
constexpr int kFirstSemitone = -4;
constexpr int kLastRisingPart = 10;

// Raises the tone by one semitone per part, then holds it. Part 0 gives 2^(-4/12), about 0.79,
// part 4 gives exactly 1, and part 10 and later give 2^(6/12), about 1.41.
float PitchOfPart(int part) {
    return std::exp2(static_cast<float>(std::min(part, kLastRisingPart) + kFirstSemitone) / 12);
}

// Running tweens are completed first, so that a second punch starts from the resting scale and not
// from a swollen one.
void Punch(Object& object) {
    Tween::CompleteAll(object);
    Tween::PunchScale(object, Vec3(kPunch), kPunchSeconds, 0, 1).Unscaled();
}

} // namespace

void DroneProgressBarWidget::Describe(Fields& fields) {
    fields.Required("m_upgradeFX", m_upgradeFX);
    fields.Required("m_gaugeText", m_gaugeText);
    fields.Required("m_gaugeMask", m_gaugeMask);
    fields.Required("m_countText", m_countText);
    fields.Required("m_progressBar", m_progressBar);
    fields.Optional("m_levelUpSound", m_levelUpSound);
    fields.Optional("m_gaugeFillSound", m_gaugeFillSound);
}

// Not left to the first frame: a reward activates the widget and credits its first part in the same call.
void DroneProgressBarWidget::OnCreate() {
    DroneManager& drones = *Shortcuts::Get<DroneManager>();
    drones.OnModuleQuantityChange.Add(this, &DroneProgressBarWidget::RefreshVisual);
    drones.OnModuleLevelChange.Add(this, &DroneProgressBarWidget::OnModuleLevelChange);
}

void DroneProgressBarWidget::OnDisable() {
    UIBehaviour::OnDisable();
    FinishNow();
}

// The same reward set up again lets the bar glide on from where it is, while another one makes it
// jump to its own fill. With the view hidden RefreshVisual leaves the target as it was, and OnShow
// puts the bar right later.
void DroneProgressBarWidget::Setup(const Ref<DroneModuleReward>& droneModuleReward, int rewardsQuantity) {
    const bool isAnotherModule = std::exchange(m_currentDroneModuleReward, droneModuleReward) != droneModuleReward;
    m_currentDroneModuleType = droneModuleReward->ModuleType();
    m_countText->SetText(fmt::format("+{0}", rewardsQuantity));
    RefreshVisual();
    if (isAnotherModule)
        m_gaugeMask->SetFillAmount(m_targetFill);
}

void DroneProgressBarWidget::RefreshVisual() {
    if (!GetUIView()->IsVisible())
        return;
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    const EDroneModuleType type = m_currentDroneModuleType;
    if (drones.IsDroneModuleMaxLevel(type)) {
        m_gaugeText->SetKey("ui_max");
    } else {
        m_gaugeText->SetTextComplex(fmt::format("{0}/{1}", drones.GetDroneModuleQuantityRelativeToLevel(type),
                                                drones.GetDroneModuleUpgradeCost(type)));
    }
    // Only the target changes here; the bar itself catches up in VisibleUpdate, unless Setup or
    // OnShow makes it jump.
    m_targetFill = drones.GetDroneModuleProgress(type);
}

void DroneProgressBarWidget::OnShow() {
    RefreshVisual();
    m_gaugeMask->SetFillAmount(m_targetFill);
}

void DroneProgressBarWidget::VisibleUpdate() {
    // m_gaugeVelocity carries the speed from one frame to the next, which keeps the motion smooth
    // when the target moves midway. Unscaled time keeps the bar moving while the game is paused.
    m_gaugeMask->SetFillAmount(Math::SmoothDamp(m_gaugeMask->FillAmount(), m_targetFill, m_gaugeVelocity,
                                                kGaugeSmoothSeconds, Time::UnscaledDelta(), kGaugeMaxSpeed));
}

void DroneProgressBarWidget::OnModuleLevelChange(EDroneModuleType type, int /*level*/) {
    // A closed screen may stay active, and must not cheer for another screen's parts.
    if (!Owner().IsActive() || type != m_currentDroneModuleType || (m_payouts.empty() && !GetUIView()->IsVisible()))
        return;
    // The level rises after the quantity has been announced.
    RefreshVisual();
    m_upgradeFX->Play();
    Punch(m_countText->Owner());
    Punch(*m_progressBar);
    Audio::Play(m_levelUpSound);
}

void DroneProgressBarWidget::Play(int quantity, float delay, std::function<void()> callback) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        fmt::format("DroneModule:Collect:{0}", EnumName(m_currentDroneModuleType)), static_cast<float>(quantity));
    // The payout holds its own reward, so a later Setup for another module does not redirect parts
    // that are still being counted.
    const auto payout = std::make_shared<Payout>(Payout{m_currentDroneModuleReward, quantity, std::move(callback)});
    // It is listed before anything is credited, because Finish ignores a payout that is not in the
    // list.
    m_payouts.push_back(payout);
    BeginPayout(this);
    // A widget that is inactive or disabled runs no routine, so everything is credited at once and
    // the callback runs before Play returns.
    if (IsActiveAndEnabled())
        StartRoutine(CreditOneByOne(payout, delay));
    else
        Finish(payout);
}

// The payout is shared, so it outlives its removal from the list while the routine waits. If
// Finish credits the rest during a wait, the loop ends at its next check, and the later Finish
// does nothing. Three parts with a delay of 0.1 are credited at 0, 0.1 and 0.2 seconds, and the
// callback follows at about 1.0: the last delay, then 0.7.
Routine DroneProgressBarWidget::CreditOneByOne(std::shared_ptr<Payout> payout, float delay) {
    for (int part = 0; payout->remainingParts > 0; ++part) {
        CreditPart(*payout);
        // Flat, since the widget has no place in the world to be heard from.
        Audio::Play(m_gaugeFillSound, 1, PitchOfPart(part));
        co_await RealSeconds(delay);
    }
    co_await RealSeconds(kLingerSeconds);
    Finish(payout);
}

void DroneProgressBarWidget::CreditPart(Payout& payout) {
    // First, because a listener of the manager may cut the count short.
    --payout.remainingParts;
    payout.reward->ClaimReward();
}

void DroneProgressBarWidget::Finish(std::shared_ptr<Payout> payout) {
    // Removal from the list decides who settles the payout. Whoever comes second finds nothing to
    // erase and leaves, so the callback cannot run twice, even if a listener calls back into the
    // widget.
    if (std::erase(m_payouts, payout) == 0)
        return;
    EndPayout(this);
    // Each part is guarded by itself, so one that fails does not hold back the others. The count
    // drops before the claim, which ends the loop in that case too.
    while (payout->remainingParts > 0)
        Log::Guard(Owner().Path(), [&] { CreditPart(*payout); });
    if (payout->callback)
        Log::Guard(Owner().Path(), payout->callback);
}

// Finish removes the front payout before it does anything else, so each round shortens the list.
void DroneProgressBarWidget::FinishNow() {
    // An engine that is torn down without quitting has nobody left to credit.
    while (!m_payouts.empty() && Shortcuts::IsSingletonSet<DroneManager>() &&
           Shortcuts::IsSingletonSet<AnalyticManager>())
        Finish(m_payouts.front());
}
