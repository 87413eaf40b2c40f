#pragma once

#include "engine/scene/component.h"

class Renderer;

/// Paints the stretch of floor that a zombie is about to strike, and fills it up as the blow comes closer.
class AttackWarning : public Component {
public:
    /// In metres, whatever the zombie's scale; `progress` reaches 1 as the blow lands.
    void Show(float width, float length, float progress);
    void Hide();

private:
    void Describe(Fields& fields) override;
    void OnDisable() override { Hide(); }

    Ref<Renderer> m_mark; ///< A unit square that lies on the floor ahead of its object.
};
