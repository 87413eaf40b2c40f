#pragma once

#include "engine/scene/component.h"

/// One full-screen object, above every view, that swallows all touches while it is active.
///
///     Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
class InputBlocker : public Component {
public:
    /// These blocks are not counted: the last call wins, so whoever blocks unblocks in its own completion callback.
    void SetInputBlocked(bool block);
    bool IsInputBlocked() const { return Owner().IsActiveSelf(); }

private:
    friend class ScopedInputBlock;

    void OnCreate() override;
    void Refresh() { Owner().SetActive(m_isBlocked || m_scopes > 0); }

    bool m_isBlocked = false;
    int m_scopes = 0;
};

/// Blocks input for as long as it lives, whatever others block and unblock meanwhile, so a routine that dies at a wait
/// does not leave the screen dead.
class [[nodiscard]] ScopedInputBlock {
public:
    ScopedInputBlock();
    ScopedInputBlock(const ScopedInputBlock&) = delete;
    ScopedInputBlock& operator=(const ScopedInputBlock&) = delete;
    ~ScopedInputBlock();

private:
    Ref<InputBlocker> m_blocker;
};
