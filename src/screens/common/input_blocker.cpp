#include "screens/common/input_blocker.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InputBlocker);

void InputBlocker::OnCreate() {
    Shortcuts::InitSingleton(this);
    SetInputBlocked(false);
}
