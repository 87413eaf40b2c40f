#include "ui_framework/widgets/input_blocker.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InputBlocker);

void InputBlocker::OnCreate() {
    Shortcuts::InitSingleton(this);
    SetInputBlocked(false);
}

void InputBlocker::SetInputBlocked(bool block) {
    m_isBlocked = block;
    Refresh();
}

ScopedInputBlock::ScopedInputBlock() : m_blocker(Shortcuts::Get<InputBlocker>()) {
    ++m_blocker->m_scopes;
    m_blocker->Refresh();
}

ScopedInputBlock::~ScopedInputBlock() {
    if (!m_blocker)
        return;
    --m_blocker->m_scopes;
    m_blocker->Refresh();
}
