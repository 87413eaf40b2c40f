#pragma once

#include "core/parameters/game_parameter_reference.h"
#include "core/states/game_state.h"
#include "engine/scene/authored_event.h"
#include "engine/scene/component.h"
#include "ui_framework/views/ui_view_name.h"

/// Picks the one popup that is due on a return to the lobby after a victory, by switch, level, cooldown and priority.
/// With none due, or once it has been closed, `DynamicPopupManager` goes on.
class PopupManager : public Component {
public:
    /// The place of a popup's settings in the list.
    enum class PopupType {
        RATE_GAME,
        VIP_POPUP,
        STARTER_PACK,
        NETWORK_REMINDER,
        SURVEY,
        PLANE_MODE_REMINDER,
        WHEEL_OF_FORTUNE,
    };

    /// A rule whose parameter is left out does not apply.
    struct PopupSettings {
        std::string UniqueId; ///< In the save and the analytics.
        UIViewName ViewName;  ///< It carries a `FullScreenPopup`. Empty for an entry that only has `OnCall`.
        AuthoredEvent OnCall;
        GameParameterReference<bool> Enabled;
        GameParameterReference<int> Cooldown;      ///< Minutes between appearances.
        GameParameterReference<int> FirstCooldown; ///< Minutes from the first start of the game.
        GameParameterReference<int> LevelRequired; ///< The number of levels won.
        GameParameterReference<int> Priority;      ///< The larger wins.

        void Describe(Fields& fields);
    };

    const std::vector<PopupSettings>& PopupsSettings() const { return m_popupSettings; }
    /// Null when the list has no such entry.
    const PopupSettings* GetPopup(PopupType type) const;
    /// Null when none is due.
    const PopupSettings* GetBestSuitedPopup() const;
    /// Without a popup, it runs the dynamic chain. True when a popup came up.
    bool ShowPopup(const PopupSettings* settings);
    /// Shows the reminder unless it has ever been shown. False when nothing came up, also when showing was declined.
    bool TryShowPlaneModeReminder();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnterLobby(EGameState newState, EGameState oldState);

    std::vector<PopupSettings> m_popupSettings;
};
