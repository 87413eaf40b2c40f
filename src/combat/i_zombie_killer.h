#pragma once

class ZombieInfo;

/// Whoever can be credited with a kill. An implementer also derives from `Referable`, as every component does.
class IZombieKiller {
public:
    virtual ~IZombieKiller() = default;

    /// Called once for each kill, while the zombie's object is still in play.
    virtual void OnKillZombie(ZombieInfo& zombie) = 0;
};
