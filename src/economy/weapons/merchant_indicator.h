#pragma once

#include "engine/scene/component.h"

class Image;
class RectTransform;

/// A marker on the HUD that stands over the merchant, or points to him from the edge while he is out of sight.
class MerchantIndicator : public Component {
public:
    virtual void InitializeIndicator(const Ref<Object>& target, const Ref<RectTransform>& parentRect);

protected:
    void Describe(Fields& fields) override;
    void OnLateUpdate() override;

    /// `point` is measured from the middle of the parent rectangle.
    virtual bool CheckForOffscreenTarget(Vec2 point) const;
    virtual void HandleOffScreen();
    virtual void HandleOnScreen();

private:
    Vec2 TargetOnCanvas() const;

    float arrowPadding = 0;    ///< Percent of half the parent's width that stays free at each edge.
    float zRotationOffset = 0; ///< Degrees that turn the artwork to point right.

    Ref<Object> _targetToPoint;
    Ref<Object> _fromPositionTransform;
    Ref<Image> _arrowImage;
    Ref<RectTransform> _parentRect;
};

/// Also wears a crown, while it stands upright.
class MerchantIndicatorPremium : public MerchantIndicator {
private:
    void Describe(Fields& fields) override;
    void HandleOffScreen() override;
    void HandleOnScreen() override;

    Ref<Object> premiumCrownImage;
};
