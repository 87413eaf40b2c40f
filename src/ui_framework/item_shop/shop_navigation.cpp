/*
 * Turns the shop's pages by arrows and dots and keeps both in line with the current page. A click
 * only asks the manager for a page; the look changes when `OnPageChanged` comes back, so that a
 * swipe updates them just as well. Each control sets its first state itself on starting.
 */
#include "ui_framework/item_shop/shop_navigation.h"

#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/platform/haptics.h"
#include "ui_framework/item_shop/shop_ui_manager.h"

REGISTER_COMPONENT(ShopUIArrow, ExecuteAfterAttribute{typeid(ShopUIManager)});
REGISTER_COMPONENT(ShopUIPageDot);
REGISTER_COMPONENT(ShopUIDotList);

namespace {
constexpr float kArrowSeconds = 0.3f;
constexpr float kDotSeconds = 0.4f;
} // namespace

void ShopUIArrow::Describe(Fields& fields) {
    fields.Optional("m_isPreviousArrow", m_isPreviousArrow);
    fields.Operation("ChangePage", this, &ShopUIArrow::ChangePage);
}

void ShopUIArrow::OnStart() {
    m_shopUIManager = GetComponentInParent<ShopUIManager>();
    m_shopUIManager->OnPageChanged.Add(this, [this](int page, int) { ApplyPage(page); });
    // Takes the authored scale as the starting state, so that `ApplyPage` animates only if the
    // first page calls for the other one.
    m_isShown = Owner().LocalScale().x >= 0.01f;
    ApplyPage(m_shopUIManager->CurrentPageIndex());
}

void ShopUIArrow::ApplyPage(int page) {
    // With three pages, the previous arrow hides on page 0 and the next arrow on page 2. With a
    // single page both hide.
    const bool shown = page != (m_isPreviousArrow ? 0 : m_shopUIManager->PageAmount() - 1);
    if (std::exchange(m_isShown, shown) == shown)
        return;
    m_lastTween.Kill();
    m_lastTween = Tween::Scale(Owner(), shown ? 1 : 0, kArrowSeconds).Ease(shown ? Ease::OutBack : Ease::InCubic);
}

void ShopUIArrow::ChangePage() {
    Haptics::Play(HapticPreset::Selection);
    // Completed and not killed, so that the punch starts from the full resting scale.
    m_lastTween.Complete();
    // A punch on a hidden arrow would make it visible for a moment.
    if (m_isShown)
        m_lastTween = Tween::PunchScale(Owner(), {0.3f, 0.3f, 0}, kArrowSeconds, 1);
    // May ask for -1 or for one past the last page, which `GoToPage` ignores.
    m_shopUIManager->GoToPage(m_shopUIManager->CurrentPageIndex() + (m_isPreviousArrow ? -1 : 1));
}

void ShopUIPageDot::Describe(Fields& fields) {
    fields.Required("m_image", m_image);
    fields.Optional("m_activeColor", m_activeColor);
    fields.Optional("m_inactiveColor", m_inactiveColor);
    fields.Optional("m_activeScale", m_activeScale);
    fields.Operation("OnClick", this, &ShopUIPageDot::OnClick);
}

void ShopUIPageDot::Init(const Ref<ShopUIDotList>& dotList, int pageNumber) {
    m_shopUIDotList = dotList;
    m_pageNumber = pageNumber;
}

void ShopUIPageDot::OnClick() {
    m_shopUIDotList->OnDotClicked(m_pageNumber);
}

void ShopUIPageDot::TweenTo(float scale, Color color) {
    // Both tweens start from the present look, so a dot that is switched again halfway turns back
    // without a jump.
    m_scaleTweener.Kill();
    m_colorTweener.Kill();
    m_scaleTweener = Tween::Scale(Owner(), scale, kDotSeconds);
    m_colorTweener = Tween::Property(m_image, &Image::GetColor, &Image::SetColor, color, kDotSeconds);
}

void ShopUIDotList::Describe(Fields& fields) {
    fields.Required("m_shopUIManager", m_shopUIManager);
    fields.Required("m_pageDotTemplate", m_pageDotTemplate);
}

void ShopUIDotList::OnStart() {
    for (int page = 0; page < m_shopUIManager->PageAmount(); ++page) {
        // Created in page order, because `OnPageChanged` uses page numbers as indices into
        // `m_dots`.
        m_dots.push_back(Instantiate(m_pageDotTemplate, Owner()));
        m_dots.back()->Init(this, page);
    }
    m_shopUIManager->OnPageChanged.Add(this, &ShopUIDotList::OnPageChanged);
    m_dots[m_shopUIManager->CurrentPageIndex()]->SetActive();
}

void ShopUIDotList::OnPageChanged(int newPage, int oldPage) {
    m_dots[oldPage]->SetInactive();
    m_dots[newPage]->SetActive();
}

void ShopUIDotList::OnDotClicked(int pageNumber) {
    m_shopUIManager->GoToPage(pageNumber);
}
