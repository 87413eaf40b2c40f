#include "combat/powerups/powerup.h"

#include "engine/assets/fields.h"

REGISTER_ASSET(Powerup);

void Powerup::Describe(Fields& fields) {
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
