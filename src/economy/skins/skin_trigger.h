#pragma once

#include "combat/player/visit.h"
#include "engine/animation/tween.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

class Image;

/// The circle in the base that opens the skins of the inventory. It shrinks away while a level is played.
class SkinTrigger : public Component {
protected:
    void Describe(Fields& fields) override;
    void OnStart() override;
    virtual void OnGameStart();
    virtual void OnReset();
    virtual void OnPlayerEnter();

private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    Ref<Image> m_circleImage;
    Color m_circleColorEntered;

    Color m_originalCircleColor;
    Vec3 m_baseScale{1};
    bool m_isEnabled = true;
    Tween m_scaleTween;
    Visit m_visit{*this, Visit::To::Screen};
};
