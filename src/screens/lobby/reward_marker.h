#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// A dot that stays lit while a daily reward waits to be claimed.
class RewardMarker : public UIBehaviour {
public:
    /// Today's standard reward, or a VIP reward of any day so far but the first.
    static bool IsRewardWaiting();

private:
    void Describe(Fields& fields) override;
    void VisibleUpdate() override { m_notificationMarker->SetActive(IsRewardWaiting()); }

    Ref<Object> m_notificationMarker;
};
