#include "economy/chests/rv_chest_configuration.h"

#include "engine/assets/serial.h"
#include "engine/base/log.h"

void RvChestConfiguration::Describe(Fields& fields) {
    fields.Optional("timerChestEnabled", timerChestEnabled);
    fields.Optional("timerChestInitialTimer", timerChestInitialTimer);
    fields.Optional("timerChestRvMultiply", timerChestRvMultiply);
    fields.Optional("timerChestAdditionalTimer", timerChestAdditionalTimer);
    fields.Optional("timerChestRVThreshold", timerChestRVThreshold);
}

RvChestConfiguration RvChestConfiguration::Parse(std::string_view text) {
    RvChestConfiguration parsed;
    if (text.empty()) {
        Log::Info("RVChestConfiguration is empty");
        return {};
    }
    if (!Log::Guard("RVChestConfiguration", [&] { Serial::FromJson(text, parsed); }))
        return {};
    Log::Info("RVChestConfiguration: {}", Serial::ToJson(parsed));
    return parsed;
}
