#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/component.h"

/// Keeps the week of daily rewards in the save. The next day opens at ten on the day after the last claim, once
/// nothing waits to be claimed; missed days are not skipped. The calendar's screen does the claiming.
class DailyRewardManager : public Component {
public:
    /// Today's standard reward or, while the player is a VIP, a VIP reward of any day so far but the first.
    static bool IsRewardWaiting();
    static bool HoldsVip();
    /// While a reward waits, as if the player claimed it now.
    static DateTime NextDayOpening();

    /// Builds the current week, unless the save has it.
    void RefreshReward();
    /// True when it has just advanced the day.
    bool RefreshTimer();
    /// Draws one track of the week from its pool.
    void GenerateRandomReward(bool vip);

private:
    void OnCreate() override;
    void OnUpdate() override;
};
