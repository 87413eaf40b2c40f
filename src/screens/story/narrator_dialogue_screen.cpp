#include "screens/story/narrator_dialogue_screen.h"

#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "screens/story/typing.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(NarratorDialogueScreen);
REGISTER_COMPONENT(NarratorLine);

void NarratorDialogueScreen::Describe(Fields& fields) {
    fields.Required("m_TopPosition", m_TopPosition);
    fields.Required("m_BottomPosition", m_BottomPosition);
    fields.Required("m_MiddlePosition", m_MiddlePosition);
    fields.Required("m_Narrator", m_Narrator);
    fields.Required("m_DialogueText", m_DialogueText);
    fields.Optional("m_textSpeed", m_textSpeed);
    fields.Optional("m_currentPosition", m_currentPosition);
}

void NarratorDialogueScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void NarratorDialogueScreen::ShowDialogue(const std::string& text, NarratorPosition position) {
    // At the same place his card stays, though the line before has just sent it away.
    const bool stays = position == m_currentPosition && GetUIView()->IsVisible();
    UIViewManager::ShowView("Narrator", stays);
    SetPosition(position);
    StopAllRoutines();
    m_DialogueText->SetText(text);
    StartRoutine(TypeOut(m_DialogueText, m_textSpeed, Time::Now));
}

void NarratorDialogueScreen::HideDialogue() {
    StopAllRoutines();
    UIViewManager::HideView("Narrator");
}

void NarratorDialogueScreen::SetPosition(NarratorPosition position) {
    const Ref<Object>& anchor = position == NarratorPosition::Top      ? m_TopPosition
                                : position == NarratorPosition::Bottom ? m_BottomPosition
                                                                       : m_MiddlePosition;
    m_Narrator->SetPosition(anchor->Position());
    m_currentPosition = position;
}

void NarratorLine::Describe(Fields& fields) {
    fields.Required("m_key", m_key);
    fields.Optional("m_position", m_position);
    fields.Optional("m_whileEnabled", m_whileEnabled);
    fields.Operation("Say", this, &NarratorLine::Say);
    fields.Operation("Hush", this, &NarratorLine::Hush);
}

void NarratorLine::OnLoaded() {
    if (!I18n::HasKey(m_key))
        throw AssetError(fmt::format("there is no text \"{}\"", m_key));
}

void NarratorLine::OnEnable() {
    if (m_whileEnabled)
        Say();
}

void NarratorLine::OnDisable() {
    Hush();
}

void NarratorLine::Say() {
    s_latest = this;
    StartRoutine(SayWhenHeard());
}

Routine NarratorLine::SayWhenHeard() {
    if (LobbyFloor::IsTaken())
        co_await Until([] { return !LobbyFloor::IsTaken(); });
    if (s_latest.Get() == this)
        Shortcuts::Get<NarratorDialogueScreen>()->ShowDialogue(I18n::GetString(m_key), m_position);
}

void NarratorLine::Hush() {
    if (s_latest.Get() != this)
        return;
    s_latest = nullptr;
    if (const Ref<NarratorDialogueScreen> narrator = Shortcuts::Get<NarratorDialogueScreen>())
        narrator->HideDialogue();
}
