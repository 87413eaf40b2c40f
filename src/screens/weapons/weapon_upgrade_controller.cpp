/*
 * Locks movement and input around the merchant's screen and steps a newcomer through its tutorial.
 * The show animation's end starts the first step, which highlights the upgrade button; a click
 * there leads to a highlighted exit or, in the short tutorial, straight to the end. The saved
 * FirstWeaponUpgraded decides whether the tutorial runs at all. m_isShowingFTUE marks one in
 * progress, and m_isBlockingInput a block that this screen must lift again.
 */
#include "screens/weapons/weapon_upgrade_controller.h"

#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/rect_transform.h"
#include "screens/weapons/weapon_card.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(WeaponUpgradeController);

namespace {

constexpr float kSecondsBeforeStep = 0.5f;
constexpr Insets kUpgradeMargin{70, 65, 70, 65};
constexpr Insets kExitMargin{80, 80, 80, 80};

void Highlight(RectTransform& button, const Insets& margin) {
    Shortcuts::Get<FTUEHighlight>()->ShowOn(button, margin, true, "", true);
}

// The checks let it be called twice in a row, as happens when OnWeaponUpgraded goes on to
// OnExitButtonPressed.
void HideHighlight() {
    if (const Ref<FTUEHighlight> highlight = Shortcuts::Get<FTUEHighlight>(); highlight && highlight->IsVisible())
        highlight->Hide();
}

} // namespace

void WeaponUpgradeController::Describe(Fields& fields) {
    fields.Required("m_upgradeButtonTransform", m_upgradeButtonTransform);
    fields.Required("m_exitButtonTransform", m_exitButtonTransform);
    fields.Required("rightArrow", rightArrow);
    fields.Required("leftArrow", leftArrow);
    fields.Operation("OnShowAnimationStarted", this, &WeaponUpgradeController::OnShowAnimationStarted);
    fields.Operation("OnShowAnimationComplete", this, &WeaponUpgradeController::OnShowAnimationComplete);
    fields.Operation("OnExitButtonPressed", this, &WeaponUpgradeController::OnExitButtonPressed);
}

bool WeaponUpgradeController::IsRevampedLightOnBoardingInitiated() {
    return Shortcuts::GameParameters().RevampedLightOnBoarding.Value() && !Shortcuts::SaveData().FirstWeaponUpgraded;
}

void WeaponUpgradeController::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void WeaponUpgradeController::OnEnable() {
    // The token is this controller, so OnDisable must remove the same one or the player stays
    // unable to move.
    Shortcuts::Get<PlayerController>()->PreventMove.AddToken(this);
    ToggleArrowButtons(Shortcuts::SaveData().FirstWeaponUpgraded);
}

void WeaponUpgradeController::OnDisable() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->PreventMove.RemoveToken(this);
    // The screen can be closed from outside at any moment, and its routines die with it.
    if (m_isBlockingInput)
        BlockInput(false);
    if (m_isShowingFTUE)
        HideHighlight();
}

void WeaponUpgradeController::ToggleArrowButtons(bool shown) {
    rightArrow->SetActive(shown);
    leftArrow->SetActive(shown);
}

void WeaponUpgradeController::OnShowAnimationStarted() {
    BlockInput(true);
}

void WeaponUpgradeController::OnShowAnimationComplete() {
    BlockInput(false);
    if (!Shortcuts::SaveData().FirstWeaponUpgraded)
        StartRoutine(WeaponUpgradeFTUERoutine());
}

Routine WeaponUpgradeController::PauseBeforeStep() {
    // Set before the wait, so that a screen closed during the pause still hides the highlight.
    m_isShowingFTUE = true;
    BlockInput(true);
    co_await RealSeconds(kSecondsBeforeStep);
    BlockInput(false);
}

Routine WeaponUpgradeController::WeaponUpgradeFTUERoutine() {
    co_await PauseBeforeStep();
    // A weapon with nothing left to buy has no button, and a highlight round nothing could never be left.
    if (!m_upgradeButtonTransform->Owner().IsActive()) {
        // Goes on as if the upgrade had been made, which marks the first upgrade as done and moves
        // to the next step.
        OnWeaponUpgraded();
        co_return;
    }
    // Listens for the click and not for a completed upgrade, so a press that could not be paid for
    // moves the tutorial on too.
    m_upgradeButtonTransform->GetComponent<Button>()->OnClick.Add(this, &WeaponUpgradeController::OnWeaponUpgraded);
    Highlight(*m_upgradeButtonTransform, kUpgradeMargin);
}

void WeaponUpgradeController::OnWeaponUpgraded() {
    // The tutorial flag is tested first, so outside a tutorial the save is not touched. The
    // exchange lets the first click through, as it returns the old false, and turns later clicks
    // away.
    if (!m_isShowingFTUE || std::exchange(Shortcuts::SaveData().FirstWeaponUpgraded, true))
        return;
    HideHighlight();
    if (!Shortcuts::GameParameters().RevampedLightOnBoarding.Value()) {
        StartRoutine(CloseViewFTUERoutine());
        return;
    }
    // Released first, because OnExitButtonPressed stops the routines and does not lift a block
    // itself.
    BlockInput(false);
    OnExitButtonPressed();
}

Routine WeaponUpgradeController::CloseViewFTUERoutine() {
    co_await PauseBeforeStep();
    // An upgrade that was too dear has opened a popup over the exit, which the highlight would trap there.
    co_await Until([this] { return CanReachExit(); });
    Highlight(*m_exitButtonTransform, kExitMargin);
}

// Tests what lies topmost at the middle of the exit button. For a rectangle from (100, 40) to
// (180, 120) that is the point (140, 80). A popup there, or nothing at all, gives false and the
// wait goes on.
bool WeaponUpgradeController::CanReachExit() const {
    const Rect exit = m_exitButtonTransform->ScreenRect();
    const Ref<Object> touched = Canvases::ObjectAt((exit.min + exit.max) / 2.0f);
    return touched && touched->IsChildOf(m_exitButtonTransform->Owner());
}

void WeaponUpgradeController::OnExitButtonPressed() {
    // An ordinary exit stops here. Clearing the flag in the same step lets the end of a tutorial
    // be announced once.
    if (!std::exchange(m_isShowingFTUE, false))
        return;
    // Ends a CloseViewFTUERoutine that is still waiting, which would otherwise bring the highlight
    // back.
    StopAllRoutines();
    HideHighlight();
    Shortcuts::SaveData().FirstTimeWeaponUIClosed = true;
    OnWeaponFTUEUpgraded();
    WeaponCard::SetRVGateProbability();
}

void WeaponUpgradeController::BlockInput(bool blocked) {
    // Noted even when there is no blocker, as OnDisable goes by this flag.
    m_isBlockingInput = blocked;
    if (const Ref<InputBlocker> blocker = Shortcuts::Get<InputBlocker>())
        blocker->SetInputBlocked(blocked);
}
