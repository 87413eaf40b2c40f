#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// A badge that stays lit while something waits to be claimed.
class WaitingMarker : public UIBehaviour {
public:
    bool IsLit() const { return m_notificationMarker->IsActive(); }

private:
    virtual bool IsWaiting() const = 0;

    void Describe(Fields& fields) override;
    void VisibleUpdate() override { m_notificationMarker->SetActive(IsWaiting()); }

    Ref<Object> m_notificationMarker;
};

/// For the calendar.
class RewardMarker : public WaitingMarker {
    bool IsWaiting() const override;
};

class MissionNotifMarker : public WaitingMarker {
    bool IsWaiting() const override;
};

class AchievementNotifMarker : public WaitingMarker {
    bool IsWaiting() const override;
};

/// For any of those three.
class MenuNotifMarker : public WaitingMarker {
    bool IsWaiting() const override;
};
