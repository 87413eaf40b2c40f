/*
 * Describes the authored missions and achievements to the loader and looks them up by id. Describe
 * names the fields, and OnLoaded throws if a list uses an id twice, so that a saved id leads to
 * one definition within a list. GetRewardAmount turns a game parameter into an amount for the
 * definition's difficulty.
 */
#include "economy/missions/mission_list.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/missions/mission_handler.h"
#include "economy/rewards/reward_base.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

REGISTER_ASSET(MissionList);
REGISTER_SETTINGS(AchievementList, "achievements");

namespace {

using Definition = MissionList::MissionDefinition;

constexpr int kFallbackRewardAmount = 5;

const Definition* Find(const std::vector<Definition>& definitions, std::string_view id) {
    const auto found = std::ranges::find(definitions, id, &Definition::UniqueId);
    return found == definitions.end() ? nullptr : &*found;
}

void RequireUniqueIds(const std::vector<Definition>& definitions) {
    for (const Definition& definition : definitions) {
        // Find returns the first match, so a definition that is not its own first match repeats an
        // earlier id.
        if (Find(definitions, definition.UniqueId) != &definition)
            throw AssetError("the id \"" + definition.UniqueId + "\" is used twice");
    }
}

} // namespace

void MissionList::MissionDefinition::Describe(Fields& fields) {
    fields.Required("UniqueId", UniqueId);
    fields.Required("Type", Type);
    fields.Required("Reward", Reward);
    fields.Optional("MissionDifficulty", MissionDifficulty);
}

int MissionList::MissionDefinition::GetRewardAmount() const {
    // One amount for each difficulty, in the order of the enum: 5_10_20 gives 10 for Medium.
    const std::vector<std::string> amounts = Strings::Split(Shortcuts::GameParameters().MissionsRewards.Value(), '_');
    // A wrong number of parts takes the fallback for every difficulty, while a part that is no
    // whole number does so only for its own.
    if (std::ssize(amounts) != EnumCount<::MissionDifficulty>())
        return kFallbackRewardAmount;
    const std::string& text = amounts.at(static_cast<std::size_t>(MissionDifficulty));
    const std::optional<int> amount = Strings::ParseInt(text);
    if (!amount)
        Log::Error("MissionsRewards: \"{}\" is not a whole number", text);
    return amount.value_or(kFallbackRewardAmount);
}

void MissionList::Describe(Fields& fields) {
    fields.Required("MissionDefinitions", MissionDefinitions);
    fields.Optional("RetiredDefinitions", RetiredDefinitions);
}

void MissionList::OnLoaded() {
    // Each list is checked by itself. An id may stand in both, and GetMissionDefinition then
    // returns the offered one.
    RequireUniqueIds(MissionDefinitions);
    RequireUniqueIds(RetiredDefinitions);
}

const Definition* MissionList::GetMissionDefinition(std::string_view key) const {
    const Definition* offered = Find(MissionDefinitions, key);
    return offered ? offered : Find(RetiredDefinitions, key);
}

bool MissionList::IsRetired(std::string_view key) const {
    return Find(RetiredDefinitions, key);
}

void AchievementList::Describe(Fields& fields) {
    fields.Required("AchievementsDefinitions", AchievementsDefinitions);
}

void AchievementList::OnLoaded() {
    RequireUniqueIds(AchievementsDefinitions);
    // Reached only when the ids are unique, since the check throws.
    SettingsAssetSingleton::OnLoaded();
}

const Definition* AchievementList::GetAchievementDefinition(std::string_view key) const {
    return Find(AchievementsDefinitions, key);
}
