#pragma once

#include "engine/math/color.h"
#include "screens/rewards/claim_screen.h"

class ScrollView;

/// One day's reward on one track of the calendar.
class DailyRewardSlot : public UIBehaviour {
public:
    bool IsVip() const { return m_isVIP; }
    DailyRewardDayData& DayData() const;
    /// What it pays now, and once claimed its own reward. Null when the settings do not know the day's id.
    std::shared_ptr<RewardBase> Reward() const;
    /// The factor and the random data with which it is shown and paid.
    RewardBase::OverrideData RewardContext() const;

    void Refresh();
    void OnClick();

private:
    void Describe(Fields& fields) override;

    bool IsClaimed() const { return m_isVIP ? DayData().ClaimedVIP : DayData().ClaimedStandard; }
    /// Today's reward; on the VIP track, also one that was left on an earlier day.
    bool IsOpen() const;

    int m_day = 0;
    bool m_isVIP = false;
    Color m_defaultIconColor;
    Color m_lockedIconColor;
    Ref<Image> m_backGroundImage;
    Sprite m_lockedFreeRewardSprite;
    Sprite m_lockedVipRewardSprite;
    Sprite m_activeFreeRewardSprite;
    Sprite m_activeVipRewardSprite;
    Ref<Image> m_icon;
    Ref<Text> m_text;
    Ref<TranslateTMP> m_nameText;
    Ref<Object> m_lockIcon;
    Ref<Object> m_claimButton;
    Ref<Object> m_vipButton;
    Ref<Object> m_claimedIcon;
};

/// The calendar's tab: the seven days of this week, on a standard and a VIP track.
class DailyRewardScreen : public ClaimScreen {
public:
    void ClaimSlot(const DailyRewardSlot& slot);
    /// Scrolls it as near to the middle as the ends allow.
    void FocusOnTransform(const Object& target);

private:
    /// What the slots' looks depend on, besides their own claims.
    struct Shown {
        int week = 0;
        int day = 0;
        bool holdsVip = false;

        static Shown Now();
        bool operator==(const Shown&) const = default;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override { Refresh(); }
    void VisibleUpdate() override;

    void Refresh();
    void RefreshSlots();
    void PlaceNextDayNode(std::size_t today);

    Ref<ScrollView> m_scrollRect;
    std::vector<Ref<Object>> m_daysText; ///< By day, beside `m_nextDayNode`.
    Ref<Object> m_nextDayNode;
    Ref<TranslateTMP> m_nextDayText;

    Shown m_shown;
};
