#pragma once

#include "combat/player/visit.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

inline namespace QuillLib {
class RewardedAdButton;
class UIView;
} // namespace QuillLib

/// A small tank in the base. Stepping onto it opens the offer of a ride for a video. It is away while the player rides;
/// its first child is its look.
class TryTank : public Component {
public:
    void Claim();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void Refresh(bool animated);
    void ScaleToy(Vec3 scale);

    Ref<UIView> m_uiView;
    Ref<RewardedAdButton> m_rewardedAdButton;
    Ref<Object> m_toy; ///< Out of sight while the player stands where it does.
    bool m_spawned = false;
    Visit m_visit{*this, Visit::To::Sign};
    Tween m_scaling;
    Vec3 m_toyScale{1};
    Tween m_toyScaling;
};
