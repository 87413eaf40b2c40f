#pragma once

#include "engine/scene/component.h"

class NarratorLine;

/// Until the tutorial is over, has the narrator tell a player who stands and watches how they tear at a gate that his
/// gun does not reach them from there.
class OutOfReachHint : public Component {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    Ref<NarratorLine> m_line;
    float m_secondsWatched = 0;
    bool m_isSpeaking = false;
};
