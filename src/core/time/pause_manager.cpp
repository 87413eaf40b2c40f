/*
 * Game time stops and resumes in answer to the token stack's change event, not in the add and
 * remove calls themselves. While paused, the scale to return to sits in an optional, and the
 * running-scale accessors are redirected there, so the speed can be changed without waking the
 * game.
 */
#include "core/time/pause_manager.h"

#include "core/shortcuts.h"
#include "engine/base/log.h"
#include "engine/base/time.h"

void PauseManager::RunOnStart() {
    QuillLibCoreShortcuts::InitSingleton(CreateForRun<PauseManager>().Get());
}

PauseManager::PauseManager() {
    m_storedTokens.OnChanged.Add(this, &PauseManager::OnTokensChanged);
}

void PauseManager::AddPauseToken(const Ref<Referable>& token) {
    // A repeated add is logged and not stored, so one removal is enough to release a token.
    if (m_storedTokens.IsHeldBy(token))
        Log::Error("Trying to add the same token multiple time{}", TokenName(*token));
    else
        m_storedTokens.AddToken(token);
}

void PauseManager::RemovePauseToken(const Ref<Referable>& token, bool assertIfNotPresent) {
    if (m_storedTokens.IsHeldBy(token))
        m_storedTokens.RemoveToken(token);
    else if (assertIfNotPresent)
        Log::Error("Trying to remove a token which is not stored {}", TokenName(*token));
}

float PauseManager::RunningTimeScale() const {
    return m_lastTimeScaleOnPause.value_or(Time::Scale());
}

void PauseManager::SetRunningTimeScale(float scale) {
    if (m_lastTimeScaleOnPause)
        m_lastTimeScaleOnPause = scale;
    else
        Time::SetScale(scale);
}

void PauseManager::OnTokensChanged(bool paused) {
    // Must be read before the optional changes: on resume it holds the saved scale, which the
    // reset discards. A pause at 0.5 saves 0.5 and sets 0; the resume reads 0.5 back and sets it.
    const float running = RunningTimeScale();
    m_lastTimeScaleOnPause = paused ? std::optional(running) : std::nullopt;
    Time::SetScale(paused ? 0 : running);
    OnPauseChanged(paused);
}
