#include "screens/daily_rewards/daily_reward_screen.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/daily_rewards/daily_reward_manager.h"
#include "economy/daily_rewards/daily_reward_settings.h"
#include "engine/animation/tween.h"
#include "engine/canvas/image.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(DailyRewardSlot);
REGISTER_COMPONENT(DailyRewardScreen);

namespace {

constexpr float kPopSeconds = 0.3f;
constexpr float kDroneBarDelay = 0.1f;
constexpr float kNextDayNodeLift = 15;

int Today() {
    return Shortcuts::SaveData().DailyRewardDay;
}

} // namespace

void DailyRewardSlot::Describe(Fields& fields) {
    fields.Required("m_day", m_day);
    fields.Required("m_isVIP", m_isVIP);
    fields.Optional("m_defaultIconColor", m_defaultIconColor);
    fields.Optional("m_lockedIconColor", m_lockedIconColor);
    fields.Required("m_backGroundImage", m_backGroundImage);
    fields.Required("m_lockedFreeRewardSprite", m_lockedFreeRewardSprite);
    fields.Required("m_lockedVipRewardSprite", m_lockedVipRewardSprite);
    fields.Required("m_activeFreeRewardSprite", m_activeFreeRewardSprite);
    fields.Required("m_activeVipRewardSprite", m_activeVipRewardSprite);
    fields.Required("m_icon", m_icon);
    fields.Required("m_text", m_text);
    fields.Required("m_nameText", m_nameText);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("m_claimButton", m_claimButton);
    fields.Required("m_vipButton", m_vipButton);
    fields.Required("m_claimedIcon", m_claimedIcon);
    fields.Operation("OnClick", this, &DailyRewardSlot::OnClick);
}

DailyRewardDayData& DailyRewardSlot::DayData() const {
    return *Shortcuts::SaveData().DailyRewardData.at(static_cast<std::size_t>(m_day));
}

std::shared_ptr<RewardBase> DailyRewardSlot::Reward() const {
    const std::string& id = m_isVIP ? DayData().RewardVIPId : DayData().RewardStandardId;
    const auto* definition = Shortcuts::Get<DailyRewardSettings>()->GetRewardForId(id);
    if (!definition || IsClaimed())
        return definition ? definition->RewardBase : nullptr;
    return RewardBase::OrStandIn(definition->RewardBase, RewardContext());
}

RewardBase::OverrideData DailyRewardSlot::RewardContext() const {
    RewardBase::OverrideData context;
    context.MainCurrencyFactor = Shortcuts::Get<WorldManager>()->GetCoinMultiplier();
    context.RandomData = m_isVIP ? DayData().RandomDataVIP : DayData().RandomDataStandard;
    return context;
}

bool DailyRewardSlot::IsOpen() const {
    return !IsClaimed() && (m_day == Today() || (m_isVIP && m_day < Today()));
}

void DailyRewardSlot::Refresh() {
    const std::shared_ptr<RewardBase> reward = Reward();
    if (!reward)
        return;
    RewardDisplay::Show(*reward, RewardContext(), *m_icon, *m_text);
    // A slot serves week after week, so it must not keep the last one's name.
    if (!RewardDisplay::ShowKind(*reward, *m_nameText))
        m_nameText->SetKey(reward->GetName(RewardContext(), true));

    const bool needsVip = m_isVIP && !DailyRewardManager::HoldsVip();
    m_claimButton->SetActive(IsOpen() && !needsVip);
    m_vipButton->SetActive(IsOpen() && needsVip);
    m_claimedIcon->SetActive(IsClaimed());
    m_lockIcon->SetActive(false);
    const bool isLocked = m_day > Today();
    m_icon->SetColor(isLocked ? m_lockedIconColor : m_defaultIconColor);
    if (isLocked)
        m_backGroundImage->SetSprite(m_isVIP ? m_lockedVipRewardSprite : m_lockedFreeRewardSprite);
    else
        m_backGroundImage->SetSprite(m_isVIP ? m_activeVipRewardSprite : m_activeFreeRewardSprite);
}

void DailyRewardSlot::OnClick() {
    if (m_isVIP && !DailyRewardManager::HoldsVip()) {
        if (const Ref<UIView> offer = UIViewManager::GetView("IAPSubsFullscreen"))
            offer->Show();
        return;
    }
    DailyRewardScreen& screen = *Shortcuts::Get<DailyRewardScreen>();
    if (!m_claimButton->IsActiveSelf() || !IsOpen() || screen.IsPaying())
        return;
    screen.ClaimSlot(*this);
    m_claimButton->SetActive(false);
    m_claimedIcon->SetActive(true);
    Tween::Scale(m_claimedIcon, 1, kPopSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}

DailyRewardScreen::Shown DailyRewardScreen::Shown::Now() {
    return {Shortcuts::SaveData().DailyRewardWeek, Today(), DailyRewardManager::HoldsVip()};
}

void DailyRewardScreen::Describe(Fields& fields) {
    ClaimScreen::Describe(fields);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Required("m_daysText", m_daysText);
    fields.Required("m_nextDayNode", m_nextDayNode);
    fields.Required("m_nextDayText", m_nextDayText);
}

void DailyRewardScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    ClaimScreen::OnCreate();
}

void DailyRewardScreen::VisibleUpdate() {
    // Ten o'clock can strike, or the subscription begin, while the calendar is open.
    if (m_shown != Shown::Now())
        Refresh();
    const TimeSpan left = DailyRewardManager::NextDayOpening() - DateTime::Now();
    m_nextDayText->SetTextFast("ui_next_day_in_x", Math::CeilToInt(left.TotalHours()));
}

void DailyRewardScreen::Refresh() {
    Shortcuts::Get<DailyRewardManager>()->RefreshReward();
    m_shown = Shown::Now();
    RefreshSlots();
    const auto today = static_cast<std::size_t>(Today());
    PlaceNextDayNode(today);
    FocusOnTransform(*m_daysText.at(today));
}

void DailyRewardScreen::RefreshSlots() {
    for (const Ref<DailyRewardSlot>& slot : GetComponentsInChildren<DailyRewardSlot>())
        slot->Refresh();
}

void DailyRewardScreen::PlaceNextDayNode(std::size_t today) {
    const bool hasTomorrow = today + 1 < m_daysText.size();
    m_nextDayNode->SetActive(hasTomorrow);
    if (!hasTomorrow)
        return;
    Vec3 position = m_nextDayNode->LocalPosition();
    position.y = (m_daysText[today]->LocalPosition().y + m_daysText[today + 1]->LocalPosition().y) / 2;
    m_nextDayNode->SetLocalPosition(position + Math::kUp * kNextDayNodeLift);
}

void DailyRewardScreen::FocusOnTransform(const Object& target) {
    m_scrollRect->ScrollTo(target, 0.5f);
}

void DailyRewardScreen::ClaimSlot(const DailyRewardSlot& slot) {
    RewardBase::OverrideData context = slot.RewardContext();
    context.DroneProgressBarAnimDelay = kDroneBarDelay;
    context.Origin = "dailyReward";
    const std::shared_ptr<RewardBase> reward = slot.Reward();
    (slot.IsVip() ? slot.DayData().ClaimedVIP : slot.DayData().ClaimedStandard) = true;
    Shortcuts::SaveData().LastDailyRewardClaim = DateTime::Now();
    Pay(*reward, context, slot.Position(), slot.Position(), [this] {
        Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
        // It may have made another day's prize useless.
        RefreshSlots();
    });
}
