#include "world/modes/infinite_mode.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InfiniteMode, -950);

bool InfiniteMode::IsRunning() {
    const Ref<InfiniteMode> mode = Shortcuts::Get<InfiniteMode>();
    return mode && mode->IsInInfiniteMode();
}

void InfiniteMode::OnCreate() {
    Shortcuts::InitSingleton(this);
}
