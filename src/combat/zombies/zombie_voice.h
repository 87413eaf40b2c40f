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

private:
    void Describe(Fields& fields) override;
};
