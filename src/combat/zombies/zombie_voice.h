#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

/// What a type of zombie sounds like. The sound groups limit their own rate, so a horde may call on them freely.
class ZombieVoice : public Component {
public:
    SoundName Arrival; ///< Heard wherever it spawns.
    SoundName Groan;
    SoundName Attack;
    SoundName Special; ///< Its breath, its smash, its coming out of the ground.
    SoundName Hit;
    SoundName Death;
    SoundName Warning; ///< Over and over from the nearest of them, as they close in on the player.
    /// In place of the other two, where a boss level has no zombie of a boss type and so makes this one its boss.
    SoundName BossArrival;
    SoundName BossDeath;

private:
    void Describe(Fields& fields) override;
};
