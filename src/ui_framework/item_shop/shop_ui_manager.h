#pragma once

#include "engine/animation/tween.h"
#include "engine/canvas/pointer.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {

class ShopSettings;
class UIShopPage;

/// A shop whose pages lie side by side on a strip, which swipes, arrows and dots move. The pages are made one frame
/// after it starts. As a `DragHandler` it claims swipes, so that one is not also a tap on the slot that travels with
/// the finger.
class ShopUIManager : public UIBehaviour, public DragHandler {
public:
    /// The new page and the old one; raised while the old one is still current.
    Event<int, int> OnPageChanged;
    /// Set while a random unlock runs: pages do not change, and buttons refuse.
    bool LockControls = false;

    /// Refused for a page that does not exist, and during a swipe.
    void GoToPage(int pageNumber);
    void GoToNextPage() { GoToPage(CurrentPageIndex() + 1); }
    void GoToPreviousPage() { GoToPage(CurrentPageIndex() - 1); }
    float GetPositionForPage(int pageNumber) const { return -m_screenWidth * static_cast<float>(pageNumber); }

    int CurrentPageIndex() const;
    int PageAmount() const;
    const std::vector<Ref<UIShopPage>>& UIShopPages() const { return m_pages; }
    Ref<UIShopPage> CurrentPage() const { return m_pages.at(CurrentPageIndex()); }
    const ShopSettings& Settings() const;
    bool IsVisible() const;

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void OnShow() override;

    void SetUp();
    void InstantiateShopPage();
    void InstantiateBottomPanels();
    void FitStripToPages();
    void ShowBottomPanel(int pageNumber);
    void FollowFinger();
    /// A swipe that was under way moves on by `step` pages.
    void EndDrag(int step);

    Ref<ShopSettings> m_shopSettings;
    Ref<Object> m_shopPanelTransform; ///< Has a `LayoutElement`; its parent is one page wide.
    Ref<Object> m_slideArea;
    Ref<Object> m_layoutContainer;
    Ref<Object> m_bottomPanelContainer;

    std::optional<int> m_currentPageIndex; ///< The start page until it is set.
    std::vector<Ref<UIShopPage>> m_pages;
    std::vector<Ref<Object>> m_bottomPanels; ///< By page; may be empty or shared.
    float m_screenWidth = 0;                 ///< Of one page, in canvas units.
    Tween m_lastMoveRoutine;
    Vec2 m_mouseDragStarPos{0};
    bool m_hasHadAFrame = false;
    bool m_isDragging = false;
    bool m_horizontalScrollLocked = true; ///< False while the strip follows a finger.
};

} // namespace QuillLib
