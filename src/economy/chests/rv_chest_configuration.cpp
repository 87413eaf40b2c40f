#include "economy/chests/rv_chest_configuration.h"

#include "engine/assets/fields.h"

void RvChestConfiguration::Describe(Fields& fields) {
    fields.Optional("timerChestEnabled", timerChestEnabled);
    fields.Optional("timerChestInitialTimer", timerChestInitialTimer);
    fields.Optional("timerChestRvMultiply", timerChestRvMultiply);
    fields.Optional("timerChestAdditionalTimer", timerChestAdditionalTimer);
    fields.Optional("timerChestRVThreshold", timerChestRVThreshold);
}
