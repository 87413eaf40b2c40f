/*
 * Adds the seconds since the last resume to the total that the last pause stored.
 */
#include "services/analytics/gameplay_clock.h"

#include "engine/platform/preferences.h"
#include "services/analytics/stored_numbers.h"

namespace Dasko::Sdk {

std::int64_t GameplayClock::GetTotalGameplaySeconds() const {
    // With 100 seconds stored and a resume at 1000, the time 1030 gives 130.
    return UnixNow() - m_gameplayResumedTimestamp + m_currentGameplayTime;
}

void GameplayClock::OnApplicationPause(bool paused) {
    if (paused)
        return Preferences::SetString(CurrentGameplayTimeKey, std::to_string(GetTotalGameplaySeconds()));
    m_currentGameplayTime = StoredSeconds(CurrentGameplayTimeKey).value_or(0);
    m_gameplayResumedTimestamp = UnixNow();
}

} // namespace Dasko::Sdk
