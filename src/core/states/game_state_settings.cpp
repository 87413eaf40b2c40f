/*
 * Ties the authored settings of the state machine to named data fields, and decides whether a
 * transition definition applies to a pair of states. Each type lists its own fields, and a view
 * entry also has a codec that accepts a shorter form.
 */
#include "core/states/game_state_settings.h"

#include "engine/assets/fields.h"
#include "ui_framework/transitions/screen_transition_handler.h"

REGISTER_SETTINGS(GameStateSettings, "game_states");

template <>
struct Codec<UIViewNameDelay> : RecordCodec<UIViewNameDelay> {
    static void Read(UIViewNameDelay& view, const Reader& reader) {
        // A bare string sets the name and leaves `Delay` and `InstantAction` as they were, which
        // is 0 and false in a fresh entry. Anything else is read field by field.
        if (reader.IsString())
            view.ViewName = reader.String();
        else
            RecordCodec::Read(view, reader);
    }
};

void GameStateDefinition::Describe(Fields& fields) {
    fields.Optional("DisplayStateTimer", DisplayStateTimer);
}

void UIViewNameDelay::Describe(Fields& fields) {
    fields.Required("ViewName", ViewName);
    fields.Optional("Delay", Delay);
    fields.Optional("InstantAction", InstantAction);
}

bool GameStateTransitionDefinition::IsCompatibleWithStates(EGameState toState, EGameState fromState) const {
    // Both lists have to contain their state. From LOBBY to INGAME or VICTORY matches LOBBY to
    // VICTORY, but not VICTORY to LOBBY. An empty list matches nothing.
    return std::ranges::count(FromStates, fromState) > 0 && std::ranges::count(ToStates, toState) > 0;
}

void GameStateTransitionDefinition::Describe(Fields& fields) {
    fields.Optional("m_transitionName", m_transitionName);
    // A definition without either list could match no pair, so both are required.
    fields.Required("FromStates", FromStates);
    fields.Required("ToStates", ToStates);
    fields.Optional("UseScreenTransition", UseScreenTransition);
    fields.Optional("ScreenTransitionDefinition", ScreenTransitionDefinition);
    fields.Optional("SaveGameData", SaveGameData);
    fields.Optional("DisplayInterstitial", DisplayInterstitial);
    fields.Optional("OnExitFromStatesViewToShow", OnExitFromStatesViewToShow);
    fields.Optional("OnExitFromStatesViewToHide", OnExitFromStatesViewToHide);
    fields.Optional("OnEnterToStatesViewToShow", OnEnterToStatesViewToShow);
    fields.Optional("OnEnterToStatesViewToHide", OnEnterToStatesViewToHide);
}

void GameStateSettings::Describe(Fields& fields) {
    fields.Optional("StateDefinitions", StateDefinitions);
    fields.Optional("StateTransition", StateTransition);
}
