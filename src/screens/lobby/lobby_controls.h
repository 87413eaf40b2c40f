#pragma once

#include "engine/canvas/canvas_element.h"
#include "ui_framework/views/ui_behaviour.h"

class CanvasGroup;
class Graphic;

/// On what belongs to the lobby: it fades away, and takes no touches, as a level starts and while the player travels
/// to another world. Every place in the rails carries one.
class LobbyControls : public CanvasElement {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void Affect(CanvasState& state) const override;
    bool IsAtHome() const;

    bool m_inFights = false; ///< It stays for levels, too.
    float m_alpha = 0;
};

/// The base of a button whose view makes way for the screen of a defeat, and comes back after it.
class AwayInDefeat : public UIBehaviour {
protected:
    void OnCreate() override;

private:
    void OnEnterGameOver();
    void OnExitGameOver();
};

/// On the view of the lobby's main button, which can do nothing while a screen is about to open: it turns grey, and
/// does not sparkle.
class RestsBeforeScreens : public Component {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    Ref<Graphic> m_background;
    Ref<CanvasGroup> m_sparkle;
    Color m_restingColor;

    std::optional<Color> m_usualColor; ///< While it rests.
};
