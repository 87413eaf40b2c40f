#pragma once

#include "core/settings_asset.h"
#include "core/states/game_state.h"

#include <array>

inline namespace QuillLib {

struct ScreenTransitionDefinition;

struct GameStateDefinition {
    bool DisplayStateTimer = false; ///< In the debug overlay.

    void Describe(Fields& fields);
};

/// A view that a transition shows or hides. Its name alone will do in data.
struct UIViewNameDelay {
    std::string ViewName;
    float Delay = 0;            ///< Real seconds.
    bool InstantAction = false; ///< Skips the view's animation.

    void Describe(Fields& fields);
};

/// What happens on the way from any of some states to any of some others.
struct GameStateTransitionDefinition {
    std::string m_transitionName; ///< A label for authors.
    std::vector<EGameState> FromStates;
    std::vector<EGameState> ToStates;
    bool UseScreenTransition = false;
    std::shared_ptr<QuillLib::ScreenTransitionDefinition> ScreenTransitionDefinition;
    bool SaveGameData = false;
    bool DisplayInterstitial = false;
    std::vector<UIViewNameDelay> OnExitFromStatesViewToShow;
    std::vector<UIViewNameDelay> OnExitFromStatesViewToHide;
    std::vector<UIViewNameDelay> OnEnterToStatesViewToShow;
    std::vector<UIViewNameDelay> OnEnterToStatesViewToHide;

    bool IsCompatibleWithStates(EGameState toState, EGameState fromState) const;
    void Describe(Fields& fields);
};

/// The authored side of the state machine.
class GameStateSettings : public SettingsAssetSingleton<GameStateSettings> {
public:
    std::array<GameStateDefinition, kGameStateCount> StateDefinitions;
    /// The first definition that matches a pair gives its view lists; every one that matches runs its steps.
    std::vector<GameStateTransitionDefinition> StateTransition;

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
