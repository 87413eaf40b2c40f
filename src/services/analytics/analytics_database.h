#pragma once

#include <map>
#include <memory>
#include <string>

#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk {

class IFileSystem;
class ILogger;

struct AdsHistory {
    int InterstitialAdsWatched = 0;
    int RewardedAdsWatched = 0;
};

/// The game reports no levels to the SDK, so this stays as it was stored.
struct LevelHistory {
    struct Level {
        int PreviousWins = 0;
        int Attempts = 0;
    };

    int CurrentLevelId = 1;
    std::map<int, Level> Levels;
};

/// What the SDK's analytics remember of the player.
struct AnalyticsData {
    JsonToken TutorialHistory = JsonMap(); ///< Of a feature that the game does not use: kept as it is.
    Sdk::LevelHistory LevelHistory;
    Sdk::AdsHistory AdsHistory;
    JsonToken IapHistory = JsonMap(); ///< Likewise.
    std::map<std::string, std::string> UserProperties;

    /// Overwrites the members that the text names. Throws JsonException, having changed nothing.
    void Populate(std::string_view json);
    std::string ToJson() const;
};

/// That data, in a file of the SDK's folder. Its failures are logged.
class AnalyticsDatabase : public AnalyticsData {
public:
    AnalyticsDatabase();

    void Load();
    bool Save();
    /// The same, but by a worker, for what is counted while the game runs.
    void SaveSoon() const;

private:
    bool LoadFromFile();
    bool TryPopulate(std::string_view json);

    std::shared_ptr<ILogger> m_logger;
    IFileSystem& m_fileSystem;
};

} // namespace Dasko::Sdk
