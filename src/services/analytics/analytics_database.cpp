/*
 * Keeps the SDK's remembered player data as JSON in a file of the persistent directory, and moves
 * it there from an older preferences entry. Load tries the file first and falls back on the
 * preference; both texts go through TryPopulate, which turns a parse failure into a logged false.
 * Save writes at once and reports success, while SaveSoon hands text that is already serialized to
 * a deferred write. Populate and ToJson have to agree on the member names, since one reads what
 * the other writes.
 */
#include "services/analytics/analytics_database.h"

#include "engine/base/strings.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {
namespace {

constexpr const char* kLegacyPreference = "com.daskogames.daskotolva.analytics-database";
constexpr const char* kDatabaseFilePath = "Analytics/analytics-database.json";

// A section stored as null counts as empty, so its fields keep the values they had.
JsonMap MembersOf(const JsonToken& json) {
    return json.IsNull() ? JsonMap() : json.Members();
}

// A missing member leaves the value alone, which is how defaults survive a text that lacks them.
void Read(const JsonMap& members, std::string_view name, int& value) {
    if (const JsonToken* found = members.Find(name))
        value = found->ToInt();
}

void Read(const JsonMap& members, LevelHistory& history) {
    Read(members, "CurrentLevelId", history.CurrentLevelId);
    const JsonToken* levels = members.Find("Levels");
    for (const auto& [id, json] : levels ? MembersOf(*levels) : JsonMap()) {
        // Ids are text in JSON, so "12" becomes 12. An unknown id creates a level with zero counts
        // and a known one is updated in place, so levels that the text leaves out stay.
        LevelHistory::Level& level = history.Levels[JsonToken(id).ToInt()];
        Read(MembersOf(json), "PreviousWins", level.PreviousWins);
        Read(MembersOf(json), "Attempts", level.Attempts);
    }
}

} // namespace

void AnalyticsData::Populate(std::string_view json) {
    // The members are read into a copy that replaces this object only at the end, so an exception
    // on the way loses nothing.
    AnalyticsData read = *this;
    for (const auto& [name, value] : JsonToken::Parse(json).Members()) {
        if (name == "TutorialHistory") {
            read.TutorialHistory = value;
        } else if (name == "IapHistory") {
            read.IapHistory = value;
        } else if (name == "LevelHistory") {
            // From here on sections merge field by field into what is there, except IapHistory,
            // which like TutorialHistory is raw JSON and is replaced whole. A name that matches no
            // branch is skipped, and ToJson will not write it back.
            Read(MembersOf(value), read.LevelHistory);
        } else if (name == "AdsHistory") {
            Read(MembersOf(value), "InterstitialAdsWatched", read.AdsHistory.InterstitialAdsWatched);
            Read(MembersOf(value), "RewardedAdsWatched", read.AdsHistory.RewardedAdsWatched);
        } else if (name == "UserProperties") {
            for (const auto& [key, text] : MembersOf(value))
                read.UserProperties[key] = text.ToText();
        }
    }
    *this = std::move(read);
}

std::string AnalyticsData::ToJson() const {
    JsonMap levels;
    for (const auto& [id, level] : LevelHistory.Levels)
        levels.Set(std::to_string(id), JsonMap{{"PreviousWins", level.PreviousWins}, {"Attempts", level.Attempts}});
    JsonMap properties;
    for (const auto& [key, text] : UserProperties)
        properties.Set(key, text);
    // Defaults are written too, under the names that Populate looks for. A name changed on one
    // side only would make the stored value go unread.
    const JsonMap document{
        {"TutorialHistory", TutorialHistory},
        {"LevelHistory", JsonMap{{"CurrentLevelId", LevelHistory.CurrentLevelId}, {"Levels", levels}}},
        {"AdsHistory", JsonMap{{"InterstitialAdsWatched", AdsHistory.InterstitialAdsWatched},
                               {"RewardedAdsWatched", AdsHistory.RewardedAdsWatched}}},
        {"IapHistory", IapHistory},
        {"UserProperties", properties}};
    return JsonToken(document).Dump();
}

AnalyticsDatabase::AnalyticsDatabase()
    : m_logger(LoggerFactory::Create(typeid(AnalyticsDatabase))), m_fileSystem(IFileSystem::Default()) {}

void AnalyticsDatabase::Load() {
    // A file that loads takes precedence, and the old entry is then merely deleted. An old entry
    // that is blank or cannot be parsed is deleted as well; it is kept only when it was read but
    // could not be saved.
    const bool loaded = LoadFromFile();
    if (!Preferences::Has(kLegacyPreference))
        return;
    // The old entry is the only copy until the file has been written.
    if (!loaded && TryPopulate(Preferences::GetString(kLegacyPreference)) && !Save())
        return;
    try {
        Preferences::Remove(kLegacyPreference);
    } catch (const std::exception&) {
        // The entry then stays, and the next Load tries to remove it again.
        m_logger->LogError("Error deleting player prefs key", std::current_exception());
    }
}

bool AnalyticsDatabase::LoadFromFile() {
    try {
        // A file that does not exist gives false without a log entry; only a failed read is
        // logged.
        return m_fileSystem.FileExists(kDatabaseFilePath, TargetDirectory::Persistent) &&
               TryPopulate(m_fileSystem.ReadTextFile(kDatabaseFilePath, TargetDirectory::Persistent));
    } catch (const FileOperationException&) {
        m_logger->LogError("Error reading from file", std::current_exception());
        return false;
    }
}

bool AnalyticsDatabase::TryPopulate(std::string_view json) {
    // Blank text means no data, not an error, so nothing is logged.
    if (Strings::Trim(json).empty())
        return false;
    try {
        Populate(json);
        return true;
    } catch (const JsonException&) {
        m_logger->LogError("Error error populating object from json", std::current_exception());
        return false;
    }
}

// Load relies on this result before it deletes the old entry, so a failure has to come back as
// false and not as an exception.
bool AnalyticsDatabase::Save() {
    try {
        constexpr bool kUseTwoStepSave = true;
        m_fileSystem.WriteTextFile(kDatabaseFilePath, TargetDirectory::Persistent, ToJson(), kUseTwoStepSave);
        return true;
    } catch (const std::exception&) {
        m_logger->LogError("Error saving AnalyticsDatabase", std::current_exception());
        return false;
    }
}

void AnalyticsDatabase::SaveSoon() const {
    // The text is made here, before the write is queued, so later changes to the object do not
    // reach it. The callback shares ownership of the logger and so does not depend on this
    // object's lifetime.
    Files::WriteSoon(ToPath(TargetDirectory::Persistent, kDatabaseFilePath), ToJson(),
                     [logger = m_logger] { logger->LogError("Error saving AnalyticsDatabase"); });
}

} // namespace Dasko::Sdk
