#pragma once

// What the tabs of the inventory share.

#include "engine/animation/tween.h"
#include "engine/canvas/pointer.h"
#include "engine/math/color.h"
#include "engine/scene/authored_event.h"
#include "screens/inventory/inventory_tab.h"

class GridLayout;
class Image;
class Text;

/// Opens one tab, and is lit while that tab is the current one.
class TabButton : public UIBehaviour {
public:
    void OnClick();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    void OnTabChange(InventoryTab::ETabType oldTab, InventoryTab::ETabType newTab);
    void SetLit(bool lit);

    InventoryTab::ETabType m_tabType = InventoryTab::ETabType::WEAPON;
    Ref<Image> m_tabImage;
    Ref<Object> m_highlight;
    Ref<Text> m_title;
    Color m_highlightColor;
    Color m_textColorActive;
    Color m_textColorInactive;
    Color m_baseColor;
};

/// A decoration that belongs to some of the tabs, and springs up when the player comes from another one.
class SpawnOnInventoryTab : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    void OnTabChange(InventoryTab::ETabType oldTab, InventoryTab::ETabType newTab);
    bool BelongsTo(InventoryTab::ETabType tab) const;

    std::vector<InventoryTab::ETabType> m_tabTypes;
    bool m_noAnim = false;
    Tween m_tween;
    Vec3 m_originalScale{1};
};

/// Reports a touch on its area, and every frame of a vertical drag anywhere, so that a slot's popup can make way.
class InventoryScrollView : public Component, public PressHandler {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void OnPointerDown(const PointerEvent&) override { m_onClick(); }

    AuthoredEvent m_onClick;
    float m_lastPositionY = 0; ///< Where the finger came down.
};

/// Gives the grid beside it square cells that fill the canvas's reference width, whatever the screen's.
class ResponsiveGridCellSize : public UIBehaviour {
public:
    void UpdateGridSize();

private:
    void OnStart() override { UpdateGridSize(); }

    Ref<GridLayout> m_gridLayout;
};
