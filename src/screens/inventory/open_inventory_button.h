#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// The way into the inventory. It marks drone modules and skins that the player has not seen, and points itself out to
/// a player who has come some way without opening it.
class OpenInventoryButton : public UIBehaviour {
public:
    void OpenInventory();
    void CheckFTUE();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;

    void OnEnterGameOver();
    void OnExitGameOver();
    Routine FTUERoutine();

    Ref<Object> m_unseenMarker;
    bool m_isShowingFTUE = false;
};
