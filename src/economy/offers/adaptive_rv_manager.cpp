#include "economy/offers/adaptive_rv_manager.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "screens/popups/live_ops_rv_popup.h"
#include "services/live_ops/user_wise_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(AdaptiveRVManager);

using enum UserWiseEventType;

void AdaptiveRVManager::Describe(Fields& fields) {
    fields.Required("m_adaptiveRvViewName", m_adaptiveRvViewName);
    fields.Required("m_RvVsRvViewName", m_RvVsRvViewName);
    fields.Required("m_GetOneVsGetAllViewName", m_GetOneVsGetAllViewName);
    fields.Required("m_powerupRewardTexture", m_powerupRewardTexture);
    fields.Required("m_wofRewardTexture", m_wofRewardTexture);
    fields.Required("m_arenaRewardTexture", m_arenaRewardTexture);
}

void AdaptiveRVManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::GAMEOVER, {this, &AdaptiveRVManager::OnGameOver});
}

void AdaptiveRVManager::OnGameOver() {
    ++Shortcuts::SaveData().LevelFailTimes;
}

bool AdaptiveRVManager::CheckForAdaptiveRv() {
    for (const UserWiseEventType kind : {AdaptiveRV, RvVsRV, GetAllVsGetOne}) {
        if (Shortcuts::Get<UserWiseManager>()->IsEventLoaded(kind)) {
            m_currentEventType = kind;
            return !PopupRewards.empty();
        }
    }
    return false;
}

const std::string& AdaptiveRVManager::ViewName() const {
    if (m_currentEventType == GetAllVsGetOne)
        return m_GetOneVsGetAllViewName;
    return m_currentEventType == RvVsRV ? m_RvVsRvViewName : m_adaptiveRvViewName;
}

void AdaptiveRVManager::ShowRvPopupWithDelay() {
    LobbyFloor::Ask(LobbyFloor::Turn::Offer, this, [this] { return CheckForAdaptiveRv(); }, [this] { ShowRvPopup(); });
}

void AdaptiveRVManager::ShowRvPopup() {
    Shortcuts::Get<UserWiseManager>()->ConsumeEvent(m_currentEventType);
    UIViewManager::GetView(ViewName())->GetComponentInChildren<LiveOpsRvPopup>(Inactive::Include)->Show(PopupRewards);
    Shortcuts::SaveData().IsRvPopupShown = true;
    PopupRewards.clear();
}
