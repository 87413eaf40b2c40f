#include "screens/modes/infinite_revive_button.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "services/ads/rewarded_ad_button.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(InfiniteReviveButton);

namespace {

constexpr float kOfferSeconds = 3;
constexpr float kScaleSeconds = 0.3f;

} // namespace

void InfiniteReviveButton::Describe(Fields& fields) {
    fields.Required("m_timerImage", m_timerImage);
    fields.Required("m_rewardedAdButton", m_rewardedAdButton);
    fields.Operation("OnClick", this, &InfiniteReviveButton::OnClick);
    fields.Operation("OnRewarded", this, &InfiniteReviveButton::OnRewarded);
    fields.Operation("OnRewardedFail", this, &InfiniteReviveButton::OnRewardedFail);
}

void InfiniteReviveButton::OnCreate() {
    Shortcuts::InitSingleton(this);
    Owner().SetActive(false);
}

void InfiniteReviveButton::Display() {
    m_timeUp = m_locked = false;
    m_endTime = Time::Now() + kOfferSeconds;
    Owner().SetActive(true);
    m_scaling.Kill();
    m_scaling = Tween::Scale(Owner(), 1, kScaleSeconds).From(0).Ease(Ease::OutBack);
}

void InfiniteReviveButton::VisibleUpdate() {
    if (m_locked)
        m_endTime += Time::Delta();
    m_timerImage->SetFillAmount((m_endTime - Time::Now()) / kOfferSeconds);
    if (Time::Now() > m_endTime && !m_timeUp && !m_locked)
        Withdraw(true);
}

void InfiniteReviveButton::OnClick() {
    if (!m_timeUp && !std::exchange(m_locked, true))
        m_rewardedAdButton->OnClick();
}

void InfiniteReviveButton::OnRewarded() {
    if (m_timeUp)
        return;
    Shortcuts::Get<InfiniteMode>()->RespawnPlayer();
    Withdraw(false);
}

void InfiniteReviveButton::Withdraw(bool toRecap) {
    m_timeUp = true;
    m_scaling.Kill();
    m_scaling = Tween::Scale(Owner(), 0, kScaleSeconds).Ease(Ease::InBack).OnComplete([this, toRecap] {
        if (toRecap)
            Shortcuts::Get<InfiniteMode>()->ShowRecap();
        Owner().SetActive(false);
    });
}
