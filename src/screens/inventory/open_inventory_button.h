#pragma once

#include "screens/lobby/lobby_controls.h"

/// The way into the inventory. It comes with the level at which it points itself out, and marks drone modules and skins
/// that the player has not seen.
class OpenInventoryButton : public AwayInDefeat {
public:
    void OpenInventory();
    void CheckFTUE();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;

    void PointOut();

    Ref<Object> m_button;
    Ref<Object> m_unseenMarker;
    bool m_isShowingFTUE = false;
};
