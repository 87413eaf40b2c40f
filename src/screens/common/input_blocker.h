#pragma once

#include "engine/scene/component.h"

/// One full-screen object, above every view, that swallows all touches while it is active.
///
///     Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
class InputBlocker : public Component {
public:
    /// Blocks are not counted: the last call wins, so whoever blocks unblocks in its own completion callback.
    void SetInputBlocked(bool block) { Owner().SetActive(block); }
    bool IsInputBlocked() const { return Owner().IsActiveSelf(); }

private:
    void OnCreate() override;
};
