#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

/// Turns live-ops events into offers. An event is loaded from its arrival until a popup manager consumes it.
// TODO: there is no live-ops service yet, so no event ever arrives.
class UserWiseManager : public Component {
public:
    bool IsEventLoaded(UserWiseEventType kind) const;
    /// The three kinds of video event share one place, so each replaces the others.
    void MarkEventLoaded(UserWiseEventType kind);
    void ConsumeEvent(UserWiseEventType kind);

private:
    void OnCreate() override;
    void SetLoaded(UserWiseEventType kind, bool loaded);

    bool canPlayRVEvent = false;
    bool canPlayIAPEvent = false;
    bool canPlayIAPvsRVEvent = false;
    UserWiseEventType m_currentRvEventType = UserWiseEventType::None;
};
