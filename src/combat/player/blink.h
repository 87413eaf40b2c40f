#pragma once

#include "engine/async/routine.h"

class Renderer;

/// Flashes the player or a bot for as long as a hit leaves him immortal.
Routine BlinkWhileImmortal(Ref<Renderer> renderer);
