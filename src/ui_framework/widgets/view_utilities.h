#pragma once

#include "engine/physics/layers.h"
#include "ui_framework/views/ui_behaviour.h"

class Camera;
class Image;

/// Spares the main camera from drawing the world behind a view that covers all of it.
class HideGame : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnFullyShown() override;
    void OnHiding() override;

    void Mask();

    LayerMask m_layerMask; ///< What is still drawn.
    bool m_onShowInsteadOfFullyShown = false;
    Ref<Camera> m_camera; ///< While it is masked.
    LayerMask m_originalMask;
};

/// Shows a backdrop only while at least one child of this object is active.
class HideImageIfEmpty : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void VisibleUpdate() override;

    Ref<Image> m_imageToHide;
};

/// Shuffles a row of four or more choices each time it is activated, and keeps three of them.
class ChildOrderRandomizer : public Component {
public:
    void RandomizePowerups();

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { RandomizePowerups(); }
};
