#include "world/base/section_unlocker_polytry.h"

#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/canvas/text.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/section.h"

REGISTER_COMPONENT(SectionUnlockerPolytry);

namespace {

constexpr float kHideStartDelay = 0.5f;

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

/// "Z1-3" is the third room, and takes the third level of the list.
std::optional<int> GateOf(const std::string& sectionId) {
    const std::vector<int> levels = Section::ParseRoomUnlockLevels();
    const std::vector<std::string> pieces = Strings::Split(sectionId, '-');
    const int room = pieces.size() > 1 ? Strings::ParseInt(pieces[1]).value_or(0) : 0;
    return room >= 1 && room <= std::ssize(levels) ? std::optional(levels[room - 1]) : std::nullopt;
}

} // namespace

void SectionUnlockerPolytry::Describe(Fields& fields) {
    SectionUnlocker::Describe(fields);
    fields.Required("lockTextLevel", lockTextLevel);
    fields.Required("backGroundLocked", backGroundLocked);
    fields.Required("backGroundUnLocked", backGroundUnLocked);
}

void SectionUnlockerPolytry::OnCreate() {
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::INGAME, {this, &SectionUnlockerPolytry::OnLevelEnd});
    // The way back to the lobby shows the button that the end of the level hid.
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY,
                                                       {this, &SectionUnlockerPolytry::HoldBackStartButton});
}

void SectionUnlockerPolytry::SetSectionUnlockLevel() {
    unlockSectionAtLevel = GateOf(m_sectionId);
    if (!unlockSectionAtLevel)
        return;
    lockTextLevel->SetText(I18n::GetString("ui_level", *unlockSectionAtLevel + 1));

    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (parameters.RoomsNewUnlockEnabled.Value() && LevelIndex() < *unlockSectionAtLevel)
        SetGateOpen(false);
    if (IsMandatory() && LevelIndex() == *unlockSectionAtLevel)
        HideStartButtonWithDelay();
}

bool SectionUnlockerPolytry::IsMandatory() const {
    return Shortcuts::GameParameters().RoomsNewUnlockMandatory && m_section->IsRoomOfFirstWorld();
}

void SectionUnlockerPolytry::HideStartButtonWithDelay() {
    BehaviourExt::InvokeAfter(this, kHideStartDelay, [] { UIViewManager::HideView("StartButton"); });
}

void SectionUnlockerPolytry::SetGateOpen(bool open) {
    backGroundUnLocked->SetActive(open);
    backGroundLocked->SetActive(!open);
    m_section->CanUnlockSection = open;
}

void SectionUnlockerPolytry::OnCharacterInTrigger(float timeInTrigger) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (unlockSectionAtLevel && parameters.RoomsNewUnlockEnabled.Value()) {
        if (!parameters.RoomsNewUnlockCostEnabled.Value())
            return;
        if (LevelIndex() < *unlockSectionAtLevel)
            return Log::Info("Cannot Unlock Section Now");
    }
    SectionUnlocker::OnCharacterInTrigger(timeInTrigger);
}

void SectionUnlockerPolytry::OnLevelEnd() {
    // The index is still that of the level just played, won or lost.
    if (!unlockSectionAtLevel || m_section->Unlocked || LevelIndex() + 1 < *unlockSectionAtLevel)
        return;
    if (LevelIndex() != 0)
        AnnounceRoom();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (parameters.RoomsNewUnlockEnabled.Value()) {
        if (parameters.RoomsNewUnlockCostEnabled.Value())
            SetGateOpen(true);
        else
            m_section->UnlockSection();
    }
    if (IsMandatory() && !m_section->Unlocked) {
        m_isDue = true;
        HoldBackStartButton();
        SetGateOpen(true);
    }
}

void SectionUnlockerPolytry::AnnounceRoom() const {
    const std::vector<std::string>& shown = Shortcuts::SaveData().RoomsShown;
    if (std::ranges::find(shown, m_sectionId) != shown.end())
        return;
    // Stations are told of a level's end in reverse, so that the first of several rooms has the last word.
    PlayerController& player = *Shortcuts::Get<PlayerController>();
    player.NewLevelUnlocked = true;
    player.NewLevelPosition = backGroundUnLocked->Position();
    player.NewLevelSection = m_sectionId;
}

void SectionUnlockerPolytry::HoldBackStartButton() const {
    if (m_isDue && !m_section->Unlocked)
        UIViewManager::HideView("StartButton");
}
