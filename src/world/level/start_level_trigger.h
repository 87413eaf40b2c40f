#pragma once

#include "combat/player/visit.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Image;

inline namespace QuillLib {
class TranslateTMP;
}

/// A zone on the lobby's floor. Standing in it for a second starts the level.
class StartLevelTrigger : public Component {
public:
    void Refresh();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnLevelStart();

    float m_progress = 0; ///< Seconds.
    float m_secondsUntilOpen = 0;
    bool m_inTrigger = false;
    Ref<Image> m_progressImage;
    Ref<TranslateTMP> m_levelText;
    Tween m_scaling;
    Visit m_visit{*this, Visit::To::Screen};
};
