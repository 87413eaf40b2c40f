#include "world/modes/infinite_mode_wave_logic.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InfiniteModeWaveLogic, -950);

void InfiniteModeWaveLogic::OnCreate() {
    Shortcuts::InitSingleton(this);
}
