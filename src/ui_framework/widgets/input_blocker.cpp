#include "ui_framework/widgets/input_blocker.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InputBlocker);

void InputBlocker::OnCreate() {
    Shortcuts::InitSingleton(this);
    SetInputBlocked(false);
}

ScopedInputBlock::ScopedInputBlock() : m_blocker(Shortcuts::Get<InputBlocker>()) {
    m_blocker->SetInputBlocked(true);
}

ScopedInputBlock::~ScopedInputBlock() {
    if (m_blocker)
        m_blocker->SetInputBlocked(false);
}
