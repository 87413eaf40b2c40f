#pragma once

#include "ui_framework/views/ui_behaviour.h"

class LayoutElement;

/// The way to the privacy settings. Where no consent is needed it is hidden, and leaves no gap in its layout.
class GDPRButton : public UIBehaviour {
public:
    void OnClick();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

    Ref<Object> m_button;
    Ref<LayoutElement> m_layoutElement;
};

/// Opens a web address in the player's browser.
class OpenURL : public Component {
public:
    void OpenUrl();

private:
    void Describe(Fields& fields) override;

    std::string m_url;
};
