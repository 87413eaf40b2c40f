#pragma once

#include "core/events/token_stack.h"

#include <optional>

inline namespace QuillLib {

/// Stops game time while any owner holds a pause token, and brings the earlier time scale back after the last.
class PauseManager : public Referable {
public:
    static void RunOnStart();

    PauseManager();

    Event<bool> OnPauseChanged;

    void AddPauseToken(const Ref<Referable>& token);
    void RemovePauseToken(const Ref<Referable>& token, bool assertIfNotPresent = true);
    bool IsPaused() const { return m_storedTokens.HasToken(); }

    /// The speed of the game when it runs: during a pause, the scale that the resume restores.
    float RunningTimeScale() const;
    void SetRunningTimeScale(float scale);

private:
    void OnTokensChanged(bool paused);

    TokenStack m_storedTokens;
    std::optional<float> m_lastTimeScaleOnPause; ///< Set while time is stopped.
};

} // namespace QuillLib
