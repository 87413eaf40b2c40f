#pragma once

#include "core/parameters/game_parameter_helper.h"
#include "engine/assets/serial.h"
#include "engine/base/log.h"

inline namespace QuillLib {

/// The record that a parameter's JSON text holds. It is parsed and logged once for each text, so ask for it at every
/// use and keep none. A text that cannot be read is an error, followed by `warning` if there is one, and gives the
/// record's defaults.
template <class Record>
const Record& RecordOf(const GameParameter<std::string>& parameter, std::string_view warning = {}) {
    return parameter.Remember([&] {
        const std::string_view name = GameParameterHelper::NameOf(parameter);
        Record record;
        if (Log::Guard(name, [&] { Serial::FromJson(parameter.Value(), record); })) {
            Log::Info("{}: {}", name, Serial::ToJson(record));
            return record;
        }
        if (!warning.empty())
            Log::Warning("{}", warning);
        return Record();
    });
}

} // namespace QuillLib
