#pragma once

#include "core/parameters/game_parameter_helper.h"
#include "engine/assets/serial.h"
#include "engine/base/log.h"

inline namespace QuillLib {

/// The record that a parameter's JSON text holds. It is parsed once for each text, so ask for it at every use and keep
/// none. A text that cannot be read is logged, and gives the record's defaults.
template <class Record>
const Record& RecordOf(const GameParameter<std::string>& parameter) {
    return parameter.Remember([&parameter] {
        Record record;
        const bool isRead =
            Log::Guard(GameParameterHelper::NameOf(parameter), [&] { Serial::FromJson(parameter.Value(), record); });
        return isRead ? record : Record();
    });
}

} // namespace QuillLib
