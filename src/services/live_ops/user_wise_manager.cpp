#include "services/live_ops/user_wise_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(UserWiseManager);

using enum UserWiseEventType;

namespace {

bool IsVideoKind(UserWiseEventType kind) {
    return kind == AdaptiveRV || kind == RvVsRV || kind == GetAllVsGetOne;
}

} // namespace

void UserWiseManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

bool UserWiseManager::IsEventLoaded(UserWiseEventType kind) const {
    if (IsVideoKind(kind))
        return canPlayRVEvent && m_currentRvEventType == kind;
    return (kind == AdaptiveIAP && canPlayIAPEvent) || (kind == AdaptiveIAPvsRV && canPlayIAPvsRVEvent);
}

void UserWiseManager::MarkEventLoaded(UserWiseEventType kind) {
    if (IsVideoKind(kind))
        m_currentRvEventType = kind;
    SetLoaded(kind, true);
}

void UserWiseManager::ConsumeEvent(UserWiseEventType kind) {
    SetLoaded(kind, false);
}

void UserWiseManager::SetLoaded(UserWiseEventType kind, bool loaded) {
    if (IsVideoKind(kind))
        canPlayRVEvent = loaded;
    else if (kind == AdaptiveIAP)
        canPlayIAPEvent = loaded;
    else if (kind == AdaptiveIAPvsRV)
        canPlayIAPvsRVEvent = loaded;
}
