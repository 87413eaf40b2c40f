#pragma once

#include "engine/scene/component.h"

class Button;

/// The currency bar at the top of the screen. Screens that keep the player from the gem offers switch its button off.
class CoinScreen : public Component {
public:
    void DisableCoinInteraction(bool disable);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override { m_weaponTokensWidget->SetActive(false); }

    Ref<Object> m_weaponTokensWidget;
    Ref<Button> m_gemsInputButton;
    Ref<Object> m_gemsInputIcon;
};
