#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// The lobby's heading. Each time it shows, it decides between the start button and the way to the next world.
class TitleScreen : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

    void OnLoadNewWorld();

    Ref<Object> m_levelMap;
};
