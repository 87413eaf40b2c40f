#pragma once

// The arrows and dots that turn the item shop's pages.

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Image;

inline namespace QuillLib {

class ShopUIDotList;
class ShopUIManager;

/// Turns one page, and shrinks away where there is none to turn to.
class ShopUIArrow : public Component {
public:
    void ChangePage();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void ApplyPage(int page);

    bool m_isPreviousArrow = false;
    Ref<ShopUIManager> m_shopUIManager;
    bool m_isShown = true;
    Tween m_lastTween;
};

class ShopUIPageDot : public Component {
public:
    void Init(const Ref<ShopUIDotList>& dotList, int pageNumber);
    void SetActive() { TweenTo(m_activeScale, m_activeColor); }
    void SetInactive() { TweenTo(1, m_inactiveColor); }
    void OnClick();

private:
    void Describe(Fields& fields) override;
    void TweenTo(float scale, Color color);

    Ref<Image> m_image;
    Color m_activeColor;
    Color m_inactiveColor;
    float m_activeScale = 1;

    int m_pageNumber = 0;
    Ref<ShopUIDotList> m_shopUIDotList;
    Tween m_scaleTweener;
    Tween m_colorTweener;
};

/// Holds a dot for each page.
class ShopUIDotList : public Component {
public:
    void OnDotClicked(int pageNumber);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnPageChanged(int newPage, int oldPage);

    Ref<ShopUIManager> m_shopUIManager;
    Ref<ShopUIPageDot> m_pageDotTemplate;
    std::vector<Ref<ShopUIPageDot>> m_dots;
};

} // namespace QuillLib
