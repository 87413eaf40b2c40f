#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Renderer;

/// Paints the default skin in the colours of the game parameters. The other skins have their own.
class PlayerColorHandler : public Component {
public:
    void RefreshBodyColor(Color color);
    void RefreshOutlineColor(Color color);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnPlayerSkinChanged();

    Ref<Renderer> m_skinnedMeshRenderer;
};
