#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"

#include <nlohmann/json_fwd.hpp>

class Driver;
class IZombieKiller;
class RectTransform;
class ZombieInfo;

/// Counts how much of the fighting the player gets to see (what happens on the screen and below the level bar), and how
/// much of it his tanks do.
class FightWatch : public Referable {
public:
    explicit FightWatch(Driver& driver);

    /// The counts since the last call.
    nlohmann::json Take();

private:
    struct Share {
        int seen = 0;
        int all = 0;

        void Add(bool isSeen) {
            seen += isSeen;
            ++all;
        }
    };

    void NoteFrame();
    void NoteKill(ZombieInfo& zombie, const Ref<IZombieKiller>& killer);
    bool IsInView(const ZombieInfo& zombie) const;

    Ref<RectTransform> m_levelBar;
    Share m_kills;
    Share m_ownKills;
    Share m_frames; ///< Of a running level; seen when a live zombie is in view.
    int m_tanks = 0;
    int m_tankKills = 0;
    bool m_isInTank = false;
};
