/*
 * Decides when the configured zombie hunt is announced and offered, and shows the screen for each.
 * The timing rests on `LevelsUntilStart`, the saved start level less the current level index: the
 * announcement belongs to the levels before it reaches 0, the offer to 0 and below. `IsHuntToCome`
 * has to hold for both. Each screen is handed to `LobbyFloor` with the condition for showing it,
 * and showing it also sends a design event.
 */
#include "economy/zombie_hunt/zombie_hunt_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/assets/serial.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/preferences.h"
#include "remote_config/tuning/player_measures.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(ZombieHuntManager);

namespace {

constexpr const char* LIFETIME_REWARDED_VIDEO_ADS_WATCHED_KEY = kLifetimeRewardedVideosKey;
// A condition with this value in the configuration is left out of the decision.
constexpr int kIgnored = -1;

ZombieHuntData& Record() {
    return Shortcuts::SaveData().ZombieHuntSaveData;
}

} // namespace

void ZombieHuntConditions::Describe(Fields& fields) {
    fields.Optional("levelCompleted", levelCompleted);
    fields.Optional("rvWatched", rvWatched);
    fields.Optional("failRate", failRate);
}

void ZombieHuntConfiguration::Describe(Fields& fields) {
    fields.Optional("zombieHuntEnabled", zombieHuntEnabled);
    fields.Optional("huntID", huntID);
    fields.Optional("levelGoal", levelGoal);
    fields.Optional("coinRewardWeight", coinRewardWeight);
    fields.Optional("gemRewardWeight", gemRewardWeight);
    fields.Optional("rvMultiplier", rvMultiplier);
    fields.Optional("title", title);
    fields.Optional("description", description);
    fields.Optional("zombieHuntAnnounce", zombieHuntAnnounce);
    fields.Optional("zombieHuntRelaunch", zombieHuntRelaunch);
    fields.Optional("zombieHuntRelaunchCost", zombieHuntRelaunchCost);
    fields.Optional("conditions", conditions);
}

bool ZombieHuntConfiguration::CheckConditions(int RVWatched) const {
    const int levelsLeft = ZombieHuntManager::LevelsUntilStart();
    const bool countsVideos = conditions.rvWatched != kIgnored;
    const bool countsFails = conditions.failRate != kIgnored;
    // A hunt that is meant for everybody waits for a player who missed its offer.
    if (!countsVideos && !countsFails)
        return levelsLeft <= 0;
    // A hunt for chosen players is offered at its exact level: with a start level of 20 it passes
    // at index 20, but at 21 the difference is -1 and the chance is gone.
    if (levelsLeft != 0)
        return false;
    // With enough defeats, any number of videos will do.
    return countsFails ? Shortcuts::SaveData().LevelFailTimes >= conditions.failRate
                       : RVWatched <= conditions.rvWatched;
}

void ZombieHuntManager::Describe(Fields& fields) {
    fields.Required("m_huntstartScreenName", m_huntstartScreenName);
    fields.Required("m_huntAnnounceScreenName", m_huntAnnounceScreenName);
}

void ZombieHuntManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameParameters().ZombieHuntConfiguration.OnChangedWithCall(this, [this] {
        // A changed configuration moves the start level until the first hunt is done; after that
        // the saved level is left as it is.
        if (!Record().FirstZombieHuntIterationDone)
            Record().NextZombieHuntStartLevel = Configuration().conditions.levelCompleted;
    });
}

const ZombieHuntConfiguration& ZombieHuntManager::Configuration() const {
    return RecordOf<ZombieHuntConfiguration>(Shortcuts::GameParameters().ZombieHuntConfiguration,
                                             "Disabling Zombie Hunt...");
}

std::string ZombieHuntManager::GetTranslationKey(ZombieHuntTranslationKey key) const {
    if (!IsCreated())
        throw std::logic_error("Hunt configuration is not set!");
    // Keys are in lower case whatever the configuration uses: "Hunt_A" gives "hunt_a" and then the
    // suffix.
    const std::string prefix = Strings::ToLower(Configuration().huntID);
    switch (key) {
    case ZombieHuntTranslationKey::EVENT_TITLE_KEY:
        return prefix + EVENT_TITLE_SUFFIX;
    case ZombieHuntTranslationKey::EVENT_DESCRIPTION_KEY:
        return prefix + EVENT_DESCRIPTION_SUFFIX;
    }
    throw std::invalid_argument("Invalid translation key!");
}

int ZombieHuntManager::LevelsUntilStart() {
    // Negative once the start level is passed: start level 12 gives 2 at index 10 and -1 at index
    // 13.
    return Math::TruncateToInt(static_cast<double>(Record().NextZombieHuntStartLevel) -
                               Shortcuts::LevelManager().CurrentLevelIndex());
}

bool ZombieHuntManager::IsHuntToCome() const {
    const ZombieHuntConfiguration& hunt = Configuration();
    // A `levelGoal` of 0 switches the hunt off as surely as the flag does. After the first
    // iteration, a positive `zombieHuntRelaunch` is needed for another.
    return hunt.zombieHuntEnabled && hunt.levelGoal > 0 && !Record().IsZombieHuntStarted &&
           (hunt.zombieHuntRelaunch > 0 || !Record().FirstZombieHuntIterationDone);
}

bool ZombieHuntManager::IsInAnnounceWindow() const {
    // With a start level of 20 and an announce value of 3, the window covers the indices 17 to 19.
    // An announce value of 0 leaves no window.
    return IsHuntToCome() && LevelsUntilStart() > 0 && LevelsUntilStart() <= Configuration().zombieHuntAnnounce;
}

bool ZombieHuntManager::CheckForAnnounceConditions() const {
    // Narrower than the window: it holds on its first level alone, index 17 in that example.
    return IsInAnnounceWindow() && LevelsUntilStart() == Configuration().zombieHuntAnnounce;
}

bool ZombieHuntManager::CheckForConditions() const {
    return IsHuntToCome() &&
           Configuration().CheckConditions(Preferences::GetInt(LIFETIME_REWARDED_VIDEO_ADS_WATCHED_KEY));
}

void ZombieHuntManager::ShowHuntAnnounceScreenWithDelay() {
    // The condition is the whole window, not its first level, so an announcement asked for at 17
    // is still valid at 18.
    LobbyFloor::Ask(
        LobbyFloor::Turn::HuntAnnouncement, this, [this] { return IsInAnnounceWindow(); },
        [this] { Show(m_huntAnnounceScreenName, "Announced"); });
}

void ZombieHuntManager::ShowHuntStartScreenWithDelay() {
    // This condition leaves out videos and defeats; those are weighed in `CheckForConditions`.
    LobbyFloor::Ask(
        LobbyFloor::Turn::Offer, this, [this] { return IsHuntToCome() && LevelsUntilStart() <= 0; },
        [this] { Show(m_huntstartScreenName, "Shown"); });
}

void ZombieHuntManager::Show(std::string_view viewName, std::string_view stage) const {
    UIViewManager::ShowView(viewName);
    Report(stage);
}

void ZombieHuntManager::Report(std::string_view stage) const {
    // The id goes in as configured, not in lower case as in the translation keys, so "Hunt_A"
    // gives "Zombie_Hunt:Shown:Hunt_A".
    DaskoTolva::Bridge().TrackDesignEvent(fmt::format("Zombie_Hunt:{}:{}", stage, Configuration().huntID), 0);
}
