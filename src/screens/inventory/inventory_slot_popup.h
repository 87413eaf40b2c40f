#pragma once

#include "ui_framework/views/ui_behaviour.h"

class ColumnLayout;
class RectTransform;
class ScrollView;

/// A view that lies on the tapped slot of a scrolled grid, and frames an enlarged copy of it.
class InventorySlotPopup : public UIBehaviour {
public:
    /// Makes way for a finger on the grid, except while a guide holds the grid still.
    void Dismiss();
    /// Scrolls until the target is `m_scrollRatio` of the way down the visible part.
    void FocusOnTransform(const Object& target);

protected:
    void Describe(Fields& fields) override;
    void OnStart() override;

    /// Takes two frames: one to make room below the grid, and one to scroll.
    void OpenOn(const Ref<Object>& slot, const Ref<Object>& copy);
    /// Sets up the copy and the buttons, just before the popup shows.
    virtual void Fill() = 0;

private:
    void OnHiding() override;

    void PlaceOn(Object& slot, Object& copy);
    void SetRoomBelowGrid(float height);

    Ref<ColumnLayout> m_layout;
    float m_slotScale = 1.1f;
    Ref<ScrollView> m_scrollRect;
    Ref<RectTransform> m_contentPanel;
    float m_scrollRatio = 0;

    Ref<ColumnLayout> m_contentPanelLayout;
};
