#pragma once

#include "economy/rewards/reward_base.h"
#include "ui_framework/views/ui_behaviour.h"

class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// How a card or a slot shows a reward.
namespace RewardDisplay {

/// Its icon and, where that matters, "x" and its amount.
void Show(const RewardBase& reward, const RewardBase::OverrideData& overrideData, Image& icon, Text& amount);
/// Names gems, coins, drone parts and skins. Any other kind leaves the label as it is, and gives false.
bool ShowKind(const RewardBase& reward, TranslateTMP& label);

} // namespace RewardDisplay

/// A screen that pays rewards, one at a time, through its two fly-ins and its drone bar. Its view hides by
/// DISABLE_CANVAS.
class ClaimScreen : public UIBehaviour {
public:
    bool IsPaying() const { return m_isPaying; }

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    /// Blocks input, which `onEnd` has to release. That may run before this returns.
    void Pay(RewardBase& reward, RewardBase::OverrideData overrideData, Vec3 flyInFrom, Vec3 droneBarAt,
             std::function<void()> onEnd);
    bool IsCountingDroneParts() const;

private:
    Ref<CurrencyFXUI> m_coinFx;
    Ref<CurrencyFXUI> m_hcFx;
    Ref<DroneProgressBarWidget> m_droneProgressBarWidget;

    Vec3 m_droneBarScale{1};
    bool m_isPaying = false;
};
