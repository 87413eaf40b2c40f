#pragma once

#include "engine/scene/component.h"

/// The floating bubble that offers a reward for a video.
// TODO: there is no bubble yet, and nothing creates or registers this.
class BubbleRV : public Component {
public:
    void ForceShowSpecialBubble() {}
};
