#include "screens/inventory/inventory_widgets.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(TabButton);
REGISTER_COMPONENT(SpawnOnInventoryTab);
REGISTER_COMPONENT(InventoryScrollView);
REGISTER_COMPONENT(ResponsiveGridCellSize);

namespace {

using ETabType = InventoryTab::ETabType;

constexpr float kSpawnDelay = 0.15f;
constexpr float kSpawnSeconds = 0.3f;
constexpr float kDragPixels = 10;

} // namespace

void TabButton::Describe(Fields& fields) {
    fields.Required("m_tabType", m_tabType);
    fields.Required("m_tabImage", m_tabImage);
    fields.Required("m_highlight", m_highlight);
    fields.Required("m_title", m_title);
    fields.Required("m_highlightColor", m_highlightColor);
    fields.Required("m_textColorActive", m_textColorActive);
    fields.Required("m_textColorInactive", m_textColorInactive);
    fields.Operation("OnClick", this, &TabButton::OnClick);
}

void TabButton::OnStart() {
    m_baseColor = m_tabImage->GetColor();
    InventoryTab& frame = *Shortcuts::Get<InventoryTab>();
    frame.OnTabChange.Add(this, &TabButton::OnTabChange);
    SetLit(m_tabType == frame.CurrentTabType());
}

void TabButton::OnClick() {
    Shortcuts::Get<InventoryTab>()->ShowTab(m_tabType);
}

void TabButton::OnTabChange(ETabType, ETabType newTab) {
    SetLit(newTab == m_tabType);
}

void TabButton::SetLit(bool lit) {
    m_tabImage->SetColor(lit ? m_highlightColor : m_baseColor);
    m_highlight->SetActive(lit);
    m_title->SetColor(lit ? m_textColorActive : m_textColorInactive);
}

void SpawnOnInventoryTab::Describe(Fields& fields) {
    fields.Required("m_tabTypes", m_tabTypes);
    fields.Optional("m_noAnim", m_noAnim);
}

void SpawnOnInventoryTab::OnStart() {
    InventoryTab& frame = *Shortcuts::Get<InventoryTab>();
    frame.OnTabChange.Add(this, &SpawnOnInventoryTab::OnTabChange);
    m_originalScale = Owner().LocalScale();
    Owner().SetActive(BelongsTo(frame.CurrentTabType()));
}

bool SpawnOnInventoryTab::BelongsTo(ETabType tab) const {
    return std::ranges::find(m_tabTypes, tab) != m_tabTypes.end();
}

void SpawnOnInventoryTab::OnTabChange(ETabType oldTab, ETabType newTab) {
    if (m_noAnim || !BelongsTo(newTab))
        return Owner().SetActive(BelongsTo(newTab));
    if (BelongsTo(oldTab))
        return;
    m_tween.Kill();
    Owner().SetActive(true);
    m_tween =
        Tween::Scale(Owner(), m_originalScale, kSpawnSeconds).From(0).Delay(kSpawnDelay).Ease(Ease::OutBack).Unscaled();
}

void InventoryScrollView::Describe(Fields& fields) {
    fields.Optional("m_onClick", m_onClick);
}

void InventoryScrollView::OnUpdate() {
    const float y = Input::PointerPosition().y;
    if (Input::PointerPressed())
        m_lastPositionY = y;
    if (Input::PointerHeld() && std::abs(m_lastPositionY - y) > kDragPixels)
        m_onClick();
}

void ResponsiveGridCellSize::UpdateGridSize() {
    m_gridLayout = GetComponent<GridLayout>();
    const auto columns = static_cast<float>(m_gridLayout->Columns());
    const float width = GetComponentInParent<Canvas>()->ReferenceSize().x;
    const float gaps = m_gridLayout->Padding().Total().x + m_gridLayout->Spacing().x * (columns - 1);
    m_gridLayout->SetCellSize(Vec2((width - gaps) / columns));
}
