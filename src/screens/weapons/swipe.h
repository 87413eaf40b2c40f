#pragma once

#include "engine/scene/component.h"

#include <optional>

class LayoutGroup;
class Scrollbar;
class WeaponUpgradeCarousel;

/// Where each of a row of things is centred, as a scrollbar's value from 0 to 1.
struct SnapPositions {
    int count = 0;

    float At(int index) const;
    /// The one that is nearest; none exactly halfway between two.
    std::optional<int> Nearest(float value) const;
};

/// Snaps the row of weapon cards so that one is in the middle, grows that one and gives it the focus.
class Swipe : public Component {
public:
    struct SideInsets {
        int left = 0;
        int right = 0;
    };

    /// The room before the first card and after the last, on a screen of that many pixels.
    static SideInsets InsetsFor(Vec2 screenSize);
    static float GetLeftFactor(float percent);
    static float GetRightFactor(float percent);

    void SwapToChildIndex(const Object& child);
    void SwapRight() { SwapTo(currentChildPosition + 1); }
    void SwapLeft() { SwapTo(currentChildPosition - 1); }

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { m_hasTarget = false; }
    void OnUpdate() override;

    SnapPositions Positions() const { return {Owner().ChildCount()}; }
    void SwapTo(int index);
    void FitToScreen();
    void Snap();
    void ScaleCards() const;

    Ref<Object> scrollbarObject;
    Ref<LayoutGroup> layoutGroup;
    float scrollableObjectMaxScale = 1.3f;
    float scrollableObjectMinScale = 0.9f;

    Ref<Scrollbar> scrollbar;
    float scroll_pos = 0;
    int currentChildPosition = 0;
    bool isAutoScrolling = false;
    /// Focusing a card equips it, so none gets the focus before the carousel has chosen one.
    bool m_hasTarget = false;
};

/// The row of dots that mirrors the cards.
class DotCarousel : public Component {
public:
    void InitializeDotCarousel();
    void ClearDotCarousel();

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { InitializeDotCarousel(); }
    void OnDisable() override { ClearDotCarousel(); }
    void OnUpdate() override;

    Ref<WeaponUpgradeCarousel> m_mainCarousel;
    Ref<Object> scrollbarObject;
    Ref<Scrollbar> mainScroll;
    Ref<Object> m_dotTemplate;
    float scrollableObjectMaxScale = 1.5f;
    float scrollableObjectMinScale = 0.9f;

    Ref<Scrollbar> scrollbar;
};
