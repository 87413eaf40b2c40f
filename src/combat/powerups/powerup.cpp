/*
 * Loads a powerup's settings from its asset and reports powerup events to analytics and the log.
 */
#include "combat/powerups/powerup.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/analytics/dasko_tolva.h"

REGISTER_ASSET(Powerup);

void Powerup::Describe(Fields& fields) {
    // An asset without a type, images or name key is incomplete, while the optional fields have
    // defaults in the class.
    fields.Required("PowerupType", PowerupType);
    fields.Optional("PowerupMode", PowerupMode);
    fields.Optional("PowerupRange", PowerupRange);
    fields.Required("Image", Image);
    fields.Required("SelectionImage", SelectionImage);
    fields.Optional("IsGold", IsGold);
    fields.Optional("IsTimerEnabled", IsTimerEnabled);
    fields.Required("UINameKey", UINameKey);
    fields.Optional("PowerupTime", PowerupTime);
    fields.Optional("WeightedProbability", WeightedProbability);
}

void TrackPowerupEvent(std::string_view step, PowerupType type) {
    // The level index counts from zero, so a step on the first level ends in ":0".
    const std::string event =
        fmt::format("{}:{}:{}", step, EnumName(type), Shortcuts::LevelManager().CurrentLevelIndex());
    DaskoTolva::Bridge().TrackDesignEvent(event);
    Log::Info("Analytics {}", event);
}
