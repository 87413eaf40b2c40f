/*
 * Lays the shop's pages out on one strip and slides it to the current page. `SetUp` builds the
 * pages, then the bottom panels, and fits the strip's height. From then on `OnUpdate` tracks a
 * swipe through `FollowFinger` to `EndDrag`, which leaves the turn to `GoToPage`, as arrows and
 * dots do. `m_horizontalScrollLocked` is false while a swipe moves the strip, and `LockControls`
 * keeps the page from changing.
 */
#include "ui_framework/item_shop/shop_ui_manager.h"

#include "core/input/input_helper.h"
#include "engine/assets/fields.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "ui_framework/item_shop/shop_settings.h"
#include "ui_framework/item_shop/ui_shop_page.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(ShopUIManager);

namespace {

constexpr float kMoveSeconds = 0.3f;
// A swipe is measured in units of which the screen is 2.54 high.
constexpr float kSwipeUnitsPerScreen = 2.54f;
constexpr float kSwipeBegins = 0.1f;
constexpr float kSwipeTurnsPage = 0.3f;

} // namespace

void ShopUIManager::Describe(Fields& fields) {
    fields.Required("m_shopSettings", m_shopSettings);
    fields.Required("m_shopPanelTransform", m_shopPanelTransform);
    fields.Required("m_slideArea", m_slideArea);
    fields.Required("m_layoutContainer", m_layoutContainer);
    fields.Required("m_bottomPanelContainer", m_bottomPanelContainer);
    fields.Operation("GoToPage", this, &ShopUIManager::GoToPage);
    fields.Operation("GoToNextPage", this, &ShopUIManager::GoToNextPage);
    fields.Operation("GoToPreviousPage", this, &ShopUIManager::GoToPreviousPage);
}

const ShopSettings& ShopUIManager::Settings() const {
    return *m_shopSettings;
}

int ShopUIManager::CurrentPageIndex() const {
    // Until the first `GoToPage` the start page stands in. That first call therefore sees no
    // change of page and raises no event.
    return m_currentPageIndex.value_or(m_shopSettings->StartPage);
}

int ShopUIManager::PageAmount() const {
    return static_cast<int>(m_shopSettings->ShopPage.size());
}

bool ShopUIManager::IsVisible() const {
    return GetUIView()->IsVisible();
}

void ShopUIManager::SetUp() {
    InstantiateShopPage();
    InstantiateBottomPanels();
    FitStripToPages();
}

void ShopUIManager::OnShow() {
    for (const Ref<UIShopPage>& page : m_pages)
        page->OnShow();
}

void ShopUIManager::InstantiateShopPage() {
    // The layout has to be current before the width is read from it.
    Layouts::RebuildNow(*m_layoutContainer);
    m_screenWidth = RectTransform::Of(*m_shopPanelTransform->Parent()).Width();
    for (const ShopPage& definition : m_shopSettings->ShopPage) {
        const Ref<UIShopPage> page = Instantiate(definition.PageTemplate, m_slideArea);
        RectTransform& rect = RectTransform::Of(page->Owner());
        // The page is offset against the strip: if the strip moves to -1000 to show page 1, that
        // page stands at +1000. The size of `m_pages` is this page's index, as it is added only
        // below.
        rect.SetAnchoredPosition(rect.AnchoredPosition() -
                                 Vec2(GetPositionForPage(static_cast<int>(m_pages.size())), 0));
        page->Init(definition);
        m_pages.push_back(page);
    }
    // The bottom panels do not exist yet, so this call skips them and `InstantiateBottomPanels`
    // shows the first one itself.
    GoToPage(CurrentPageIndex());
}

void ShopUIManager::InstantiateBottomPanels() {
    const std::vector<ShopPage>& pages = m_shopSettings->ShopPage;
    for (const ShopPage& page : pages) {
        // Finds the first page with the same template. For templates A, B, A the third page finds
        // index 0, which already has a panel, and shares it. Every page gets an entry, an empty
        // one if it has no template, so page numbers index the list.
        const auto first = std::ranges::find(pages, page.BottomTemplate, &ShopPage::BottomTemplate) - pages.begin();
        if (first < std::ssize(m_bottomPanels))
            m_bottomPanels.push_back(m_bottomPanels[first]);
        else if (page.BottomTemplate)
            m_bottomPanels.push_back(InstantiateInactive(page.BottomTemplate, m_bottomPanelContainer));
        else
            m_bottomPanels.emplace_back();
    }
    ShowBottomPanel(CurrentPageIndex());
}

void ShopUIManager::FitStripToPages() {
    float height = 0;
    for (const Ref<Object>& page : m_slideArea->Children()) {
        Layouts::RebuildNow(*page);
        // The strip takes the height of the tallest page, measured after that page's own layout is
        // rebuilt.
        height = std::max(height, RectTransform::Of(*page).Height());
    }
    LayoutElement& strip = *m_shopPanelTransform->GetComponent<LayoutElement>();
    strip.SetMinSize({strip.MinSize().x, height});
    Layouts::RebuildNow(*m_layoutContainer);
}

void ShopUIManager::GoToPage(int pageNumber) {
    const int old = CurrentPageIndex();
    // While the controls are locked, a call for the current page still passes, so that an
    // interrupted swipe can slide back.
    if (pageNumber < 0 || pageNumber >= PageAmount() || !m_horizontalScrollLocked ||
        (LockControls && pageNumber != old))
        return;
    m_lastMoveRoutine.Kill();
    m_lastMoveRoutine = Tween::LocalX(m_slideArea, GetPositionForPage(pageNumber), kMoveSeconds);
    // `CurrentPageIndex` still returns the old page here, so listeners have to use the arguments.
    if (pageNumber != old)
        OnPageChanged(pageNumber, old);
    // Before the panel shows, because one that is new reads its price from the current page.
    m_currentPageIndex = pageNumber;
    // Pages that share a panel keep it in place, without hiding it and growing it again.
    if (!m_bottomPanels.empty() && m_bottomPanels[pageNumber] != m_bottomPanels[old]) {
        if (m_bottomPanels[old])
            m_bottomPanels[old]->SetActive(false);
        ShowBottomPanel(pageNumber);
    }
}

void ShopUIManager::ShowBottomPanel(int pageNumber) {
    if (const Ref<Object> panel = m_bottomPanels[pageNumber]) {
        panel->SetActive(true);
        Tween::Scale(panel, 1, kMoveSeconds).From(0).Ease(Ease::OutBack);
    }
}

// The first update only sets the flag, and the second builds the shop.
void ShopUIManager::OnUpdate() {
    // Counted here because a waiting routine would die with a view that deactivates itself in its first frame.
    if (m_pages.empty() && std::exchange(m_hasHadAFrame, true))
        SetUp();
    if (!IsVisible() || LockControls || m_lastMoveRoutine.IsActive()) {
        // Breaks off a drag under way and sends the strip back to its page. If no swipe has moved
        // the strip, this just clears the flag.
        EndDrag(0);
    } else if (m_isDragging) {
        FollowFinger();
    } else if (InputHelper::IsTouchDown(0)) {
        m_mouseDragStarPos = InputHelper::GetTouchPosition(0);
        m_isDragging = true;
    }
}

void ShopUIManager::FollowFinger() {
    const Vec2 pixels = InputHelper::GetTouchPosition(0) - m_mouseDragStarPos;
    // Both axes are divided by the height, so that they compare. On a screen 1000 pixels high, 100
    // pixels measure 0.254, which moves the strip but does not turn the page.
    const Vec2 swipe = glm::abs(pixels) / static_cast<float>(Screen::Height()) * kSwipeUnitsPerScreen;
    // A swipe to the right goes to the previous page. The step has no effect if the strip was
    // never released, as in a mostly vertical swipe.
    if (InputHelper::IsTouchUp(0))
        return EndDrag(swipe.x <= kSwipeTurnsPage ? 0 : (pixels.x >= 0 ? -1 : 1));
    // The touch is gone without having been reported as lifted, so the page stays.
    if (!InputHelper::IsTouch(0))
        return EndDrag(0);

    // Once released, the strip follows the finger until `EndDrag`, even if the swipe turns
    // vertical or comes back.
    if (swipe.x >= kSwipeBegins && swipe.x >= swipe.y)
        m_horizontalScrollLocked = false;
    if (m_horizontalScrollLocked)
        return;
    const float units = pixels.x * RectTransform::Of(Owner()).Width() / static_cast<float>(Screen::Width());
    Vec3 position = m_slideArea->LocalPosition();
    // The last page has the lowest position and the first has 0, so the strip cannot be dragged
    // beyond either end.
    position.x = std::clamp(GetPositionForPage(CurrentPageIndex()) + units, GetPositionForPage(PageAmount() - 1), 0.0f);
    m_slideArea->SetLocalPosition(position);
}

void ShopUIManager::EndDrag(int step) {
    m_isDragging = false;
    // Locked again before the call, because `GoToPage` ignores requests while the strip is
    // released. At either end the clamp turns the step into a slide back to the same page.
    if (!std::exchange(m_horizontalScrollLocked, true))
        GoToPage(std::clamp(CurrentPageIndex() + step, 0, PageAmount() - 1));
}
