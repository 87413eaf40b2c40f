#pragma once

#include "core/fwd.h"
#include "engine/scene/component.h"

/// Counts in which rooms the player gets hurt during a level, and reports the safest of them after every wave.
class PlayerDamageHandler : public Component {
private:
    struct Zone {
        std::string room;
        int hits = 0;
    };

    void OnCreate() override;
    void OnLevelStart(EGameState state, EGameState oldState);
    void CheckZone();
    void CountHit(const std::string& room);
    void WaveEnded(int wave);

    std::vector<Zone> damageZones; ///< In the order of the first hit.
};
