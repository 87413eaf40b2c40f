/*
 * Asks the player whether to play a bonus level and carries out the answer. Each showing restores
 * the starting layout, and the two operations bound by name in Describe then handle accepting and
 * declining. A start button handed over through Setup hears of a refusal, but the popup also works
 * without one.
 */
#include "world/modes/start_bonus_level_popup.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/lobby/start_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "world/level/level_logic.h"
#include "world/modes/away_mode.h"
#include "world/modes/bonus_level_manager.h"

REGISTER_COMPONENT(StartBonusLevelPopup);

namespace {

void Report(std::string_view answer) {
    // Levels are reported counting from 1, so a refusal at index 0 is sent as
    // Levels:RefuseBonus:1.
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        fmt::format("Levels:{}:{}", answer, Shortcuts::LevelManager().CurrentLevelIndex() + 1));
}

} // namespace

void StartBonusLevelPopup::Describe(Fields& fields) {
    fields.Required("m_freeLevelObjects", m_freeLevelObjects);
    fields.Required("m_payingLevelObjects", m_payingLevelObjects);
    fields.Required("m_noThanks", m_noThanks);
    fields.Operation("StartBonusLevel", this, &StartBonusLevelPopup::StartBonusLevel);
    fields.Operation("StartRegularLevel", this, &StartBonusLevelPopup::StartRegularLevel);
}

void StartBonusLevelPopup::OnShow() {
    for (const Ref<Object>& object : m_freeLevelObjects)
        object->SetActive(true);
    for (const Ref<Object>& object : m_payingLevelObjects)
        object->SetActive(false);
    m_noThanks->SetActive(true);
}

void StartBonusLevelPopup::StartBonusLevel() {
    // If loading fails, the popup stays open and nothing is saved or reported.
    if (!Shortcuts::Get<BonusLevelManager>()->LoadBonusLevel())
        return;
    Shortcuts::SaveData().FirstBonusLevelPlayed = true;
    GetUIView()->Hide();
    Report("StartBonus");
}

void StartBonusLevelPopup::StartRegularLevel() {
    GetUIView()->Hide();
    // During away mode, declining only closes the popup: the level's bonus flag and the start
    // button stay untouched, and no refusal is reported.
    if (AwayMode::IsUnderWay())
        return;
    Shortcuts::Get<LevelLogic>()->ForceSetLevelBonus(false);
    if (m_startButton)
        m_startButton->SkipBonusLevel();
    Report("RefuseBonus");
}
