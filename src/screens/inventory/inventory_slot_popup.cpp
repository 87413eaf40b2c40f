#include "screens/inventory/inventory_slot_popup.h"

#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "ui_framework/views/ui_view.h"

namespace {

/// Canvas units below the last row.
constexpr float kRoomWhileOpen = 700;
constexpr float kRoomWhileClosed = 250;

} // namespace

void InventorySlotPopup::Describe(Fields& fields) {
    fields.Required("m_layout", m_layout);
    fields.Optional("m_slotScale", m_slotScale);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Required("m_contentPanel", m_contentPanel);
    fields.Optional("m_scrollRatio", m_scrollRatio);
    fields.Operation("Dismiss", this, &InventorySlotPopup::Dismiss);
}

void InventorySlotPopup::OnStart() {
    m_contentPanelLayout = m_contentPanel->GetComponent<ColumnLayout>();
    GetUIView()->Hide(true);
}

void InventorySlotPopup::OpenOn(const Ref<Object>& slot, const Ref<Object>& copy) {
    GetUIView()->Hide(true);
    SetRoomBelowGrid(kRoomWhileOpen);
    BehaviourExt::InvokeNextFrame(this, [this, slot, copy] {
        FocusOnTransform(*slot);
        BehaviourExt::InvokeNextFrame(this, [this, slot, copy] {
            PlaceOn(*slot, *copy);
            Fill();
            GetUIView()->Show();
        });
    });
}

void InventorySlotPopup::PlaceOn(Object& slot, Object& copy) {
    const Vec2 size = RectTransform::Of(slot).Size() * m_slotScale;
    RectTransform::Of(Owner()).SetSize(size + m_layout->Padding().Total().x);
    RectTransform::Of(copy).SetSize(size);
    Owner().SetPosition(slot.Position());
}

void InventorySlotPopup::Dismiss() {
    if (m_scrollRect->IsEnabled())
        GetUIView()->Hide();
}

void InventorySlotPopup::OnHiding() {
    SetRoomBelowGrid(kRoomWhileClosed);
}

void InventorySlotPopup::SetRoomBelowGrid(float height) {
    Insets padding = m_contentPanelLayout->Padding();
    padding.bottom = height;
    m_contentPanelLayout->SetPadding(padding);
}

void InventorySlotPopup::FocusOnTransform(const Object& target) {
    m_scrollRect->ScrollTo(target, m_scrollRatio);
}
