#pragma once

#include <cstdint>

namespace Dasko::Sdk {

/// Calendar time spent in the foreground, over all runs. A run that ends without a pause loses its share.
class GameplayClock {
public:
    static constexpr const char* CurrentGameplayTimeKey = "com.daskogames.daskotolva.current_gameplay_seconds";

    GameplayClock() { OnApplicationPause(false); }

    std::int64_t GetTotalGameplaySeconds() const;
    std::int64_t GameplaySeconds() const { return GetTotalGameplaySeconds(); }
    void OnApplicationPause(bool paused);

private:
    std::int64_t m_currentGameplayTime = 0;
    std::int64_t m_gameplayResumedTimestamp = 0;
};

} // namespace Dasko::Sdk
